# GoogleTest and Google Benchmark are linked by their file names instead of being looked for, so that
# a player can configure the build without them.
add_library(googletest INTERFACE)
target_link_libraries(googletest INTERFACE gtest_main gtest)
target_compile_options(googletest INTERFACE -DGTEST_HAS_PTHREAD=1) # like the library itself

# The standard library and GoogleTest are parsed once for the whole build instead of once per file.
# A precompiled header only fits files that are compiled with the same options, so both take the
# options of SDL, which reach every module through the host.
set(standard_headers
    <algorithm> <array> <cmath> <deque> <functional> <list> <map> <memory> <optional> <set> <span>
    <string> <string_view> <unordered_map> <utility> <vector>)
file(CONFIGURE OUTPUT empty.cpp CONTENT "")
add_library(precompiled_for_code OBJECT ${CMAKE_BINARY_DIR}/empty.cpp)
target_precompile_headers(precompiled_for_code PRIVATE ${standard_headers})
add_library(precompiled_for_tests OBJECT ${CMAKE_BINARY_DIR}/empty.cpp)
target_precompile_headers(precompiled_for_tests PRIVATE ${standard_headers} <filesystem> <gtest/gtest.h>)
target_link_libraries(precompiled_for_code PRIVATE PkgConfig::SDL)
target_link_libraries(precompiled_for_tests PRIVATE PkgConfig::SDL googletest)

# Splits a large test program into shards that run side by side, one for every eight source files.
function(add_test_shards NAME)
    list(LENGTH ARGN files)
    math(EXPR last "${files} / 8")
    math(EXPR count "${last} + 1")
    foreach(index RANGE ${last})
        add_test(NAME ${NAME}-${index} COMMAND test_${NAME} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
        set_tests_properties(${NAME}-${index} PROPERTIES ENVIRONMENT
            "SDL_VIDEODRIVER=offscreen;SDL_AUDIODRIVER=dummy;GTEST_TOTAL_SHARDS=${count};GTEST_SHARD_INDEX=${index}")
    endforeach()
endfunction()

# module(NAME USES LIBRARIES... [TESTS_USE TARGETS...]) makes a library of src/NAME, a test program of
# tests/NAME and a benchmark program of bench/NAME. Sources are found by their folder.
#
# TESTS_USE names what only the tests and benchmarks need: higher modules, or game data.
function(module NAME)
    cmake_parse_arguments(MODULE "" "" "USES;TESTS_USE" ${ARGN})

    file(GLOB_RECURSE sources CONFIGURE_DEPENDS src/${NAME}/*.cpp)
    list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
    if(sources)
        add_library(${NAME} STATIC ${sources})
        target_include_directories(${NAME} PUBLIC src)
        target_link_libraries(${NAME} PUBLIC ${MODULE_USES})
        target_precompile_headers(${NAME} REUSE_FROM precompiled_for_code)
    else()
        add_library(${NAME} INTERFACE)
        target_include_directories(${NAME} INTERFACE src)
        target_link_libraries(${NAME} INTERFACE ${MODULE_USES})
    endif()

    file(GLOB_RECURSE tests CONFIGURE_DEPENDS tests/${NAME}/*.cpp)
    if(tests)
        add_executable(test_${NAME} ${tests})
        target_link_libraries(test_${NAME} PRIVATE googletest)
        target_precompile_headers(test_${NAME} REUSE_FROM precompiled_for_tests)
        use_module(test_${NAME} ${NAME} ${MODULE_TESTS_USE})
        add_test_shards(${NAME} ${tests})
    endif()

    file(GLOB_RECURSE benches CONFIGURE_DEPENDS bench/${NAME}/*.cpp)
    if(benches)
        add_executable(bench_${NAME} ${benches} tests/support/Allocations.cpp)
        target_link_libraries(bench_${NAME} PRIVATE benchmark_main benchmark)
        use_module(bench_${NAME} ${NAME} ${MODULE_TESTS_USE})
    endif()
endfunction()

# Gives a test or benchmark program the shared test code, the modules and the game data that it needs.
function(use_module PROGRAM)
    set_target_properties(${PROGRAM} PROPERTIES UNITY_BUILD OFF) # their files have helpers of the same names
    target_include_directories(${PROGRAM} PRIVATE tests)
    foreach(needed ${ARGN})
        if(needed MATCHES "^gamedata")
            add_dependencies(${PROGRAM} ${needed})
        else()
            target_link_libraries(${PROGRAM} PRIVATE ${needed})
        endif()
    endforeach()
endfunction()
