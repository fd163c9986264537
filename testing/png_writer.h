#pragma once

// Writes pictures as PNG files, without any library. Flat areas take little room; there is no further effort
// to compress.

#include <filesystem>

#include "testing/picture.h"

namespace zel_testing {

// Makes missing folders. Throws std::runtime_error when the file cannot be written.
void writePng(const std::filesystem::path& file, const Picture& picture);

} // namespace zel_testing
