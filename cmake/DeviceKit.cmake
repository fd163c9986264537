# The device's own headers and libraries, in the place of platform/.
add_library(platform INTERFACE)
target_include_directories(platform SYSTEM INTERFACE ${ZEL_DEVICE_KIT}/include)
foreach(library android EGL jnigraphics log)
    target_link_libraries(platform INTERFACE ${ZEL_DEVICE_KIT}/lib64/lib${library}.so)
endforeach()
target_link_libraries(platform INTERFACE Threads::Threads ${CMAKE_DL_LIBS})
set(CMAKE_SKIP_RPATH ON) # the device finds them by name
