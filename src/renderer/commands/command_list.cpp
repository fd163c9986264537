/*
 * Builds the commands for a geometry and a material, and tells when they have gone stale. The
 * constructor visits the material's properties for the program and the states, then walks the
 * program's own uniforms and attributes, looks each up by name, and ends with the draw. Commands
 * run in the order in which they are appended, so the program is in use before its uniforms are
 * set. Caches and properties are only referred to; isUpToDate compares counters remembered at
 * construction to tell whether the references still hold.
 */
#include "renderer/commands/command_list.h"

#include "core/system/add_once.h"
#include "renderer/caches/buffers/composite_vertex_buffer_cache.h"
#include "renderer/caches/buffers/gl_buffer_codes.h"
#include "renderer/caches/buffers/index_buffer_cache.h"
#include "renderer/caches/buffers/render_pixel_buffer_cache.h"
#include "renderer/caches/buffers/vertex_buffer_cache.h"
#include "renderer/caches/cache_creation.h"
#include "renderer/caches/programs/render_program_cache.h"
#include "renderer/caches/programs/trans_feedback_program_cache.h"
#include "renderer/caches/render_state_caches.h"
#include "renderer/caches/targets/texture_2d_attachment_cache.h"
#include "renderer/caches/textures/render_cube_map_texture_cache.h"
#include "renderer/caches/textures/render_external_texture_2d_cache.h"
#include "renderer/caches/textures/render_texture_2d_cache.h"
#include "renderer/caches/textures/render_texture_2d_direct_cache.h"
#include "renderer/caches/textures/render_texture_2d_native_cache.h"
#include "renderer/caches/textures/render_texture_2d_video_cache.h"
#include "renderer/commands/camera_light_commands.h"
#include "renderer/commands/drawing_commands.h"
#include "renderer/commands/uniform_commands.h"
#include "renderer/exception.h"
#include "scene_model/geometry/geometry.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/program_property.h"
#include "scene_model/textures/cube_map_texture_property.h"
#include "scene_model/textures/external_texture_2d_property.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "scene_model/textures/texture_2d_direct_property.h"
#include "scene_model/textures/texture_2d_native_property.h"
#include "scene_model/textures/texture_2d_video_property.h"

#include <algorithm>
#include <limits>
#include <type_traits>

namespace Mirath::GraphicsEngine {

using namespace EngineModel; // NOLINT: the finders visit every kind of the model's properties

namespace {

using Commands = std::vector<CommandSlot>;

// For commands made from plain numbers, or from nothing: the condition also holds for an empty
// list of values, as with BeginTransFeedback.
template <typename Kind, typename... Values>
void append(Commands& commands, Values... values) requires(std::is_arithmetic_v<Values>&&...) {
    commands.emplace_back(Kind(values...));
}

// For commands about an object. Its address goes into the slot as well, for
// CommandList::prefetchSubjects. The subject is not copied here, so it has to exist as long as the
// command is used.
template <typename Kind, typename Subject, typename... Values>
void append(Commands& commands, Subject& subject, Values... values) requires std::is_class_v<Subject> {
    commands.emplace_back(Kind(subject, values...), &subject);
}

// Finds the program and the render states among a material's properties.
class ProgramFinder final : public PropertyVisitor {
public:
    ProgramFinder(RenderOpenGL& render, Commands& commands) : render(render), commands(commands) {}

    using PropertyVisitor::visit;
    void visit(ProgramProperty& property) override { useProgram(property); }
    void visit(TransformFeedbackProgramProperty& property) override {
        useProgram(property);
        const std::vector<std::string>& names = property.getOutputAttrsList();
        varyings.insert(varyings.begin(), names.begin(), names.end());
    }

    void visit(AlphaBlendProperty& property) override { setState(property); }
    void visit(StencilProperty& property) override { setState(property); }
    void visit(ColorMaskProperty& property) override { setState(property); }
    void visit(DepthProperty& property) override { setState(property); }
    void visit(CullFaceProperty& property) override { setState(property); }
    void visit(LineWidthProperty& property) override { setState(property); }
    void visit(DitherProperty& property) override { setState(property); }
    void visit(DiscardRasterizerProperty& property) override { setState(property); }

    RenderProgramCache* program = nullptr;
    std::vector<std::string> varyings; // what the program writes into a buffer

private:
    template <typename Property>
    void useProgram(Property& property) {
        // Validated now and not when the list runs, because the constructor goes on to ask for the
        // link result, the uniforms and the attributes.
        program = &obtainCache(render, property);
        program->validate(render);
        append<UseProgram>(commands, *program);
    }

    template <typename Property>
    void setState(Property& property) {
        append<SetState>(commands, obtainCache(render, property));
    }

    RenderOpenGL& render;
    Commands& commands;
};

// Sets one uniform after the other to the property of its name.
class UniformFinder final : public IPropertyVisitor {
public:
    UniformFinder(RenderOpenGL& render, const RenderProgramCache& program, Commands& commands,
                  SampledTextures& sampled)
        : render(render), program(program), commands(commands), sampled(sampled) {}

    void setUniform(const ProgramVariable& uniform, Property& property) {
        // Kept in a member for the `visit` that `accept` calls back, since that receives the
        // property alone.
        location = uniform.location;
        property.accept(*this);
    }

#define ZEL_VISIT(KIND)                                                                                      \
    void visit(KIND& property) override {                                                                    \
        add(property);                                                                                       \
    }
    // Overload resolution picks the `add` for each kind: one for the exact class, else the one for
    // TypedProperty or TypedArrayProperty, else the general template that does nothing. A new kind
    // without a fitting `add` therefore compiles and sets no uniform.
    ZEL_PROPERTY_KINDS(ZEL_VISIT)
#undef ZEL_VISIT

private:
    // Programs and states are no uniforms.
    template <typename OtherKind>
    void add(OtherKind&) {}
    void add(TypedProperty<unsigned long long>&) {} // OpenGL ES has no such uniform

    template <typename Value>
    void add(TypedProperty<Value>& property) {
        append<NonTextureUniform<TypedProperty<Value>>>(commands, property, location);
    }
    template <typename Value>
    void add(TypedArrayProperty<Value>& property) {
        append<NonTextureUniform<TypedArrayProperty<Value>>>(commands, property, location);
    }

    void add(Texture2DProperty& property) {
        addTexture(property);
    }
    void add(Texture2DNativeProperty& property) {
        addTexture(property);
    }
    void add(Texture2DDirectProperty& property) {
        addTexture(property);
    }
    void add(ExternalTexture2DProperty& property) {
        addTexture(property);
    }
    void add(CubeMapTextureProperty& property) {
        addTexture(property);
    }
    void add(PixelBufferProperty& property) {
        addTexture(property);
    }
    void add(Texture2DAttachmentProperty& property) {
        addTexture(property);
        System::addOnce(sampled.attachments, &property);
    }
    void add(Texture2DVideoProperty& property) {
        addTexture(property);
        System::addOnce(sampled.videoTextures, &property);
        int rectLocation = -1;
        if (TypedProperty<Math::Vector4f>* const rect = property.getTextureRectProperty();
            rect != nullptr && program.findUniformLocation(property.getName(), rectLocation))
            append<NonTextureUniform<TypedProperty<Math::Vector4f>>>(commands, *rect, rectLocation);
    }

    // Units are handed out in the order of the uniforms: the first texture gets unit 0, the next
    // unit 1. The sampler at `location` and the texture must agree on the number, so it grows only
    // after both commands are made. A texture that serves two uniforms takes two units.
    template <typename Texture>
    void addTexture(Texture& texture) {
        append<SetTextureUnit>(commands, textureUnit, location);
        auto& cache = obtainCache(render, texture, textureUnit);
        append<TextureUniform<typename CacheOf<Texture>::Type>>(commands, cache, textureUnit);
        ++textureUnit;
    }

    RenderOpenGL& render;
    const RenderProgramCache& program;
    Commands& commands;
    SampledTextures& sampled;
    std::int32_t location = -1;
    std::uint32_t textureUnit = 0;
};

// Feeds one attribute from the buffer that it visits.
class GeometryFinder final : public BufferVisitor {
public:
    GeometryFinder(RenderOpenGL& render, std::int32_t location, Commands& commands)
        : render(render), location(location), commands(commands) {}

    using BufferVisitor::visit;
    void visit(VertexBuffer& buffer) override { feedFrom(buffer); }
    void visit(PartVertexBuffer& buffer) override {
        // Without a composite buffer `found` stays false, and addAttributes falls back to a
        // constant.
        if (const SmartPtr<CompositeVertexBuffer> composite = buffer.getCompositeBuffer()) {
            // Bound first, because OpenGL ES ties an attribute to the array buffer that is bound
            // when its pointer is set.
            append<BindBuffer>(commands, obtainCache(render, *composite));
            feedFrom(buffer);
        }
    }

    bool found = false;

private:
    template <typename AnyBuffer>
    void feedFrom(AnyBuffer& buffer) {
        append<ProgramAttribute>(commands, obtainCache(render, buffer), location);
        found = true;
    }

    RenderOpenGL& render;
    std::int32_t location;
    Commands& commands;
};

void addUniforms(RenderOpenGL& render, const RenderProgramCache& program, const Material& material,
                 Commands& commands, SampledTextures& sampled) {
    UniformFinder finder(render, program, commands, sampled);
    for (std::size_t i = 0; i < program.getUniformCount(); ++i) {
        const ProgramVariable& uniform = program.getUniform(i);
        // The material comes first: a property of the same name takes the place of the renderer's
        // own value. A uniform that neither knows gets no command and keeps the value it has in
        // the program.
        if (const SmartPtr<Property>& property = material.getProperty(uniform.name))
            finder.setUniform(uniform, *property);
        else if (const std::optional<CommandSlot> command = createCameraLightCommand(uniform))
            commands.push_back(*command);
    }
}

// A matrix takes one location for each column.
std::int32_t countLocations(const ProgramVariable& attribute) {
    switch (attribute.type) {
    // The first number of the type counts the columns: GL_FLOAT_MAT2x4 takes two locations,
    // GL_FLOAT_MAT4x2 four.
    case GL_FLOAT_MAT2:
    case GL_FLOAT_MAT2x3:
    case GL_FLOAT_MAT2x4:
        return 2;
    case GL_FLOAT_MAT3:
    case GL_FLOAT_MAT3x2:
    case GL_FLOAT_MAT3x4:
        return 3;
    case GL_FLOAT_MAT4:
    case GL_FLOAT_MAT4x2:
    case GL_FLOAT_MAT4x3:
        return 4;
    default:
        return 1;
    }
}

// A buffer feeds one location.
void addAttributes(RenderOpenGL& render, const RenderProgramCache& program, const Geometry& geometry,
                   Commands& commands) {
    for (std::size_t i = 0; i < program.getAttributeCount(); ++i) {
        const ProgramVariable& attribute = program.getAttribute(i);
        GeometryFinder finder(render, attribute.location, commands);
        if (const SmartPtr<Buffer> buffer = findBuffer(geometry, attribute.name))
            buffer->accept(finder);
        // The locations left over become constant. For a mat3 at location 2 with a buffer,
        // `column` starts at 1 and locations 3 and 4 are left; without a buffer it starts at 0 and
        // 2, 3 and 4 are. For a vector with a buffer the loop does nothing.
        for (std::int32_t column = finder.found ? 1 : 0; column < countLocations(attribute); ++column)
            append<ConstantAttribute>(commands, attribute.location + column);
    }
}

// OpenGL ES takes signed counts, so a larger number is cut rather than wrapped into a negative
// one: 3000000000 becomes 2147483647.
std::int32_t getVertexCount(const Geometry& geometry) {
    constexpr std::size_t most = std::numeric_limits<std::int32_t>::max();
    return static_cast<std::int32_t>(std::min(geometry.getCount(), most));
}

void addDraw(RenderOpenGL& render, const Geometry& geometry, Commands& commands) {
    const GLenum mode = getGLPrimitiveType(geometry.getPrimitiveType());
    if (const SmartPtr<IndexBuffer> indices = geometry.getIndexBuffer())
        append<DrawIndexed>(commands, obtainCache(render, *indices), std::uint32_t(getVertexCount(geometry)),
                            mode);
    else
        append<DrawArrays>(commands, mode, getVertexCount(geometry));
}

// Draws every vertex as a point, which OpenGL ES only does without indices.
void addTransformFeedback(RenderOpenGL& render, const Geometry& geometry, const std::string& varying,
                          Commands& commands) {
    // The varying is looked up like an attribute of the geometry. A dynamic_cast of null gives
    // null, so a missing buffer, one of another kind and a part without a composite buffer all end
    // in the exception below.
    const SmartPtr<Buffer> buffer = findBuffer(geometry, varying);
    const auto* const part = dynamic_cast<const PartVertexBuffer*>(buffer.get());
    const SmartPtr<CompositeVertexBuffer> target =
        part != nullptr ? part->getCompositeBuffer() : SmartPtr<CompositeVertexBuffer>();
    if (!target || geometry.getIndexBuffer())
        throw GraphicsEngine::Exception(GraphicsEngine::Exception::InvalidArgument,
                                        "Transform feedback needs a geometry without indices and with a part "
                                        "of a composite buffer for " +
                                            varying);
    // The target must be bound before the feedback begins, and the draw must use the mode that
    // BeginTransFeedback names, so GL_POINTS replaces the geometry's own primitive type.
    append<BindTransFeedback>(commands, obtainCache(render, *target));
    append<BeginTransFeedback>(commands);
    append<DrawArrays>(commands, GLenum(GL_POINTS), getVertexCount(geometry));
    append<EndTransFeedback>(commands);
}

} // namespace

CommandList::CommandList(RenderOpenGL& render, const Material& material, const Geometry& geometry,
                         SampledTextures& sampled)
    : technicName(material.getTechnicName()),
      material(&material),
      materialRevision(material.getRevision()),
      recallCount(CacheRegistry::getRecallCount()) {
    // Collected apart from `commands`, which is assigned only at the end: the early returns leave
    // the list empty although some commands may have been found.
    Commands found;
    found.reserve(32); // enough for most
    ProgramFinder finder(render, found);
    for (const PropertyHolder::Entry& entry : material) {
        if (entry.property)
            entry.property->accept(finder);
    }
    RenderProgramCache* const usedProgram = finder.program;
    // `program` stays null here, and isUpToDate then goes by the material's revision and the
    // recall count alone.
    if (usedProgram == nullptr || !usedProgram->isValid())
        return;
    // Remembered before the link is checked, so that the empty list of a program that failed to
    // link goes stale when the link generation changes.
    program = usedProgram;
    linkGeneration = usedProgram->getLinkGeneration();
    if (!usedProgram->isLinked())
        return;

    addUniforms(render, *usedProgram, material, found, sampled);
    addAttributes(render, *usedProgram, geometry, found);
    transformFeedback = !finder.varyings.empty();
    if (transformFeedback)
        addTransformFeedback(render, geometry, finder.varyings.front(), found);
    else
        addDraw(render, geometry, found);
    // After the draw, which still needs the arrays that UseProgram enabled. Enabled arrays are
    // state of the context and not of the program, so they would otherwise stay on for what is
    // drawn next.
    append<DisableProgramAttributers>(found, *usedProgram);
    commands = Commands(found); // no larger than needed
}

bool CommandList::isUpToDate() const {
    // The order matters: the program is only touched when both counts are unchanged, since its
    // cache may be gone otherwise.
    return recallCount == CacheRegistry::getRecallCount() && material->getRevision() == materialRevision &&
           (program == nullptr || (program->isValid() && program->getLinkGeneration() == linkGeneration));
}

} // namespace Mirath::GraphicsEngine
