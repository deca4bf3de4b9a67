# The program datamaker turns the sources in gamedata/ into build/PRESET/data/, which the game reads.
find_package(PkgConfig REQUIRED)
pkg_check_modules(RSVG REQUIRED IMPORTED_TARGET librsvg-2.0)
pkg_check_modules(CAIRO REQUIRED IMPORTED_TARGET cairo cairo-ft)
pkg_check_modules(SNDFILE REQUIRED IMPORTED_TARGET sndfile)

file(GLOB makers CONFIGURE_DEPENDS datamaker/*.cpp)
list(REMOVE_ITEM makers ${CMAKE_SOURCE_DIR}/datamaker/main.cpp)
file(GLOB tests CONFIGURE_DEPENDS tests/datamaker/*.cpp)

add_executable(datamaker datamaker/main.cpp ${makers})
add_executable(test_datamaker ${tests} ${makers})
foreach(program datamaker test_datamaker)
    target_include_directories(${program} PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(${program} PRIVATE graphics
        PkgConfig::RSVG PkgConfig::CAIRO PkgConfig::FREETYPE PkgConfig::SNDFILE)
endforeach()

# Drawing and sound take several times as long without optimisation and under the sanitizers; these
# watch the tests instead.
target_compile_options(datamaker PRIVATE -O2 -fno-sanitize=all)

target_include_directories(test_datamaker PRIVATE tests)
target_link_libraries(test_datamaker PRIVATE GTest::gtest_main)
add_test(NAME datamaker COMMAND test_datamaker WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})

add_custom_target(gamedata)

# game_data(KIND OTHERS...) makes the data of gamedata/KIND, again only when one of its sources has
# changed, or one of another kind that it refers to. Folders count as sources, since their time tells
# of files that came or went.
function(game_data KIND)
    set(data ${CMAKE_BINARY_DIR}/data)
    set(folders ${ARGV})
    list(TRANSFORM folders PREPEND ${CMAKE_SOURCE_DIR}/gamedata/)
    set(patterns ${folders})
    list(TRANSFORM patterns APPEND /*)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS LIST_DIRECTORIES true ${patterns})

    add_custom_command(OUTPUT ${data}/made-${KIND}
        COMMAND datamaker ${KIND} ${CMAKE_SOURCE_DIR}/gamedata ${data}
        COMMAND ${CMAKE_COMMAND} -E touch ${data}/made-${KIND}
        DEPENDS datamaker ${folders} ${sources}
        COMMENT "Making the game's ${KIND}" VERBATIM)
    add_custom_target(gamedata_${KIND} DEPENDS ${data}/made-${KIND})
    add_dependencies(gamedata gamedata_${KIND})
endfunction()
