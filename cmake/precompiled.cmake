# Nearly every file includes these headers, and parsing them would take a third of a build's time. The target `headers`
# doesn't precompile them, so that it finds missing includes.
set(common_headers <algorithm> <array> <chrono> <condition_variable> <deque> <filesystem> <functional> <map> <memory>
    <mutex> <optional> <ranges> <set> <span> <string> <thread> <unordered_map> <variant> <vector>
    <fmt/core.h> <tl/expected.hpp>)

# GTK requires -pthread, and a precompiled header works only for files with the same compiler options.
add_compile_options(-pthread)

find_package(fmt REQUIRED)
file(CONFIGURE OUTPUT nothing.cpp CONTENT "")
foreach(name common_headers test_headers)
    add_library(${name} OBJECT EXCLUDE_FROM_ALL ${PROJECT_BINARY_DIR}/nothing.cpp)
    target_link_libraries(${name} PRIVATE fmt::fmt)
    target_precompile_headers(${name} PRIVATE ${common_headers})
endforeach()
target_precompile_headers(test_headers PRIVATE <gmock/gmock.h>)
target_link_libraries(test_headers PRIVATE GTest::gmock)
