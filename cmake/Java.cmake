# The Java VM inside test programs, and class files from Java sources.

if(NOT JAVA_HOME)
    file(GLOB candidates /usr/lib/jvm/java-17-openjdk-*)
    list(APPEND candidates /usr/lib/jvm/java-17-openjdk) # so that there is one to complain about
    list(GET candidates 0 JAVA_HOME)
    set(JAVA_HOME ${JAVA_HOME} CACHE PATH "The Java development kit, version 17")
endif()
if(NOT EXISTS ${JAVA_HOME}/bin/javac)
    message(FATAL_ERROR "No Java 17 development kit was found: install openjdk-17-jdk-headless or set JAVA_HOME.")
endif()
find_package(JNI REQUIRED COMPONENTS JVM)

# zel_java_classes(TARGET SOURCES_FOLDER [CLASSPATH folder...])
# Compiles every class below a folder into ${CMAKE_BINARY_DIR}/classes/TARGET.
function(zel_java_classes target folder)
    cmake_parse_arguments(ARG "" "" "CLASSPATH;DEPENDS" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.java)
    set(classes ${CMAKE_BINARY_DIR}/classes/${target})
    set(stamp ${CMAKE_BINARY_DIR}/classes/${target}.stamp)
    set(classpath)
    if(ARG_CLASSPATH)
        list(JOIN ARG_CLASSPATH ":" joined)
        set(classpath -cp ${joined})
    endif()
    file(MAKE_DIRECTORY ${classes})
    if(sources)
        set(compile ${JAVA_HOME}/bin/javac --release 17 -encoding UTF-8 -Xlint:all,-serial -Werror ${classpath}
                    -d ${classes} ${sources})
    else()
        set(compile ${CMAKE_COMMAND} -E true)
    endif()
    add_custom_command(
        OUTPUT ${stamp}
        COMMAND ${CMAKE_COMMAND} -E rm -rf ${classes}
        COMMAND ${CMAKE_COMMAND} -E make_directory ${classes}
        COMMAND ${compile}
        COMMAND ${CMAKE_COMMAND} -E touch ${stamp}
        DEPENDS ${sources} ${ARG_DEPENDS}
        COMMENT "Compiling the Java classes of ${target}"
        VERBATIM)
    add_custom_target(${target} ALL DEPENDS ${stamp})
endfunction()
