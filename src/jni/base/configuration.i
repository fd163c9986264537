%{
#include "api/base/configuration.h"
%}

%typemap(javacode) Qenx::Configuration %{
  static { System.loadLibrary("Zel"); }

  /** Requested: OpenGL ES 3 where there is one, else 2. Loaded: none so far. */
  public static final int GLES_AUTOMATIC = 0;
  /** OpenGL ES 2. */
  public static final int GLES_2 = 1;
  /** OpenGL ES 3. */
  public static final int GLES_3 = 2;

  /** The version of the interface between these classes and the native library. */
  public static native int getJniVersion();

  /** One line with the library's version and how it was built. */
  public static native String getVersionString();
%}

namespace Qenx {

/** The settings of the whole library, and its version. */
struct Configuration {
    /** Sets whether the engine logs what it does; at first it does not. Failures are logged anyway. */
    static void setDebugInfoEnabled(bool enabled);
    /** Whether the engine logs what it does. */
    static bool isDebugInfoEnabled();
    /** Sets whether the steps of a frame are written to the system's trace. */
    static void setSystraceEnabled(bool enabled);
    /** Whether the steps of a frame are written to the system's trace. */
    static bool isSystraceEnabled();
    /** Requests one of the GLES constants; any other number is automatic. Throws once a library is loaded. */
    static void setGLESVersion(int code);
    /** With true the GLES constant that was requested, with false the one that is loaded. */
    static int getGLESVersion(bool requested);
    /** For 0 to 3 the major, minor, patch and build number; otherwise 0. */
    static int getVersionInformation(int index);
    /** The day of the build, as dd.mm.yyyy. */
    static std::string getBuildDate();
};

} // namespace Qenx
