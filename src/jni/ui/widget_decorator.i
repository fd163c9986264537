// The decorator. It is often dropped at once, so what it installs is kept by its widget's proxy.

%{
#include "api/ui/widget_decorator.h"
%}

%rename(setGeometryGeneratorNative) Qenx::WidgetDecorator::setGeometryGenerator;
%javamethodmodifiers Qenx::WidgetDecorator::setGeometryGenerator "private";

%typemap(javaconstruct) Qenx::WidgetDecorator {
    this($imcall, true);
    this.widget = widget;
  }
%typemap(javaout) unsigned int addL {
    try {
      int id = $jnicall;
      widget.adopt(layer);
      return id;
    } catch (RuntimeException failure) {
      QENode.adoptIfAdded(widget, layer);
      throw failure;
    }
  }
REMOVES(removeL, layer)
%typemap(javaout) void removeAllL {
    try {
      $jnicall;
    } finally {
      QENode.disownGone(widget, QELayer.class);
    }
  }

%typemap(javacode) Qenx::WidgetDecorator %{
  private QEWidget widget;

  /** Gives the widget its shape, in place of its rectangle. The widget keeps the generator; null removes it. */
  public void setGeometryGenerator(QEGeometryGenerator generator) {
    setGeometryGeneratorNative(generator);
    widget.keep("setGeometryGenerator", generator);
  }

  private static QELayer getChild(QELayer child) {
    return child;
  }
%}

namespace Qenx {

/**
 * Puts layers, properties, materials, filters and a shape on a widget, which keeps them: the decorator may be dropped.
 * Indices count the widget's own layers, among them a text cursor; their front lies behind all child widgets. It still
 * works after the widget was deleted.
 */
class WidgetDecorator {
public:
    /** For this widget, for good. */
    WidgetDecorator(Widget& widget);
    ~WidgetDecorator();
    GET_HANDLE
    VILayer* getChild(unsigned int index) const;

    /** Makes it the front-most own layer, takes it from where it was, and gives its id. */
    unsigned int addL(const VILayer& layer);
    /** Makes it the own layer at this index, 0 being the back, takes it from where it was, and gives its id. */
    unsigned int addL(const VILayer& layer, unsigned int index);
    /** Removes an own layer. It stays marked as the widget's until a QELayer adds it. */
    void removeL(const VILayer& layer);
    /** Removes the own layer at this index. */
    void removeL(unsigned int layer);
    /** Removes all own layers, but no child widget. */
    void removeAllL();
    /** Two own layers change places. */
    void swapL(const VILayer& a, const VILayer& b);
    /** Makes the own layer at this index the front-most of them. */
    void bringLToF(unsigned int index);
    /** Makes this own layer the front-most of them. */
    void bringLToF(const VILayer& layer);
    /** Makes the own layer at this index the back-most. */
    void sendLToB(unsigned int index);
    /** Makes this own layer the back-most. */
    void sendLToB(const VILayer& layer);
    /** Searches the own layers depth first. A match that has no Java object ends the search with null. */
    VILayer* findLayerByName(const std::string& name) const;
    /** Searches the own layers depth first for the id that addL gave. */
    VILayer* findLayerById(unsigned int id) const;

    APPEARANCE(widget)

    void setGeometryGenerator(const GeometryGenerator* generator);
    /** The number that its generator is asked with, such as a radius. It can be animated. */
    void setGeometryGeneratorParam(float param);
    /** The number that its generator is asked with. */
    float getGeometryGeneratorParam() const;
};

} // namespace Qenx

%clear unsigned int addL, void removeL, void removeAllL;
