/*
 * Moves raw bytes in and out of a block through one memmove helper, so source and destination may
 * overlap, even inside one block. The block does not grow here: the range must already lie within
 * its size.
 */
#include "core/system/data.h"

#include <cstring>

namespace Mirath::System {

namespace {

void moveBytes(void* destination, const void* source, std::size_t length) {
    if (length != 0) // memmove refuses the null pointers of empty blocks
        std::memmove(destination, source, length);
}

} // namespace

void Data::copy(const Data& source, std::size_t sourceOffset, std::size_t length, std::size_t offset) {
    moveBytes(getPointer(offset), source.getPointer(sourceOffset), length);
}

void Data::write(const void* source, std::size_t length, std::size_t offset) {
    moveBytes(getPointer(offset), source, length);
}

void Data::read(void* destination, std::size_t offset, std::size_t length) const {
    moveBytes(destination, getPointer(offset), length);
}

} // namespace Mirath::System
