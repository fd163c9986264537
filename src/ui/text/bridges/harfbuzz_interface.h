/*
 * Lets the engine call HarfBuzz through a table of function pointers. One macro lists the names,
 * and both the members of the table and the lookups that fill them are generated from it, so the
 * two cannot drift apart. `getHarfbuzzInterface` opens the platform's library on first use and
 * then hands out the same table; `loadHarfbuzzInterface` does the filling and takes its symbols
 * from whatever lookup it is given.
 */
#pragma once

// The functions of the platform's HarfBuzz, which the engine finds at run time and does not link. One table
// for the process; any thread may read it.

#include "ui/text/bridges/symbol_lookup.h"

#include <harfbuzz/hb-icu.h>
#include <harfbuzz/hb.h>

// Applies X to each function name. Whoever uses the list defines X just before it and undefines it
// right after, so that the next user can give it another meaning. A name added here needs a
// declaration in one of the two headers above, or the table does not compile. It must also be
// exported by the library on each supported platform, because a single missing name makes the
// whole load throw.
#define MIRATH_HARFBUZZ_FUNCTIONS(X)                                                                         \
    X(hb_buffer_create)                                                                                      \
    X(hb_buffer_destroy)                                                                                     \
    X(hb_buffer_reset)                                                                                       \
    X(hb_buffer_set_script)                                                                                  \
    X(hb_buffer_set_language)                                                                                \
    X(hb_buffer_set_direction)                                                                               \
    X(hb_buffer_set_unicode_funcs)                                                                           \
    X(hb_buffer_get_length)                                                                                  \
    X(hb_buffer_get_glyph_infos)                                                                             \
    X(hb_buffer_get_glyph_positions)                                                                         \
    X(hb_buffer_add_utf8)                                                                                    \
    X(hb_buffer_add_utf16)                                                                                   \
    X(hb_buffer_add_utf32)                                                                                   \
    X(hb_blob_create)                                                                                        \
    X(hb_blob_destroy)                                                                                       \
    X(hb_face_create_for_tables)                                                                             \
    X(hb_face_destroy)                                                                                       \
    X(hb_face_set_index)                                                                                     \
    X(hb_face_reference)                                                                                     \
    X(hb_font_funcs_create)                                                                                  \
    X(hb_font_funcs_destroy)                                                                                 \
    X(hb_font_funcs_set_glyph_func)                                                                          \
    X(hb_font_funcs_set_glyph_h_advance_func)                                                                \
    X(hb_font_funcs_set_glyph_h_origin_func)                                                                 \
    X(hb_font_funcs_set_glyph_extents_func)                                                                  \
    X(hb_font_funcs_make_immutable)                                                                          \
    X(hb_font_create)                                                                                        \
    X(hb_font_destroy)                                                                                       \
    X(hb_font_set_funcs)                                                                                     \
    X(hb_font_make_immutable)                                                                                \
    X(hb_icu_get_unicode_funcs)                                                                              \
    X(hb_shape)                                                                                              \
    X(hb_unicode_script)                                                                                     \
    X(hb_script_get_horizontal_direction)

namespace Mirath::UIEngine {

// One pointer for each listed function, under the function's own name and null until the loader
// has set it. The warning about deprecated functions is silenced for this struct alone: push and
// pop restore the setting behind it.
struct HarfbuzzInterface {
// Older platforms have only the deprecated way to look glyphs up.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
#define X(name) decltype(&::name) name = nullptr;
    // X(hb_shape) becomes `decltype(&::hb_shape) hb_shape = nullptr;`. The type follows the
    // HarfBuzz header, and since decltype does not evaluate its operand, no reference is left for
    // the linker. The `::` names the global function, as the member has the same name.
    MIRATH_HARFBUZZ_FUNCTIONS(X)
#undef X
#pragma GCC diagnostic pop
};

// Throws unless every function is found.
[[nodiscard]] HarfbuzzInterface loadHarfbuzzInterface(const SymbolLookup& lookup);
// Loaded by the first call that does not throw.
[[nodiscard]] const HarfbuzzInterface* getHarfbuzzInterface();

} // namespace Mirath::UIEngine
