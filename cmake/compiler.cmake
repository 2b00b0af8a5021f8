set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

# The code leaves out members of designated initialisers that keep their defaults.
add_compile_options(-Wall -Wextra -Werror -Wno-missing-field-initializers)

# With optimisation, GCC 12 reports these warnings inside the standard library for correct code.
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU" AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
    add_compile_options(-Wno-maybe-uninitialized -Wno-restrict -Wno-stringop-overflow
                        -Wno-stringop-overread -Wno-array-bounds -Wno-free-nonheap-object)
endif()

# The assertions slow down the decoding of records by about 2 %. _FORTIFY_SOURCE needs an optimised build.
add_compile_definitions(_GLIBCXX_ASSERTIONS $<$<CONFIG:Release>:_FORTIFY_SOURCE=2>)

set(SANITIZERS "" CACHE STRING "What to pass to -fsanitize=")
if(SANITIZERS)
    add_compile_options(-fsanitize=${SANITIZERS} -fno-sanitize-recover=all -fno-omit-frame-pointer)
    add_link_options(-fsanitize=${SANITIZERS})
endif()

find_program(CCACHE ccache)
if(CCACHE)
    # Without these settings, ccache doesn't cache files that use a precompiled header.
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
    add_compile_options($<$<CXX_COMPILER_ID:GNU>:-fpch-preprocess>)
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()
