/*
 * Gives the drawing and setup methods empty bodies, so that a test can create a renderer without a
 * context of its own making. The test decides one answer, isFeatureSupported, through the set of
 * features, which is empty at first.
 */
#pragma once

// A renderer that draws nothing, for what only needs the base class.

#include "renderer/opengl/render.h"

#include <set>

class PlainRender : public Mirath::GraphicsEngine::Render {
public:
    bool isFeatureSupported(unsigned feature) override { return features.contains(feature); }
    void initInContext() override {}
    void resetDamageState() override {}
    void draw(Mirath::EngineModel::Node&, Mirath::EngineModel::Camera*) override {}
    void draw(Mirath::EngineModel::Node&, const CameraList&) override {}
    void getFrameBuffer(Mirath::EngineModel::GraphicBuffer&) override {}
    void getFrameBuffer(int, int, Mirath::EngineModel::GraphicBuffer&) override {}
    Mirath::Math::Vector2f getViewportSize() override { return {}; }
    // Leaves its six arguments as they were.
    void getFrustum(float&, float&, float&, float&, float&, float&) override {}

    std::set<unsigned> features;
};
