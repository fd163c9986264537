/*
 * Answers a renderer's requests from public maps that a test fills and inspects directly. Shader
 * texts and images go one way, from the test to the renderer. Programs go both ways: what
 * saveProgram stores under a pair of keys is what loadProgram finds for the same pair.
 */
#pragma once

// A renderer's data provider that knows the shaders and images that a test gives it.

#include "image/image.h"
#include "renderer/opengl/render_data_provider.h"

#include <map>

class TestDataProvider final : public Mirath::GraphicsEngine::RenderDataProvider {
public:
    using Bytes = std::vector<char>;

    bool loadProgram(const std::string& vertexKey, const std::string& fragmentKey, Bytes& bytes) override {
        const auto program = programs.find({vertexKey, fragmentKey});
        // On a miss the caller's bytes stay as they were.
        if (program == programs.end())
            return false;
        bytes = program->second;
        return true;
    }
    void saveProgram(const std::string& vertexKey, const std::string& fragmentKey,
                     const Bytes& bytes) override {
        programs[{vertexKey, fragmentKey}] = bytes;
    }
    bool query() override { return false; }
    bool loadShaderData(const std::string& name, Bytes& bytes) override {
        const auto shader = shaders.find(name);
        if (shader == shaders.end())
            return false;
        bytes.assign(shader->second.begin(), shader->second.end());
        return true;
    }
    void update() override {}
    bool isProgramBinaryCacheEnabled() override { return keepsPrograms; }
    Mirath::System::SmartPtr<Mirath::Image::Image> loadImage(const std::string& name) override {
        // An unknown name gives a default-constructed pointer and leaves an entry for it in the
        // map.
        return images[name];
    }

    std::map<std::string, std::string> shaders;
    std::map<std::pair<std::string, std::string>, Bytes> programs;
    std::map<std::string, Mirath::System::SmartPtr<Mirath::Image::Image>> images;
    // Only reported: loading and saving use the map whatever this says.
    bool keepsPrograms = false;
};
