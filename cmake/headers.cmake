# The target `headers` checks that every header compiles by itself.
foreach(folder ${folders})
    file(GLOB_RECURSE headers CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR} ${folder}/*.h)
    foreach(header ${headers})
        file(CONFIGURE OUTPUT headers/${header}.cpp CONTENT "#include \"${header}\"\n")
        list(APPEND lone_headers ${PROJECT_BINARY_DIR}/headers/${header}.cpp)
    endforeach()
endforeach()

pkg_check_modules(EVERY_LIBRARY REQUIRED gtk4 pangoft2 webkitgtk-6.0)
add_library(headers OBJECT EXCLUDE_FROM_ALL ${lone_headers})
target_include_directories(headers SYSTEM PRIVATE ${EVERY_LIBRARY_INCLUDE_DIRS})
