# The common standard headers, compiled once for the engine and once, with GoogleTest, for the tests. Sources still
# include what they use: the preset arm64 compiles them without these.

set(standard_headers algorithm array atomic chrono cmath cstddef cstdint cstring functional limits list map memory
    optional set span sstream stdexcept string string_view unordered_map unordered_set utility vector)

# zel_precompiled_headers(TARGET header...)
function(zel_precompiled_headers target)
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/${target}.cpp CONTENT "")
    add_library(${target} OBJECT ${CMAKE_BINARY_DIR}/${target}.cpp)
    set_target_properties(${target} PROPERTIES EXCLUDE_FROM_ALL ON)
    list(TRANSFORM ARGN REPLACE "(.+)" "<\\1>" OUTPUT_VARIABLE headers)
    target_precompile_headers(${target} PRIVATE ${headers})
    # No two precompiled files are equal, so ccache is told what went into this one instead.
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.gch.sum
         CONTENT "${ARGN} ${CMAKE_CXX_COMPILER_VERSION} ${GTest_VERSION}")
endfunction()

if(NOT ZEL_DEVICE_KIT)
    find_package(GTest REQUIRED)
    zel_precompiled_headers(test_headers ${standard_headers} random thread gtest/gtest.h)
    zel_test_code(test_headers)
endif()
zel_precompiled_headers(engine_headers ${standard_headers})
