#pragma once

// The render cache of a program whose vertex shader writes into a buffer. It may do without a fragment shader
// and is never kept between runs. Render thread, context current.

#include "renderer/caches/programs/render_program_cache.h"

namespace Mirath::GraphicsEngine {

class TransFeedbackProgramCache final : public RenderProgramCache {
public:
    TransFeedbackProgramCache(RenderOpenGL& render, EngineModel::TransformFeedbackProgramProperty& property)
        : RenderProgramCache(render, property) {
        varyings = property.getOutputAttrsList();
    }
};

template <>
struct CacheOf<EngineModel::TransformFeedbackProgramProperty> : CacheKind<TransFeedbackProgramCache> {};

} // namespace Mirath::GraphicsEngine
