// The OpenGL layer.

%{
#include "api/vi/layer_kinds/layer_ogl.h"
%}

%rename(QELayerOGL) Qenx::VILayerOGL;

KEEPS(setRenderer, renderer)
%typemap(javaconstruct) Qenx::VILayerOGL {
    this($imcall, true);
    keep("setRenderer", renderer);
  }

%typemap(javacode) Qenx::VILayerOGL %{
  /** The picture has an alpha channel. */
  public static final int MODE_RGBA = 0;
  /** The picture is opaque. */
  public static final int MODE_RGB = 1;

  /** The constructors share one body: this stands in where there is no parameter of the name. */
  private static final QERenderInterface renderer = null;
%}

namespace Qenx {

/** A layer whose picture a renderer draws with OpenGL ES, on the thread that draws. */
class VILayerOGL : public VILayer {
public:
    /** With one of the MODE constants. The layer keeps the renderer. */
    VILayerOGL(RenderInterface* renderer, unsigned int mode);
    /** With MODE_RGBA. */
    VILayerOGL(RenderInterface* renderer);
    /** With MODE_RGBA. Shown without a renderer, it draws nothing, which is logged. */
    VILayerOGL();
    /** Sets who draws. The layer keeps the renderer; null removes it. */
    void setRenderer(RenderInterface* renderer);
};

} // namespace Qenx

%clear void setRenderer;
