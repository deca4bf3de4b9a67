# Two programs turn the sources in gamedata/ into build/PRESET/data/, which the game reads: datamaker
# draws, writes and composes on its own; worldmaker uses the game's own classes, and is built with them.
find_package(PkgConfig REQUIRED)
pkg_check_modules(RSVG REQUIRED IMPORTED_TARGET librsvg-2.0)
pkg_check_modules(CAIRO REQUIRED IMPORTED_TARGET cairo cairo-ft)

file(GLOB makers CONFIGURE_DEPENDS datamaker/*.cpp)
file(GLOB_RECURSE worldmakers CONFIGURE_DEPENDS datamaker/world/*.cpp)
file(GLOB tests CONFIGURE_DEPENDS tests/datamaker/*.cpp)
list(REMOVE_ITEM makers ${CMAKE_SOURCE_DIR}/datamaker/main.cpp)
list(REMOVE_ITEM worldmakers ${CMAKE_SOURCE_DIR}/datamaker/world/main.cpp)

add_library(makers STATIC ${makers})
add_executable(datamaker datamaker/main.cpp)
add_executable(worldmaker datamaker/world/main.cpp ${worldmakers})
add_executable(test_datamaker ${tests} ${makers} ${worldmakers})
target_link_libraries(datamaker PRIVATE makers)
target_link_libraries(worldmaker PRIVATE makers catalogue)
target_link_libraries(test_datamaker PRIVATE googletest)
use_module(test_datamaker catalogue)
foreach(target makers test_datamaker)
    target_include_directories(${target} PUBLIC ${CMAKE_SOURCE_DIR})
    target_link_libraries(${target} PUBLIC
        PkgConfig::RSVG PkgConfig::CAIRO PkgConfig::FREETYPE PkgConfig::SNDFILE PkgConfig::LUA
        PkgConfig::TINYXML)
endforeach()

# Drawing and sound take several times as long without optimisation and under the sanitizers; these
# watch the tests instead.
target_compile_options(makers PRIVATE -O2 -fno-sanitize=all)
set_source_files_properties(datamaker/world/Mask.cpp datamaker/world/levels/Plane.cpp
    PROPERTIES COMPILE_OPTIONS -O2)
target_compile_options(datamaker PRIVATE -fno-sanitize=all)
target_link_options(datamaker PRIVATE -fno-sanitize=all)

add_test(NAME datamaker COMMAND test_datamaker WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})

add_custom_target(gamedata)

# game_data(PROGRAM KIND OTHERS...) makes the data of gamedata/KIND with that program, again only when
# one of its sources has changed, or data of another kind that it builds on. Folders count as sources,
# since their time tells of files that came or went. The mark that it was made has the time at which
# the making began, so that a source that is saved meanwhile counts for the next build.
function(game_data PROGRAM KIND)
    set(folder ${CMAKE_SOURCE_DIR}/gamedata/${KIND})
    set(data ${CMAKE_BINARY_DIR}/data)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS LIST_DIRECTORIES true ${folder}/*)
    set(others ${ARGN})
    list(TRANSFORM others PREPEND ${data}/made-)

    add_custom_command(OUTPUT ${data}/made-${KIND}
        COMMAND ${CMAKE_COMMAND} -E touch ${data}/making-${KIND}
        COMMAND ${PROGRAM} ${KIND} ${CMAKE_SOURCE_DIR}/gamedata ${data}
        COMMAND ${CMAKE_COMMAND} -E rename ${data}/making-${KIND} ${data}/made-${KIND}
        DEPENDS ${PROGRAM} ${folder} ${sources} ${others}
        COMMENT "Making the game's ${KIND}" VERBATIM)
    add_custom_target(gamedata_${KIND} DEPENDS ${data}/made-${KIND})
    add_dependencies(gamedata gamedata_${KIND})
endfunction()

# The animations are kept in the form that the game reads, and only copied.
set(animations ${CMAKE_SOURCE_DIR}/gamedata/animations)
set(made ${CMAKE_BINARY_DIR}/data/made-animations)
add_custom_command(OUTPUT ${made}
    COMMAND ${CMAKE_COMMAND} -E copy_directory ${animations} ${CMAKE_BINARY_DIR}/data/game/editabledirect
    COMMAND ${CMAKE_COMMAND} -E touch ${made}
    DEPENDS ${animations}/animationdefs.xml VERBATIM)
add_custom_target(gamedata_animations DEPENDS ${made})
add_dependencies(gamedata gamedata_animations)
