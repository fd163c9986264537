#pragma once

// A page as one flat rectangle, with a back if it is two-sided: the unit square, moved so that its pivot lies
// at the origin. Its effect owns it, on the thread that drives the frames.

#include "ui/transitions/elements/faced_transition_element.h"

namespace Mirath::UIEngine {

class QuadTransitionElement : public FacedTransitionElement, public SwipeVec3fPropertyHolder {
public:
    // The program is a TransitionProgramPropertyStorage::Kind.
    QuadTransitionElement(TransitionProgramPropertyStorage* programStorage, int32_t program, bool twoSided);

    void setTexture(unsigned side, const SmartPtr<Property>& texture) override;
    // From now on both faces take the new page, and the old one is ignored.
    void setTextureOnBothFaces() { textureOnBothFaces = true; }
    void setPivot(const Vector3f& pivot) override;
    void setTextureFlip(bool vertical, bool horizontal);
    // Only with a back. There is one pair of flags: the front gets them too with its next pivot.
    void setBackTextureFlip(bool vertical, bool horizontal);

    // For the swipe programs: the edge, the width of its band, and 1 to keep the other side.
    void setSwipe(const Vector3f& swipe) override { swipeProperty->set(swipe); }
    [[nodiscard]] const Vector3f& getSwipe() const { return swipeProperty->get(); }
    ZEL_ELEMENT_ANIMATIONS(Swipe, Vec3f)

private:
    void addQuad(int32_t program);
    void writeCorners(std::size_t face);
    void writeAllCorners();

    const Uniform<Vector3f> swipeProperty = createUniform<Vector3f>();
    bool flipVertical = false;
    bool flipHorizontal = false;
    bool textureOnBothFaces = false;
};

} // namespace Mirath::UIEngine
