find_package(GTest REQUIRED)
find_package(PkgConfig REQUIRED)
include(GoogleTest)
enable_testing()

# Programs and tests are built into one folder with `resources` in it, as in an installation.
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
file(MAKE_DIRECTORY ${CMAKE_RUNTIME_OUTPUT_DIRECTORY})
file(CREATE_LINK ${PROJECT_SOURCE_DIR}/resources ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/resources SYMBOLIC)

include_directories(${PROJECT_SOURCE_DIR})

# add_folder_library(NAME [USES lib...] [HIDES lib...] [TESTS_USE lib...] [WITHOUT folder...])
#
# Sorts every source below the calling folder into up to three targets:
#   NAME          the library. Its headers may include what it USES; what it HIDES stays inside
#   NAME_testing  the sources in `testing/` folders, for tests, the gallery and measurements
#   NAME_test     every `*_test.cpp`
# `main.cpp` is left out: the caller adds programs itself. So are the folders named after WITHOUT.
function(add_folder_library name)
    cmake_parse_arguments(PARSE_ARGV 1 library "" "" "USES;HIDES;TESTS_USE;WITHOUT")
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *.cpp)
    list(FILTER sources EXCLUDE REGEX "(^|/)main\\.cpp$")
    foreach(folder ${library_WITHOUT})
        list(FILTER sources EXCLUDE REGEX "^${folder}/")
    endforeach()
    take_matching(sources "_test\\.cpp$" tests)
    take_matching(sources "(^|/)testing/" testing)

    add_library_of(${name} "${sources}" "${library_USES}" "${library_HIDES}")
    add_library_of(${name}_testing "${testing}" "${name};${library_TESTS_USE};GTest::gmock" "${library_HIDES}")

    if(tests)
        add_executable(${name}_test ${tests})
        target_link_libraries(${name}_test PRIVATE ${name}_testing ${library_HIDES} GTest::gtest_main)
        target_precompile_headers(${name}_test REUSE_FROM test_headers)
        gtest_discover_tests(${name}_test TEST_PREFIX ${name}. DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 600
                             PROPERTIES TIMEOUT 3600 LABELS ${name})
    endif()
endfunction()

# Moves the items that match `pattern` out of the list `from` into the list `into`.
function(take_matching from pattern into)
    set(${into} ${${from}})
    list(FILTER ${into} INCLUDE REGEX ${pattern})
    list(FILTER ${from} EXCLUDE REGEX ${pattern})
    return(PROPAGATE ${from} ${into})
endfunction()

function(add_library_of name sources public private)
    if(sources)
        add_library(${name} STATIC ${sources})
        target_link_libraries(${name} PUBLIC ${public} PRIVATE ${private})
        target_precompile_headers(${name} REUSE_FROM common_headers)
    else()
        add_library(${name} INTERFACE)
        target_link_libraries(${name} INTERFACE ${public})
    endif()
endfunction()
