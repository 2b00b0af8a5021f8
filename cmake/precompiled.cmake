# Nearly every file reads these, which is a third of a build's time. The target `headers` does without, and so still
# finds a missing include.
set(common_headers <algorithm> <array> <chrono> <condition_variable> <deque> <filesystem> <functional> <map> <memory>
    <mutex> <optional> <ranges> <set> <span> <string> <thread> <unordered_map> <variant> <vector>
    <fmt/core.h> <tl/expected.hpp>)

# GTK asks for this, and a precompiled header only serves files that are compiled as it was.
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
