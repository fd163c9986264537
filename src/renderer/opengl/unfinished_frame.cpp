// Lets programs link while the steps of a frame are being written: each of these gives way to the real
// function once that exists. To be removed with the last of them.

#include "renderer/opengl/paired_shadow_render_cache_builder.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/drawable.h"

#define UNFINISHED __attribute__((weak))

namespace Mirath::GraphicsEngine {

UNFINISHED void RenderOpenGL::draw(EngineModel::Node&, EngineModel::Camera*) {}
UNFINISHED void RenderOpenGL::draw(EngineModel::Node&, const CameraList&) {}
UNFINISHED void RenderOpenGL::getFrameBuffer(int, int, EngineModel::GraphicBuffer&) {}

UNFINISHED void RenderOpenGL::onGroup(EngineModel::Group&) {}
UNFINISHED void RenderOpenGL::onGateGroup(EngineModel::GateGroup&) {}
UNFINISHED void RenderOpenGL::onScene(EngineModel::Scene&) {}
UNFINISHED void RenderOpenGL::onDrawable(EngineModel::Drawable&) {}
UNFINISHED void RenderOpenGL::onDirectionalLightSource(EngineModel::DirectionalLightSource&) {}
UNFINISHED void RenderOpenGL::onPointLightSource(EngineModel::PointLightSource&) {}
UNFINISHED void RenderOpenGL::onSpotLightSource(EngineModel::SpotLightSource&) {}
UNFINISHED void RenderOpenGL::onLogGroup(EngineModel::Group&) {}

UNFINISHED void RenderOpenGL::onRenderTargetExternalRender(EngineModel::RenderTargetExternalRender&) {}
UNFINISHED void RenderOpenGL::onRenderTargetToTexture(EngineModel::RenderTargetToTexture&) {}
UNFINISHED void RenderOpenGL::onScreenRenderTarget(EngineModel::RenderTarget&) {}

UNFINISHED Batcher::Batcher() = default;
UNFINISHED Batcher::~Batcher() = default;

UNFINISHED void
PairedShadowRenderCacheBuilder::build(const System::SmartPtr<EngineModel::Texture2DProperty>&) {}

} // namespace Mirath::GraphicsEngine
