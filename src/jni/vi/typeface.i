// The fonts of text layers.

%{
#include "api/vi/typeface.h"
%}

OPTIONAL_VALUE(std::string, jstring, String, String, "$javainput", readString)

%typemap(javacode) Qenx::Typeface %{
  /** Upright, of regular weight. */
  public static final int NORMAL = 0;
  /** Upright and bold. */
  public static final int BOLD = 1;
  /** Slanted, of regular weight. */
  public static final int ITALIC = 2;
  /** Slanted and bold. */
  public static final int BOLD_ITALIC = 3;
%}

namespace Qenx {

/** A font in one style. A style that is none of the four constants counts as NORMAL. */
class Typeface {
public:
    /**
     * Of this family, such as "sans-serif", "serif" or "monospace"; a name that is null, empty or unknown gives the
     * default family.
     */
    static Typeface create(const std::string* familyName, unsigned int style);
    /** Of the default family. */
    static Typeface create(unsigned int style);
    /** Shares the font that the other has now. */
    Typeface(const Typeface& other);
    /** The name of its family. */
    std::string getFamilyName() const;
    /** The style that was asked for, whether the font has it or not. */
    unsigned int getStyle() const;
    /** Equal for typefaces that draw the same glyphs. */
    long long getHandle() const;
    /** Turns the typeface into what create gives. Its copies, and the layers that show it, keep the old font. */
    static void resetDefault(Typeface& typeface, const std::string* familyName, unsigned int style);
    /** Looks again which font the user has chosen as the default. Typefaces that exist keep theirs. */
    static void reinitDefaultFonts();
};

} // namespace Qenx
