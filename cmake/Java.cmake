# Class files from Java sources, and the glue that swig writes.

file(GLOB candidates /usr/lib/jvm/java-17-openjdk-*)
find_path(JAVA_HOME bin/javac HINTS ${candidates} ENV JAVA_HOME NO_DEFAULT_PATH NO_CMAKE_FIND_ROOT_PATH
          DOC "The Java development kit, version 17")
if(NOT JAVA_HOME)
    message(FATAL_ERROR "No Java 17 development kit was found: install openjdk-17-jdk-headless or set JAVA_HOME.")
endif()

find_package(SWIG 4.1...<4.2 REQUIRED) # src/jni/director.h has the names that this version's code calls

# zel_java_classes(TARGET FOLDERS folder... [GENERATED list...] [USES target...])
# Compiles every class below the folders, and those of zel_glue's lists, into ${CMAKE_BINARY_DIR}/classes/TARGET,
# against the classes of other such targets. The lists must be made in the same CMake directory.
function(zel_java_classes target)
    cmake_parse_arguments(ARG "" "" "FOLDERS;GENERATED;USES" ${ARGN})
    set(classes ${CMAKE_BINARY_DIR}/classes)
    list(TRANSFORM ARG_USES PREPEND ${classes}/ OUTPUT_VARIABLE used)
    list(JOIN used ":" classpath)
    list(TRANSFORM used APPEND .stamp)
    list(TRANSFORM ARG_FOLDERS APPEND /*.java OUTPUT_VARIABLE patterns)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${patterns})
    list(TRANSFORM ARG_GENERATED PREPEND @ OUTPUT_VARIABLE generated)
    add_custom_command(
        OUTPUT ${classes}/${target}.stamp
        COMMAND ${CMAKE_COMMAND} -E rm -rf ${classes}/${target}
        COMMAND ${JAVA_HOME}/bin/javac -J-XX:TieredStopAtLevel=1 -J-XX:+UseSerialGC --release 17 -encoding UTF-8
                -Xlint:all,-serial -Xdoclint:all,-missing -Werror
                --class-path "${classpath}" -d ${classes}/${target} ${sources} ${generated}
        COMMAND ${CMAKE_COMMAND} -E touch ${classes}/${target}.stamp
        DEPENDS ${sources} ${ARG_GENERATED} ${used}
        COMMENT "Compiling the Java classes of ${target}"
        VERBATIM)
    add_custom_target(${target} ALL DEPENDS ${classes}/${target}.stamp)
    if(ARG_USES)
        add_dependencies(${target} ${ARG_USES})
    endif()
endfunction()

# What any package may include or import.
file(GLOB ZEL_INTERFACE_FILES CONFIGURE_DEPENDS src/jni/*.swg src/jni/*.i src/jni/*/*.swg src/jni/*/*.i)
list(FILTER ZEL_INTERFACE_FILES EXCLUDE REGEX "/src/jni/tests/")

# zel_glue(TARGET INTERFACE LISTS)
# Generates the package P from the interface file P.i, compiles its C++ as part of TARGET, and appends the list of
# its Java sources to the variable LISTS.
function(zel_glue target interface lists)
    get_filename_component(package ${interface} NAME_WE)
    set(output ${CMAKE_BINARY_DIR}/glue/${package})
    add_custom_command(
        OUTPUT ${output}/java_sources
        BYPRODUCTS ${output}/${package}_wrap.cpp ${output}/${package}_wrap.h
        COMMAND ${CMAKE_SOURCE_DIR}/scripts/generate-glue ${SWIG_EXECUTABLE} ${interface} ${output}
        DEPENDS ${interface} ${ZEL_INTERFACE_FILES} ${CMAKE_SOURCE_DIR}/scripts/generate-glue
        COMMENT "Generating the glue of the package ${package}"
        VERBATIM)
    add_custom_target(${package}_glue DEPENDS ${output}/java_sources)
    add_dependencies(${target} ${package}_glue)
    target_sources(${target} PRIVATE ${output}/${package}_wrap.cpp)
    set(options -fno-strict-aliasing)
    if(target STREQUAL jni_objects AND CMAKE_BUILD_TYPE STREQUAL Release)
        list(APPEND options -O1) # hundreds of functions that only pass their arguments on
    endif()
    set_property(SOURCE ${output}/${package}_wrap.cpp PROPERTY COMPILE_OPTIONS ${options})
    set(${lists} ${${lists}} ${output}/java_sources PARENT_SCOPE)
endfunction()

# zel_java_library()
# Each src/jni/P/P.i is a package of the library. zel.jar holds their classes and those of java/. The classes of
# android.* are compiled beside them, for the class path of every Java VM here.
function(zel_java_library)
    zel_java_classes(platform_classes FOLDERS ${CMAKE_SOURCE_DIR}/platform/java)
    foreach(interface IN LISTS ZEL_INTERFACE_FILES)
        if(interface MATCHES "/([^/]+)/([^/]+)\\.i$" AND CMAKE_MATCH_1 STREQUAL CMAKE_MATCH_2)
            zel_glue(jni_objects ${interface} generated)
        endif()
    endforeach()
    zel_java_classes(zel_classes FOLDERS ${CMAKE_SOURCE_DIR}/java GENERATED ${generated} USES platform_classes)
    set(jar ${CMAKE_BINARY_DIR}/src/zel.jar) # beside libZel.so
    add_custom_command(
        OUTPUT ${jar}
        COMMAND ${JAVA_HOME}/bin/jar --create --file ${jar} -C ${CMAKE_BINARY_DIR}/classes/zel_classes .
        DEPENDS ${CMAKE_BINARY_DIR}/classes/zel_classes.stamp
        VERBATIM)
    add_custom_target(zel_jar ALL DEPENDS ${jar})
    add_dependencies(zel_jar zel_classes)
    if(NOT ZEL_SANITIZERS)
        add_test(NAME javadoc COMMAND ${CMAKE_SOURCE_DIR}/scripts/generate-javadoc
                 ${JAVA_HOME} ${CMAKE_BINARY_DIR} ${CMAKE_BINARY_DIR}/javadoc)
    endif()
endfunction()

# zel_program_classes(PROGRAM FOLDER)
# The Java classes below a test's or an example's folder, and a package for each interface file there.
# testing/java_vm.h puts them on that program's class path.
function(zel_program_classes program folder)
    file(GLOB_RECURSE interfaces CONFIGURE_DEPENDS ${folder}/*.i)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.java)
    foreach(interface IN LISTS interfaces)
        zel_glue(${program} ${interface} generated)
    endforeach()
    if(sources OR interfaces)
        zel_java_classes(${program}_classes FOLDERS ${folder} GENERATED ${generated}
                         USES platform_classes zel_classes testing_classes)
        add_dependencies(${program} ${program}_classes)
    endif()
endfunction()
