# One folder directly under src/ is one component of the engine.

include(GoogleTest)

set(ZEL_INCLUDE_ROOT ${CMAKE_BINARY_DIR}/include)

# zel_component(NAME [DEPENDS component...] [LIBRARIES target...])
#   NAME_objects   compiles the sources. Its include path is a folder that holds one link, to src/NAME, so a
#                  component can include itself and what it depends on, and nothing above it.
#   NAME           what libZel.so and the tests link: the objects of this component and of those below it.
#   NAME_tests     the tests in src/NAME/tests.
function(zel_component name)
    cmake_parse_arguments(ARG "" "" "DEPENDS;LIBRARIES" ${ARGN})
    set(folder ${CMAKE_SOURCE_DIR}/src/${name})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    list(FILTER sources EXCLUDE REGEX "/tests/")

    file(MAKE_DIRECTORY ${ZEL_INCLUDE_ROOT}/${name})
    file(CREATE_LINK ${folder} ${ZEL_INCLUDE_ROOT}/${name}/${name} SYMBOLIC)

    list(TRANSFORM ARG_DEPENDS APPEND _objects OUTPUT_VARIABLE lower_objects)
    add_library(${name}_objects OBJECT ${sources})
    target_include_directories(${name}_objects PUBLIC ${ZEL_INCLUDE_ROOT}/${name})
    target_link_libraries(${name}_objects PUBLIC ${lower_objects} ${ARG_LIBRARIES})

    add_library(${name} INTERFACE)
    target_sources(${name} INTERFACE $<TARGET_OBJECTS:${name}_objects>)
    target_include_directories(${name} INTERFACE ${ZEL_INCLUDE_ROOT}/${name})
    target_link_libraries(${name} INTERFACE ${ARG_DEPENDS} ${ARG_LIBRARIES})

    zel_tests(${name}_tests ${folder}/tests ${name})
endfunction()

# zel_tests(TARGET FOLDER [library...])
# One program from the tests in a folder, if there are any; ctest runs each test in a process of its own.
function(zel_tests target folder)
    file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${folder}/*.cpp)
    if(NOT tests)
        return()
    endif()
    add_executable(${target} ${tests})
    target_link_libraries(${target} PRIVATE ${ARGN} zel_testing)
    if(ZEL_SANITIZERS)
        # Checks double the time that optimising a test takes, and little of what runs is the test itself.
        target_compile_options(${target} PRIVATE -O0)
    endif()
    # Asked for when ctest starts, not while building: a broken test program must not stop the build.
    gtest_discover_tests(${target} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
                         WORKING_DIRECTORY ${CMAKE_BINARY_DIR} PROPERTIES TIMEOUT 300)
endfunction()
