// What gives layers their shapes.

%{
#include "api/vi/geometry_generator_factory.h"
#include "jni/vi/generator_conversions.h"
%}

%feature("director") Qenx::GeometryGenerator;

// An argument that Java only ever passes in.
%define ARGUMENT(T, JNI, JAVA, READ)
JAVA_TYPES(T, JNI, JAVA, JAVA)
%typemap(javain) const T & "$javainput"
%typemap(in) const T & (T value) %{ $1 = &value; if (!READ(jenv, $input, value)) return $null; %}
%enddef

namespace std { class wstring; }
namespace Qenx { class ControlPointRows; class WeightRows; class PoseGeometryMap; class GeneratorParameters; }
ARGUMENT(std::wstring, jstring, String, readWideString)
ARGUMENT(Qenx::ControlPointRows, jobjectArray, QEVector3f[][], readControlPoints)
ARGUMENT(Qenx::WeightRows, jobjectArray, float[][], readWeights)
ARGUMENT(Qenx::PoseGeometryMap, jobject, java.util.Map, readPoses)
%typemap(jtype) const Qenx::PoseGeometryMap & "Object"
%typemap(jstype) const Qenx::PoseGeometryMap & "java.util.Map<String, ? extends QEGeometry>"
OBJECT(Qenx::GeneratorParameters, jobject, java.util.Map, "Ljava/util/Map;", readParameters, createParameters)
%typemap(jtype) const Qenx::GeneratorParameters & "java.util.Map<String, Float>"
%typemap(jstype) const Qenx::GeneratorParameters & "java.util.Map<String, Float>"

// The rectangles of the factory and of the indicator cross as their four numbers.
%typemap(jni) const Qenx::Rect &corners "jfloatArray"
%typemap(jtype) const Qenx::Rect &corners "float[]"
%typemap(javain) const Qenx::Rect &corners "QEGeometryGeneratorFactory.cornersOf($javainput)"
%typemap(in) const Qenx::Rect &corners (Qenx::Rect value) %{
  $1 = &value;
  if (!readCorners(jenv, $input, value)) return $null; %}
%apply const Qenx::Rect &corners { const Qenx::Rect &textureCorners };

// `answer` lends the current geometry to the call and keeps its result.
%typemap(directorin, descriptor="Lcom/corvane/android/sdk/zel/render/QEGeometry;") Qenx::Geometry *current
  "$input = (jlong)$1;"
%typemap(javadirectorin) Qenx::Geometry *current "borrowed"
%typemap(directorin, descriptor="Lcom/corvane/android/sdk/zel/render/QEGeometry;") Qenx::Geometry ""
%typemap(javadirectorout) Qenx::Geometry "jself.answer(current, borrowed -> $javacall)"
%typemap(directorout) Qenx::Geometry "if ($input) $result = *(Qenx::Geometry *)$input;"

%typemap(javacode) Qenx::GeometryGenerator %{
  /** The last of each thread that draws: native code reads the address only after the call has ended. */
  private final java.util.Map<Thread, QEGeometry> results =
      java.util.Collections.synchronizedMap(new java.util.WeakHashMap<>());

  final long answer(long current, java.util.function.UnaryOperator<QEGeometry> generation) {
    QEGeometry borrowed = current == 0 ? null : new QEGeometry(current, false);
    try {
      QEGeometry result = generation.apply(borrowed);
      results.put(Thread.currentThread(), result);
      return getCPtr(result);
    } finally {
      if (borrowed != null) {
        borrowed.delete();
      }
    }
  }
%}

%typemap(javacode) Qenx::GeometryGeneratorFactory %{
  /** A morphing text stands at the layer's left edge. */
  public static final int HORIZONTAL_ALIGNMENT_LEFT = 0;
  /** A morphing text is centred between left and right. */
  public static final int HORIZONTAL_ALIGNMENT_CENTER = 1;
  /** A morphing text stands at the layer's right edge. */
  public static final int HORIZONTAL_ALIGNMENT_RIGHT = 2;

  /** A morphing text stands at the layer's top. */
  public static final int VERTICAL_ALIGNMENT_TOP = 0;
  /** A morphing text is centred between top and bottom. */
  public static final int VERTICAL_ALIGNMENT_CENTER = 1;
  /** A morphing text stands at the layer's bottom. */
  public static final int VERTICAL_ALIGNMENT_BOTTOM = 2;

  /** The letters are filled. */
  public static final int GLYPH_STYLE_FILLED = 1;
  /** The letters are strokes along their outlines. */
  public static final int GLYPH_STYLE_OUTLINED = 5;

  /** The pieces of one letter bend into those of the other. */
  public static final int MORPH_VARIANT_REGIONS = 1;
  /** The pieces of one letter bend into those of the other by way of a shape near the letter o. */
  public static final int MORPH_VARIANT_THROUGH_REFERENCE = 2;
  /** The outlines bend, and each step is filled anew: much slower the first time it is shown. */
  public static final int MORPH_VARIANT_OUTLINES = 3;

  static float[] cornersOf(android.graphics.RectF rect) {
    return rect == null ? null : new float[] {rect.left, rect.top, rect.right, rect.bottom};
  }
%}

%newobject Qenx::GeometryGeneratorFactory::createCircleGeometryGenerator;
%newobject Qenx::GeometryGeneratorFactory::createRectGeometryGenerator;
%newobject Qenx::GeometryGeneratorFactory::createRoundBorderGeometryGenerator;
%newobject Qenx::GeometryGeneratorFactory::createRoundRectGeometryGenerator;
%newobject Qenx::GeometryGeneratorFactory::createTriangleGeometryGenerator;
%newobject Qenx::GeometryGeneratorFactory::createTextMorphingGeometryGenerator;
%newobject Qenx::GeometryGeneratorFactory::createNurbsMorphingGeometryGenerator;
%newobject Qenx::GeometryGeneratorFactory::createStaticGeometryGenerator;
%newobject Qenx::GeometryGeneratorFactory::createPoseGeometryGenerator;

namespace Qenx {

/**
 * Gives a layer its shape, in units in which the layer covers the square from 0 to 1. Take one from
 * QEGeometryGeneratorFactory, or override the first generate and isBelongsToGeometry without calling super.
 */
class GeometryGenerator {
public:
    /** For subclasses. */
    GeometryGenerator();
    virtual ~GeometryGenerator();
    /**
     * The shape for a layer's parameter and size; the height comes first. With null the layer keeps its shape, and
     * the failure is logged. The current geometry, which may be null, is lent for this call only. Comes on the thread
     * that draws: call no surface and no layer, and do not wait for the UI thread.
     */
    virtual Geometry generate(float param, Geometry* current, float height, float width) = 0;
    /** The shape for a layer that has weights of poses; null is none. Unless it is overridden, it ignores them. */
    virtual Geometry generate(float param, Geometry* current, float height, float width,
                              const GeneratorParameters& parameters);
    /** Whether the point lies on the shape, for hit tests. */
    virtual bool isBelongsToGeometry(const Vector2f& point) = 0;
    /** Has the layers that use it ask for their shapes again. */
    void invalidate() const;
};

/** A rational B-spline surface, for a morphing generator. */
class NurbsSurface {
public:
    /**
     * From rows of points, along which v runs; rows longer than the first are cut. The degrees are really the orders,
     * 4 for a cubic surface. Empty weights are all 1, empty knots uniform. Data that make no surface give an empty one.
     */
    NurbsSurface(const ControlPointRows& controlPoints, const WeightRows& weights, unsigned int degreeU,
                 unsigned int degreeV, const std::vector<float>& knotsU, const std::vector<float>& knotsV);
    GET_HANDLE
};

/** Makes the built-in generators. Points and rectangles are in units in which a layer covers the square from 0 to 1. */
class GeometryGeneratorFactory {
public:
    /** A disc of at least 5 segments, round in pixels, whose radius is the layer's parameter times the scale. */
    static GeometryGenerator* createCircleGeometryGenerator(const Vector2f& center, int segments, float radiusScale);
    /** A rectangle that shows a rectangle of the texture. The corners of both are put in order. */
    static GeometryGenerator* createRectGeometryGenerator(const Rect& corners, const Rect& textureCorners);
    /**
     * A band inside a rounded rectangle. The corner diameter and twice the band's width, fractions of the layer's
     * shorter side, grow with the layer's parameter.
     */
    static GeometryGenerator* createRoundBorderGeometryGenerator(const Rect& corners, int segments, float startRounding,
                                                                 float endRounding, float startBorder, float endBorder);
    /** A rectangle whose corner diameter, a fraction of the layer's shorter side, grows with the layer's parameter. */
    static GeometryGenerator* createRoundRectGeometryGenerator(const Rect& corners, int segments, float startRounding,
                                                               float endRounding);
    /** A triangle through these points. */
    static GeometryGenerator* createTriangleGeometryGenerator(const Vector2f& a, const Vector2f& b, const Vector2f& c);
    /**
     * One text that turns into another as the layer's parameter goes from 0 to 1. It is outlined, in the font that
     * {@link QEFontManagerTTF} has loaded under the name "arial".
     */
    static GeometryGenerator* createTextMorphingGeometryGenerator(const std::wstring& source,
                                                                  const std::wstring& target);
    /**
     * One text that turns into another as the layer's parameter goes from 0 to 1, in a font that
     * {@link QEFontManagerTTF} has loaded under the name in small letters. It takes a HORIZONTAL_ALIGNMENT, a
     * VERTICAL_ALIGNMENT, a GLYPH_STYLE and a MORPH_VARIANT; size and spacing are pixels. The colour has no effect: the
     * letters have the layer's.
     */
    static GeometryGenerator* createTextMorphingGeometryGenerator(
        const std::wstring& source, const std::wstring& target, const std::string& fontName, unsigned int color,
        int horizontalAlignment, int verticalAlignment, unsigned int style, unsigned int variant, float fontSize,
        float letterSpacing);
    /** One surface that bends into another as the layer's parameter goes from 0 to 1. */
    static GeometryGenerator* createNurbsMorphingGeometryGenerator(const NurbsSurface& source,
                                                                   const NurbsSurface& target);
    /** Always this geometry, which it shares. No point lies on it. */
    static GeometryGenerator* createStaticGeometryGenerator(const Geometry& geometry);
    /** Blends the positions of the base, into which it writes, with those of named poses. No point lies on it. */
    static GeometryGenerator* createPoseGeometryGenerator(const Geometry& base, const PoseGeometryMap& poses);
};

} // namespace Qenx

%typemap(directorin) Qenx::Geometry;
%typemap(javadirectorout) Qenx::Geometry;
%typemap(directorout) Qenx::Geometry;
