/*
 * Opens a font through FreeType and answers questions about its glyphs, characters and raw tables.
 * Both factories build an object, describe the source and let `open` finish it, returning null on
 * failure. Afterwards the queries lock the face where they call into FreeType, and must not call
 * each other while holding that lock, because the mutex is not recursive.
 */
#include "platform/skia/typeface.h"

#include <algorithm>
#include <filesystem>
#include <freetype/tttables.h>
#include <fstream>
#include <unicode/uchar.h>

namespace platform::skia {

namespace {

std::atomic<uint32_t> lastId = 0;

std::vector<uint32_t> listCharacters(FT_Face face) {
    std::vector<uint32_t> characters(std::size_t(face->num_glyphs));
    FT_UInt glyph = 0;
    // Codes come in ascending order, so the first one stored for a glyph is its lowest. A glyph of
    // 0 marks the end.
    for (FT_ULong code = FT_Get_First_Char(face, &glyph); glyph != 0;
         code = FT_Get_Next_Char(face, code, &glyph)) {
        // The space replaces a lower code that shares its glyph.
        if (glyph < characters.size() && (characters[glyph] == 0 || code == ' '))
            characters[glyph] = uint32_t(code);
    }
    return characters;
}

} // namespace

Ref<Typeface> Typeface::openInstalled(const std::string& path) {
    Ref<Typeface> typeface(new Typeface);
    FT_Open_Args source{};
    source.flags = FT_OPEN_PATHNAME;
    source.pathname = const_cast<char*>(path.c_str());
    if (!typeface.get()->open(source))
        return {};
    typeface.get()->withoutEmoji = !FT_HAS_COLOR(typeface.get()->face);
    return typeface;
}

Ref<Typeface> Typeface::readFile(const std::string& path) {
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(path, error);
    if (error)
        return {};
    Ref<Typeface> typeface(new Typeface);
    // The bytes stay in the typeface because FreeType reads from them as long as the face is open.
    std::vector<FT_Byte>& file = typeface.get()->file;
    file.resize(size);
    if (!std::ifstream(path, std::ios::binary)
             .read(reinterpret_cast<char*>(file.data()), std::streamsize(size)))
        return {};

    FT_Open_Args source{};
    source.flags = FT_OPEN_MEMORY;
    source.memory_base = file.data();
    source.memory_size = FT_Long(size);
    // `Ref` cannot be copied, so the move must be explicit in this expression.
    return typeface.get()->open(source) ? std::move(typeface) : Ref<Typeface>();
}

bool Typeface::open(const FT_Open_Args& source) {
    if (FT_Init_FreeType(&library) != 0 || FT_Open_Face(library, &source, 0, &face) != 0)
        return false;
    // A font of pictures needs one of its sizes selected before glyphs can load; outlines are used
    // in font units and need none.
    if (!FT_IS_SFNT(face) || (!FT_IS_SCALABLE(face) && FT_Select_Size(face, 0) != 0))
        return false;
    id = ++lastId;
    const auto* metrics = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face, FT_SFNT_OS2));
    if (metrics != nullptr)
        style.weight = metrics->usWeightClass;
    else if (face->style_flags & FT_STYLE_FLAG_BOLD)
        style.weight = 700;
    style.slant = (face->style_flags & FT_STYLE_FLAG_ITALIC) != 0;
    return true;
}

Typeface::~Typeface() {
    // Runs before the members are destroyed, so `file` outlives the face that reads it.
    FT_Done_FreeType(library); // and the face with it
}

std::string Typeface::getFamilyName() const {
    return face->family_name != nullptr ? face->family_name : "";
}

uint16_t Typeface::getGlyph(uint32_t character) const {
    if (withoutEmoji && u_hasBinaryProperty(UChar32(character), UCHAR_EMOJI_PRESENTATION))
        return 0;
    return uint16_t(FT_Get_Char_Index(lockFace().face, character));
}

uint32_t Typeface::getCharacter(uint16_t glyph) const {
    const LockedFace locked = lockFace();
    // The list is built under the lock, as several threads may ask first.
    if (characters.empty())
        characters = listCharacters(face);
    return glyph < characters.size() ? characters[glyph] : 0;
}

std::vector<uint32_t> Typeface::getTableTags() const {
    const LockedFace locked = lockFace();
    std::vector<uint32_t> tags;
    FT_ULong tag = 0;
    FT_ULong size = 0;
    // The number of tags found so far is the next table's index; the first index without a table
    // ends the loop.
    while (FT_Sfnt_Table_Info(face, FT_UInt(tags.size()), &tag, &size) == 0)
        tags.push_back(uint32_t(tag));
    return tags;
}

std::size_t Typeface::getTableSize(uint32_t tag) const {
    FT_ULong size = 0; // asks for the size only
    return FT_Load_Sfnt_Table(lockFace().face, tag, 0, nullptr, &size) == 0 ? size : 0;
}

std::size_t Typeface::getTableData(uint32_t tag, std::size_t offset, std::size_t length, void* data) const {
    // Takes and releases the lock itself, so it must come before the lock below.
    const std::size_t size = getTableSize(tag);
    // Limits the request to the table: size 100, offset 90 and length 20 give 10. An offset past
    // the end gives 0 and avoids an unsigned wrap.
    FT_ULong count = offset < size ? std::min(length, size - offset) : 0;
    // A count of 0 must not go further, since FreeType would take it as a question for the table's
    // size.
    if (count == 0 || data == nullptr)
        return count;
    const FT_Error error =
        FT_Load_Sfnt_Table(lockFace().face, tag, FT_Long(offset), static_cast<FT_Byte*>(data), &count);
    return error == 0 ? count : 0;
}

} // namespace platform::skia
