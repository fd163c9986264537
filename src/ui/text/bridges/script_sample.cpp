/*
 * Looks up, for the tag of a script, an entry with a character and a language code. The search
 * runs over a constant table, so it needs no setup and may be called from any thread.
 */
#include "ui/text/bridges/script_sample.h"

#include <algorithm>
#include <iterator>

namespace Mirath::UIEngine {

namespace {

// The order does not matter to the linear search, but of two entries with one tag only the first
// would be found. The last sample lies above 0xFFFF, so a character here can need more than 16
// bits.
constexpr ScriptSample samples[] = {
    {makeTag("Armn"), 0x0531, "hy"},  {makeTag("Hebr"), 0x0591, "he"},  {makeTag("Arab"), 0x0600, "ar"},
    {makeTag("Syrc"), 0x0710, "syr"}, {makeTag("Thaa"), 0x0780, "dv"},  {makeTag("Nkoo"), 0x07C0, "emk"},
    {makeTag("Deva"), 0x0901, "hi"},  {makeTag("Beng"), 0x0981, "bn"},  {makeTag("Guru"), 0x0A10, "pa"},
    {makeTag("Gujr"), 0x0A90, "gu"},  {makeTag("Orya"), 0x0B10, "or"},  {makeTag("Taml"), 0x0B82, "ta"},
    {makeTag("Telu"), 0x0C10, "te"},  {makeTag("Knda"), 0x0C90, "kn"},  {makeTag("Mlym"), 0x0D10, "ml"},
    {makeTag("Sinh"), 0x0D90, "si"},  {makeTag("Thai"), 0x0E01, "th"},  {makeTag("Laoo"), 0x0E81, "lo"},
    {makeTag("Tibt"), 0x0F00, "bo"},  {makeTag("Mymr"), 0x1000, "my"},  {makeTag("Geor"), 0x10A0, "ka"},
    {makeTag("Ethi"), 0x1200, "am"},  {makeTag("Cher"), 0x13A0, "ch"},  {makeTag("Ogam"), 0x1680, "ga"},
    {makeTag("Runr"), 0x16A0, "sv"},  {makeTag("Khmr"), 0x1780, "km"},  {makeTag("Tale"), 0x1950, "th"},
    {makeTag("Talu"), 0x1980, "za"},  {makeTag("Lana"), 0x1A20, "th"},  {makeTag("Cham"), 0xAA00, "ch"},
    {makeTag("Hang"), 0xD0C0, "ko"},  {makeTag("Hani"), 0x53CC, "cn"},  {makeTag("Kana"), 0x30AB, "ja"},
    {makeTag("Hira"), 0x304B, "ja"},  {makeTag("Zyyy"), 0x1F601, "en"},
};

constexpr ScriptSample noSample;

} // namespace

// The result is never null and stays valid for the whole run, as it points to a constant. Tags
// that are not in the table share the one address of `noSample`.
const ScriptSample* findScriptSample(uint32_t script) {
    const ScriptSample* const found = std::ranges::find(samples, script, &ScriptSample::script);
    return found != std::end(samples) ? found : &noSample;
}

} // namespace Mirath::UIEngine
