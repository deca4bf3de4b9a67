# Runs a large test program in several shares side by side, so that no room keeps the others waiting.
function(share_tests NAME)
    list(LENGTH ARGN files)
    math(EXPR last "${files} / 8")
    math(EXPR count "${last} + 1")
    foreach(index RANGE ${last})
        add_test(NAME ${NAME}-${index} COMMAND test_${NAME} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
        set_tests_properties(${NAME}-${index} PROPERTIES ENVIRONMENT
            "SDL_VIDEODRIVER=offscreen;SDL_AUDIODRIVER=dummy;GTEST_TOTAL_SHARDS=${count};GTEST_SHARD_INDEX=${index}")
    endforeach()
endfunction()

# room(NAME USES LIBS...) makes one library of src/NAME, one test program of tests/NAME and one
# benchmark program of bench/NAME. Files are found by themselves: a new source needs no line here.
function(room NAME)
    cmake_parse_arguments(ROOM "" "" "USES" ${ARGN})

    file(GLOB_RECURSE sources CONFIGURE_DEPENDS src/${NAME}/*.cpp)
    if(sources)
        add_library(${NAME} STATIC ${sources})
        target_include_directories(${NAME} PUBLIC src)
        target_link_libraries(${NAME} PUBLIC ${ROOM_USES})
    else()
        add_library(${NAME} INTERFACE)
        target_include_directories(${NAME} INTERFACE src)
        target_link_libraries(${NAME} INTERFACE ${ROOM_USES})
    endif()

    file(GLOB_RECURSE tests CONFIGURE_DEPENDS tests/${NAME}/*.cpp)
    if(tests)
        add_executable(test_${NAME} ${tests})
        target_include_directories(test_${NAME} PRIVATE tests)
        target_link_libraries(test_${NAME} PRIVATE ${NAME} GTest::gtest_main)
        share_tests(${NAME} ${tests})
    endif()

    file(GLOB_RECURSE benches CONFIGURE_DEPENDS bench/${NAME}/*.cpp)
    if(benches)
        add_executable(bench_${NAME} ${benches} tests/support/Allocations.cpp)
        target_include_directories(bench_${NAME} PRIVATE tests)
        target_link_libraries(bench_${NAME} PRIVATE ${NAME} benchmark::benchmark_main)
    endif()
endfunction()
