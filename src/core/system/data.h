/*
 * Wraps a std::vector of bytes and forwards to it, so the vector's rules on growth and on lost
 * iterators and pointers hold here too. Sizes and offsets count bytes. Growing may move the
 * storage: fetch getPointer again after a call that adds bytes.
 */
#pragma once

// A growable block of bytes: the storage of vertex and index buffers and of images in plain memory. Copies
// own their bytes. No locks: the owner serialises access.

#include <cstddef>
#include <limits>
#include <vector>

namespace Mirath::System {

class Data {
public:
    using Bytes = std::vector<unsigned char>;
    using Iterator = Bytes::iterator;
    using ConstIterator = Bytes::const_iterator;

    Data() = default;
    explicit Data(std::size_t size) : bytes(size) {}
    Data(std::size_t size, unsigned char value) : bytes(size, value) {}
    Data(const Data&) = default;
    // Declared because the destructor and the copy operations would otherwise suppress moving, and
    // a move would copy the bytes.
    Data(Data&&) = default;
    Data& operator=(const Data&) = default;
    Data& operator=(Data&&) = default;
    virtual ~Data() = default;

    // Compares length and contents; spare capacity plays no part.
    bool operator==(const Data& other) const { return bytes == other.bytes; }

    [[nodiscard]] std::size_t getSize() const { return bytes.size(); }
    [[nodiscard]] std::size_t getCapacity() const { return bytes.capacity(); }
    [[nodiscard]] static constexpr std::size_t getMaxSize() {
        return std::numeric_limits<std::size_t>::max();
    }
    [[nodiscard]] bool isEmpty() const { return bytes.empty(); }

    // The value fills added bytes alone: 4 bytes resized to 6 keep their first 4, resized to 2
    // keep the first 2.
    void resize(std::size_t size, unsigned char value = 0) { bytes.resize(size, value); }
    // Raises the capacity and leaves the size, so the reserved bytes may not be accessed yet.
    void reserve(std::size_t capacity) { bytes.reserve(capacity); }
    void assign(std::size_t size, unsigned char value) { bytes.assign(size, value); }
    void pushBack(unsigned char value) { bytes.push_back(value); }
    // The block must not be empty, as for front and back.
    void popBack() { bytes.pop_back(); }
    Iterator insert(ConstIterator position, unsigned char value) { return bytes.insert(position, value); }
    void insert(ConstIterator position, std::size_t count, unsigned char value) {
        bytes.insert(position, count, value);
    }
    Iterator erase(ConstIterator position) { return bytes.erase(position); }
    Iterator erase(ConstIterator first, ConstIterator last) { return bytes.erase(first, last); }
    void clear() { bytes.clear(); }
    // Pointers and iterators to bytes stay valid but follow them into the other block.
    void swap(Data& other) noexcept { bytes.swap(other.bytes); }

    [[nodiscard]] Iterator begin() { return bytes.begin(); }
    [[nodiscard]] Iterator end() { return bytes.end(); }
    [[nodiscard]] ConstIterator begin() const { return bytes.begin(); }
    [[nodiscard]] ConstIterator end() const { return bytes.end(); }
    [[nodiscard]] unsigned char& front() { return bytes.front(); }
    [[nodiscard]] unsigned char& back() { return bytes.back(); }
    [[nodiscard]] unsigned char front() const { return bytes.front(); }
    [[nodiscard]] unsigned char back() const { return bytes.back(); }

    // Throws std::out_of_range.
    [[nodiscard]] unsigned char& at(std::size_t index) { return bytes.at(index); }
    [[nodiscard]] unsigned char at(std::size_t index) const { return bytes.at(index); }

    // What follows leaves the bounds to the caller; a Stream moves bytes in and out with a check.
    [[nodiscard]] unsigned char* getPointer(std::size_t offset = 0) { return bytes.data() + offset; }
    // An offset equal to the size gives the end pointer, which must not be read.
    [[nodiscard]] const unsigned char* getPointer(std::size_t offset = 0) const {
        return bytes.data() + offset;
    }
    void copy(const Data& source, std::size_t sourceOffset, std::size_t length, std::size_t offset);
    // Length comes before offset here and after it in read; both are std::size_t, so the compiler
    // accepts a swapped pair.
    void write(const void* source, std::size_t length, std::size_t offset);
    void read(void* destination, std::size_t offset, std::size_t length) const;

private:
    Bytes bytes;
};

} // namespace Mirath::System
