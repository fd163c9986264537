# What the library says of itself, as "zel_version.h" for the component api and those above it. Whoever makes a
# release sets these; neither the clock nor git is asked, so the same sources always give the same library.

set(ZEL_BUILD_NUMBER 0 CACHE STRING "The number of this build")
set(ZEL_BUILD_DATE 01.01.1970 CACHE STRING "The day of this build, as dd.mm.yyyy")
string(REPEAT 0 40 no_commit)
set(ZEL_CORE_COMMIT ${no_commit} CACHE STRING "The commit of the core, as 40 hexadecimal digits")
set(ZEL_PLEXKIT_COMMIT ${no_commit} CACHE STRING "The commit of Plexkit, as 40 hexadecimal digits")

configure_file(src/api/base/version.h.in ${ZEL_INCLUDE_ROOT}/api/zel_version.h @ONLY)
