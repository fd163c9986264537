#pragma once

// The rectangles as a scene model that the engine draws.

#include "benchmark/frames/field.h"
#include "renderer/opengl/render.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"

#include <memory>
#include <vector>

namespace benchmark {

class EngineField {
public:
    struct Settings {
        bool batching = false;
        bool partialRedraw = false;
        bool groupForEach = false;  // instead of one batching group for all
        int count = rectangleCount; // more lie over the first ones
    };

    // In the current context, which keeps what was drawn.
    explicit EngineField(const Settings& settings);
    ~EngineField();

    void move(int rectangle, int frame);
    void draw();

private:
    std::unique_ptr<Mirath::GraphicsEngine::Render> render;
    Mirath::EngineModel::Group root;
    std::vector<Mirath::System::SmartPtr<Mirath::EngineModel::Drawable>> rectangles;
    Mirath::GraphicsEngine::Render::CameraList cameras;
};

} // namespace benchmark
