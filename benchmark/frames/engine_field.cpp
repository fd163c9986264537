/*
 * Draws the rectangles through the engine's scene model and its OpenGL renderer. The constructor
 * sets up the renderer, one camera and a drawable for each rectangle under a common root; after
 * that, move changes a drawable's transformation and draw renders the root through the camera. The
 * drawables share one program, while each has its own geometry and material. The renderer is
 * initialised in the current context, so one has to be current before construction.
 */
#include "benchmark/frames/engine_field.h"

#include "renderer/opengl/render_data_provider.h"
#include "renderer/opengl/render_factory.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/program_property.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/properties/shader_property.h"
#include "scene_model/properties/typed_property.h"

namespace benchmark {

using namespace Mirath::EngineModel;
using namespace Mirath::GraphicsEngine;

namespace {

// Answers each request with nothing: no stored program is found and none is saved, so no run
// profits from programs that an earlier one has built.
struct NoData final : RenderDataProvider {
    bool loadProgram(const std::string&, const std::string&, std::vector<char>&) override { return false; }
    void saveProgram(const std::string&, const std::string&, const std::vector<char>&) override {}
    bool query() override { return false; }
    bool loadShaderData(const std::string&, std::vector<char>&) override { return false; }
    void update() override {}
    bool isProgramBinaryCacheEnabled() override { return false; }
    SmartPtr<Mirath::Image::Image> loadImage(const std::string&) override { return {}; }
};

SmartPtr<Property> makeProgram() {
    return SmartPtr<Property>(new ShaderHolderProgramProperty(
        SmartPtr<ShaderProperty>(new StringShaderProperty(ShaderType::Vertex, vertexShader)),
        SmartPtr<ShaderProperty>(new StringShaderProperty(ShaderType::Fragment, fragmentShader))));
}

// `components` is deduced from the member that `part` points to, so the buffer's layout follows
// the Vertex type.
template <std::size_t components>
SmartPtr<VertexBufferHolder> makeBuffer(const std::array<Vertex, 4>& vertices,
                                        std::array<float, components> Vertex::*part) {
    SmartPtr<VertexBufferHolder> buffer(
        new VertexBufferHolder(components, BufferDataType::Float, BufferUsage::StaticDraw));
    // The count is set before the memory is asked for, since the loop below writes all the
    // vertices into it.
    buffer->setVertexCount(vertices.size());
    auto* scalars = static_cast<float*>(buffer->getBuffer());
    for (const Vertex& vertex : vertices)
        scalars = std::ranges::copy(vertex.*part, scalars).out;
    return buffer;
}

SmartPtr<Drawable> makeRectangle(int number, std::uint32_t group, const SmartPtr<Property>& program) {
    const std::array<Vertex, 4> vertices = getVertices(number);
    const SmartPtr<GeometryHolder> geometry(new GeometryHolder(PrimitiveType::TriangleStrip));
    geometry->addBuffer("QEPositions", makeBuffer(vertices, &Vertex::position));
    geometry->addBuffer("QEColors", makeBuffer(vertices, &Vertex::color));

    const SmartPtr<BatchingGroupProperty> batching(new BatchingGroupProperty(group));
    // Enabled whatever the settings say; the camera's switch, set in the constructor, is what
    // differs between the variants.
    batching->setBatchingGroupEnabled(true);
    const SmartPtr<Material> material(new Material);
    material->setProperty("QEProgram", program);
    material->setProperty("QEOpacity", SmartPtr<Property>(new TypedPropertyHolder<float>(1)));
    material->setProperty("QEBatchingGroup", batching);

    SmartPtr<Drawable> rectangle(new Drawable);
    rectangle->setGeometry(geometry);
    rectangle->addMaterial(material);
    return rectangle;
}

} // namespace

EngineField::EngineField(const Settings& settings)
    : render(RenderFactoryOpenGL(Mirath::System::SmartPtr<RenderDataProvider>(new NoData)).createRender()) {
    render->initInContext();
    render->surfaceWidth = width;
    render->surfaceHeight = height;
    render->partialUpdateEnabled = settings.partialRedraw;
    // An age of 1 means that the buffer still holds the previous frame, so a partial redraw can
    // keep what has not changed since then. This holds only if the caller's surface really
    // preserves its content between frames.
    render->setBufferAgeCallback([](int& age) {
        age = 1;
        return true;
    });

    const SmartPtr<Camera> camera(new Camera);
    camera->setViewport({}, {width, height});
    camera->setProjection(getProjection());
    camera->setBatchingEnabled(settings.batching);
    cameras.push_back(camera);

    // Made once, outside the loop, so that all the materials point to the same program.
    const SmartPtr<Property> program = makeProgram();
    for (int number = 0; number < settings.count; ++number) {
        // With groupForEach, rectangle 7 gets group 7; otherwise all share group 0.
        rectangles.push_back(
            makeRectangle(number, settings.groupForEach ? std::uint32_t(number) : 0, program));
        root.addChild(rectangles.back());
        // Has to follow push_back, because move looks the rectangle up by its index.
        move(number, 0);
    }
}

EngineField::~EngineField() = default;

void EngineField::move(int rectangle, int frame) {
    // The place is worked out from the frame number, not from the last position, so skipped or
    // repeated frames add up no error.
    rectangles[std::size_t(rectangle)]->setLocalTransformation(getPlace(rectangle, frame));
}

void EngineField::draw() {
    render->draw(root, cameras);
}

} // namespace benchmark
