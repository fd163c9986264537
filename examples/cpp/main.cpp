// cpp_demo [FOLDER]: draws a user interface with the engine, lets it move, and writes what the window shows
// as pictures into the folder.

#include "examples/cpp/dashboard.h"
#include "examples/cpp/screen.h"
#include "platform/egl/mesa.h"
#include "testing/png_writer.h"

#include <exception>
#include <filesystem>
#include <iostream>
#include <stdexcept>
#include <unistd.h>

namespace {

using zel_testing::Picture;
using zel_testing::Pixel;

// Leaves the colours to what the engine drew again.
void fadeTheRest(Picture& picture, const Mirath::GraphicsEngine::ScissorRect& redrawn) {
    const int top = picture.height - redrawn.y - redrawn.height;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            if (x >= redrawn.x && x < redrawn.x + redrawn.width && y >= top && y < top + redrawn.height)
                continue;
            const Pixel pixel = picture.at(x, y);
            const auto grey = uint8_t(150 + (pixel[0] + pixel[1] + pixel[2]) / 9);
            picture.set(x, y, {grey, grey, grey, 255});
        }
}

void drawPictures(const std::filesystem::path& folder) {
    demo::Screen screen(demo::Dashboard::width, demo::Dashboard::height);
    demo::Dashboard dashboard(screen.getConnectionInfo());

    for (int frame = 1; frame <= 3; ++frame) {
        dashboard.showDay(0.8F * float(frame + 1));
        dashboard.scrollList(56 * float(frame - 1));
        screen.draw(dashboard.getRoot());
        writePng(folder / ("frame-" + std::to_string(frame) + ".png"), screen.getPicture());
    }

    // Only small things move now. It takes some frames until every buffer of the window has the rest.
    screen.redrawOnlyChanges();
    for (int frame = 1; frame <= 6; ++frame) {
        dashboard.moveOrbits(3.2F + 0.02F * float(frame));
        screen.draw(dashboard.getRoot());
    }
    Picture picture = screen.getPicture();
    fadeTheRest(picture, screen.getRedrawnArea());
    writePng(folder / "redrawn-area.png", picture);
}

// Throws what the user can do something about.
void checkMachine(const std::filesystem::path& folder) {
    std::error_code problem;
    std::filesystem::create_directories(folder, problem);
    if (access(folder.c_str(), W_OK) != 0)
        throw std::runtime_error("Cannot write into " + folder.string() +
                                 ": give the program another folder.");
    if (platform::mesa() == nullptr)
        throw std::runtime_error(
            "There is no OpenGL ES driver: install the Debian packages libegl1, libgles2 "
            "and libgl1-mesa-dri.");
}

} // namespace

int main(int argc, char** argv) {
    try {
        const std::filesystem::path folder = std::filesystem::absolute(argc > 1 ? argv[1] : ".");
        checkMachine(folder);
        drawPictures(folder);
        std::cout << "The engine drew frame-1.png, frame-2.png, frame-3.png and redrawn-area.png in "
                  << folder.string() << '\n';
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
