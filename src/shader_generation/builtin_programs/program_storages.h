#pragma once

// The built-in programs by number, for page transitions and for the materials of layers. A surface's visual
// logic owns one storage of each kind; they hold no lock.

#include "scene_model/properties/program_storage.h"

namespace Mirath::UIEngine {

class TransitionProgramPropertyStorage : public EngineModel::ProgramPropertyStorageImplFactory {
public:
    // The programs that the engine's own transitions draw with.
    enum Kind : int32_t {
        Picture = 1,
        FadingPicture = 2,
        CurvedPicture = 3,
        SwipeVertical = 4,
        SwipeHorizontal = 5,
        Shadow = 7,
        Wave = 11,
        ColoredGrid = 12
    };

    TransitionProgramPropertyStorage();
};

class UIProgramPropertyStorage : public EngineModel::ProgramPropertyStorageImplFactory {
public:
    // The programs that the engine's own layers draw with. "Inverted" ones show pictures whose first row is
    // the bottom one.
    enum Kind : int32_t {
        Gray = 0,
        Color = 2,
        Texture = 6,
        PremultipliedTexture = 7,
        InvertedTexture = 9,
        OpaqueInvertedTexture = 11,
        Video = 12
    };

    UIProgramPropertyStorage();
};

} // namespace Mirath::UIEngine
