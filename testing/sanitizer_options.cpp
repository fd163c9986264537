// What the sanitizers must not report: the Java VM and the JDK's libraries keep memory until the process ends
// and are not built for the thread sanitizer; the OpenGL ES driver loses depth buffers of multisampled
// surfaces.

extern "C" {

[[gnu::visibility("default")]] const char* __lsan_default_suppressions() {
    return "leak:os::malloc\n"
           "leak:os::strdup\n"
           "leak:libfontmanager.so\n"
           "leak:libawt.so\n"
           "leak:libfreetype.so\n"
           "leak:swrast_dri.so\n";
}

// The sanitizer guesses where a loaded library's thread-local block lies, and guesses wrong when the block
// begins 16 bytes into a page: the leak check then crashes. It finds those blocks anyway, as allocations of
// the loader.
[[gnu::visibility("default")]] const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}

[[gnu::visibility("default")]] const char* __lsan_default_options() {
    return "print_suppressions=0";
}

[[gnu::visibility("default")]] const char* __tsan_default_options() {
    return "ignore_noninstrumented_modules=1";
}
}
