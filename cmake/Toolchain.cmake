# Compiler, warnings and caching for everything that is built here.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_CXX_VISIBILITY_PRESET hidden)
set(CMAKE_VISIBILITY_INLINES_HIDDEN ON)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

option(ZEL_WERROR "Treat warnings as errors" ON)

# The engine's device has an unsigned char and does not fuse multiplications and additions by itself.
add_compile_options(-funsigned-char -ffp-contract=off -Wall -Wextra -Wno-unused-parameter
                    -Wno-restrict $<$<CXX_COMPILER_ID:Clang>:-Wno-unknown-warning-option>)
if(ZEL_WERROR)
    add_compile_options(-Werror)
endif()

# Set by the presets asan and tsan.
if(ZEL_SANITIZERS)
    # The compiler warns falsely of unset members in the standard library's code once that is instrumented.
    add_compile_options(${ZEL_SANITIZERS} -Wno-maybe-uninitialized)
    add_link_options(${ZEL_SANITIZERS})
endif()

# Clones and work trees share one cache: paths are stored relative to the source folder.
find_program(CCACHE ccache)
if(CCACHE)
    set(launcher env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
                 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
    set(CMAKE_C_COMPILER_LAUNCHER ${launcher})
    set(CMAKE_CXX_COMPILER_LAUNCHER ${launcher})
endif()

find_package(Threads REQUIRED)
