# The Java VM inside test programs, and class files from Java sources.

file(GLOB candidates /usr/lib/jvm/java-17-openjdk-*)
find_path(JAVA_HOME bin/javac HINTS ${candidates} ENV JAVA_HOME NO_DEFAULT_PATH DOC "The Java development kit, version 17")
if(NOT JAVA_HOME)
    message(FATAL_ERROR "No Java 17 development kit was found: install openjdk-17-jdk-headless or set JAVA_HOME.")
endif()
find_package(JNI REQUIRED COMPONENTS JVM)

# zel_java_classes(TARGET FOLDER [target...])
# Compiles every class below a folder into ${CMAKE_BINARY_DIR}/classes/TARGET, against the classes of other such
# targets.
function(zel_java_classes target folder)
    set(classes ${CMAKE_BINARY_DIR}/classes)
    list(TRANSFORM ARGN PREPEND ${classes}/ OUTPUT_VARIABLE used)
    list(JOIN used ":" classpath)
    list(TRANSFORM used APPEND .stamp)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.java)
    add_custom_command(
        OUTPUT ${classes}/${target}.stamp
        COMMAND ${CMAKE_COMMAND} -E rm -rf ${classes}/${target}
        COMMAND ${JAVA_HOME}/bin/javac --release 17 -encoding UTF-8 -Xlint:all,-serial -Werror
                --class-path "${classpath}" -d ${classes}/${target} ${sources}
        COMMAND ${CMAKE_COMMAND} -E touch ${classes}/${target}.stamp
        DEPENDS ${sources} ${used}
        COMMENT "Compiling the Java classes of ${target}"
        VERBATIM)
    add_custom_target(${target} ALL DEPENDS ${classes}/${target}.stamp)
    if(ARGN)
        add_dependencies(${target} ${ARGN})
    endif()
endfunction()
