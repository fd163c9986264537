# A component of the engine is one or more folders below src/.

include(GoogleTest)

set(ZEL_INCLUDE_ROOT ${CMAKE_BINARY_DIR}/include)

# zel_component(NAME [FOLDERS folder...] [DEPENDS component...] [LIBRARIES target...])
# The folders lie below src/; without any, it is the folder NAME.
#   NAME_objects   compiles the sources. Its include path holds only links to these folders, so a component can
#                  include itself and what it depends on, and nothing above it.
#   NAME           what libZel.so and the tests link: the objects of this component and of those below it.
#   a_b_tests      one program for each folder src/a/b/tests inside the folders.
function(zel_component name)
    cmake_parse_arguments(ARG "" "" "FOLDERS;DEPENDS;LIBRARIES" ${ARGN})
    if(NOT ARG_FOLDERS)
        set(ARG_FOLDERS ${name})
    endif()
    foreach(folder IN LISTS ARG_FOLDERS)
        file(GLOB_RECURSE found CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp)
        list(APPEND files ${found})
        get_filename_component(parent ${ZEL_INCLUDE_ROOT}/${name}/${folder} DIRECTORY)
        file(MAKE_DIRECTORY ${parent})
        file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${folder} ${ZEL_INCLUDE_ROOT}/${name}/${folder} SYMBOLIC)
    endforeach()

    set(sources ${files})
    list(FILTER sources EXCLUDE REGEX "/tests/")
    list(TRANSFORM sources PREPEND ${CMAKE_SOURCE_DIR}/src/)
    list(TRANSFORM ARG_DEPENDS APPEND _objects OUTPUT_VARIABLE lower_objects)
    add_library(${name}_objects OBJECT ${sources})
    target_include_directories(${name}_objects PUBLIC ${ZEL_INCLUDE_ROOT}/${name})
    target_link_libraries(${name}_objects PUBLIC ${lower_objects} ${ARG_LIBRARIES})
    target_precompile_headers(${name}_objects REUSE_FROM engine_headers)

    add_library(${name} INTERFACE)
    target_sources(${name} INTERFACE $<TARGET_OBJECTS:${name}_objects>)
    target_include_directories(${name} INTERFACE ${ZEL_INCLUDE_ROOT}/${name})
    target_link_libraries(${name} INTERFACE ${ARG_DEPENDS} ${ARG_LIBRARIES})

    if(ZEL_DEVICE_KIT)
        return()
    endif()
    list(FILTER files INCLUDE REGEX "/tests/")
    list(TRANSFORM files REPLACE "/tests/.*" "/tests" OUTPUT_VARIABLE test_folders)
    list(REMOVE_DUPLICATES test_folders)
    foreach(folder IN LISTS test_folders)
        string(REPLACE "/" "_" program ${folder})
        zel_tests(${program} ${CMAKE_SOURCE_DIR}/src/${folder} ${name} zel_engine_testing)
    endforeach()
endfunction()

# zel_test_code(TARGET)
# Compiles a target as tests are compiled: optimising them takes longer than it saves.
function(zel_test_code target)
    target_compile_options(${target} PRIVATE -O0 -fPIC)
    set_target_properties(${target} PROPERTIES POSITION_INDEPENDENT_CODE OFF) # or programs would get -fPIE
    target_link_libraries(${target} PRIVATE GTest::gtest)
    if(NOT target STREQUAL test_headers)
        target_precompile_headers(${target} REUSE_FROM test_headers)
    endif()
endfunction()

# zel_tests(TARGET FOLDER [library...])
# One program from the tests in a folder; ctest runs each test in a process of its own.
function(zel_tests target folder)
    file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${folder}/*.cpp)
    add_executable(${target} ${tests})
    target_link_libraries(${target} PRIVATE ${ARGN} zel_testing)
    zel_test_code(${target})
    zel_program_classes(${target} ${folder})
    # Asked for when ctest starts, not while building: a broken test program must not stop the build.
    gtest_discover_tests(${target} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 300
                         WORKING_DIRECTORY ${CMAKE_BINARY_DIR} PROPERTIES TIMEOUT 900 LABELS ${target})
endfunction()
