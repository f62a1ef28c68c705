# A room is a folder with an object library of its own. Its folders list their sources:
#   room_sources(text.cpp)  room_tests(text_test.cpp)  room_benchmarks(bench_text.cpp)
# A test is linked with its room and the rooms below. A test that needs higher rooms, because it
# plays the game's own scenes, is listed by game_tests(road_test.cpp) instead.

add_library(keyfield_options INTERFACE)
target_compile_options(keyfield_options INTERFACE -Wall -Wextra -Wshadow
  -Wno-missing-field-initializers  # leaving out what has a default is the point of {.field = value}
  # GCC takes a source that is compiled with others of its folder for a header. Clang doesn't know
  # this warning.
  $<$<AND:$<BOOL:${CMAKE_UNITY_BUILD}>,$<CXX_COMPILER_ID:GNU>>:-Wno-subobject-linkage>
  -ffp-contract=off
  -fmacro-prefix-map=${CMAKE_SOURCE_DIR}/=)  # __FILE__ is the same in every checkout
target_include_directories(keyfield_options INTERFACE ${CMAKE_SOURCE_DIR})
target_link_libraries(keyfield_options INTERFACE glm json boost Threads::Threads)

set_property(GLOBAL PROPERTY keyfield_rooms "")

function(keyfield_room folder)
  cmake_parse_arguments(ARG "" "" "BELOW;LINK" ${ARGN})
  string(REPLACE "/" "_" room ${folder})
  add_library(${room} OBJECT)
  target_link_libraries(${room} PUBLIC keyfield_options ${ARG_LINK})

  # All rooms below, direct or not.
  set(below ${ARG_BELOW})
  foreach(lower ${ARG_BELOW})
    string(REPLACE "/" "_" lower_room ${lower})
    get_property(more GLOBAL PROPERTY ${lower_room}_below)
    list(APPEND below ${more})
  endforeach()
  list(REMOVE_DUPLICATES below)
  set_property(GLOBAL PROPERTY ${room}_below ${below})
  set_property(GLOBAL APPEND PROPERTY keyfield_rooms ${folder})

  set(links "")
  foreach(lower ${below})
    string(REPLACE "/" "_" lower_room ${lower})
    get_target_property(of_lower ${lower_room} LINK_LIBRARIES)
    list(APPEND links ${of_lower})
  endforeach()
  list(REMOVE_DUPLICATES links)
  target_link_libraries(${room} PUBLIC ${links})

  string(REPLACE ";" "," allowed "${folder};${below}")
  set_property(GLOBAL PROPERTY ${room}_allowed "${allowed}")

  set(KEYFIELD_ROOM ${room})
  add_subdirectory(${folder})
endfunction()

function(room_sources)
  list(TRANSFORM ARGN PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/)
  target_sources(${KEYFIELD_ROOM} PRIVATE ${ARGN})
endfunction()

function(room_tests)
  list(TRANSFORM ARGN PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/)
  set_property(GLOBAL APPEND PROPERTY ${KEYFIELD_ROOM}_tests ${ARGN})
endfunction()

function(game_tests)
  list(TRANSFORM ARGN PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/)
  set_property(GLOBAL APPEND PROPERTY keyfield_game_tests ${ARGN})
endfunction()

function(room_benchmarks)
  list(TRANSFORM ARGN PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/)
  set_property(GLOBAL APPEND PROPERTY keyfield_benchmarks ${ARGN})
  foreach(source ${ARGN})
    set_property(GLOBAL PROPERTY benchmark_room_${source} ${KEYFIELD_ROOM})
  endforeach()
endfunction()

# With CMAKE_UNITY_BUILD the sources of a room are compiled together, a dozen at a time: most of the
# time goes into headers, which are then read once. So names in anonymous namespaces must be unique
# within a room, and within the tests of a program.
function(keyfield_group_sources target)
  set_target_properties(${target} PROPERTIES UNITY_BUILD_MODE GROUP)
  get_target_property(sources ${target} SOURCES)
  set(count 0)
  foreach(source ${sources})
    math(EXPR dozen "${count} / 12")
    math(EXPR count "${count} + 1")
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${dozen})
  endforeach()
endfunction()

# Links a program with a room and everything below it.
function(keyfield_link program room)
  get_property(below GLOBAL PROPERTY ${room}_below)
  foreach(lower ${below})
    string(REPLACE "/" "_" lower_room ${lower})
    target_link_libraries(${program} PRIVATE ${lower_room})
  endforeach()
  target_link_libraries(${program} PRIVATE ${room})
endfunction()

# Links a program with a room and the test harness.
function(keyfield_link_with_harness program room)
  keyfield_link(${program} ${room})
  get_property(linked GLOBAL PROPERTY ${room}_below)
  get_property(harness GLOBAL PROPERTY engine_testing_below)
  foreach(lower ${harness} engine/testing)
    string(REPLACE "/" "_" lower_room ${lower})
    if(NOT lower IN_LIST linked AND NOT lower_room STREQUAL room)
      target_link_libraries(${program} PRIVATE ${lower_room})
    endif()
  endforeach()
  target_link_libraries(${program} PRIVATE GTest::gtest GTest::gmock)
endfunction()

function(keyfield_tests program room)
  add_executable(${program} ${ARGN})
  keyfield_group_sources(${program})
  keyfield_link_with_harness(${program} ${room})
  target_link_libraries(${program} PRIVATE GTest::gtest_main)
  gtest_discover_tests(${program} DISCOVERY_TIMEOUT 60 PROPERTIES TIMEOUT 120)
endfunction()

# Stops if a source belongs to no target: a forgotten test would seem to pass.
function(keyfield_check_sources)
  get_property(rooms GLOBAL PROPERTY keyfield_rooms)
  list(TRANSFORM rooms PREPEND ${CMAKE_SOURCE_DIR}/)
  list(TRANSFORM rooms APPEND /*.cpp)
  file(GLOB_RECURSE forgotten CONFIGURE_DEPENDS ${rooms})
  list(FILTER forgotten EXCLUDE REGEX "/\\.[^/]*$")  # an editor's lock on an open file
  list(FILTER forgotten EXCLUDE REGEX "/CMakeFiles/")  # of a build folder inside a room
  get_property(targets DIRECTORY PROPERTY BUILDSYSTEM_TARGETS)
  foreach(target ${targets})
    get_target_property(sources ${target} SOURCES)
    list(TRANSFORM sources PREPEND ${CMAKE_SOURCE_DIR}/ REGEX "^[^/]")
    list(REMOVE_ITEM forgotten ${sources})
  endforeach()
  if(forgotten)
    list(JOIN forgotten "\n  " forgotten)
    message(FATAL_ERROR "No CMakeLists.txt names\n  ${forgotten}")
  endif()
endfunction()

function(keyfield_finish)
  include(GoogleTest)
  # First, because it takes longest: compilers start in this order.
  get_property(tests GLOBAL PROPERTY keyfield_game_tests)
  keyfield_tests(game_tests game_start ${tests})

  get_property(rooms GLOBAL PROPERTY keyfield_rooms)
  set(rules "")
  foreach(folder ${rooms})
    string(REPLACE "/" "_" room ${folder})
    keyfield_group_sources(${room})
    get_property(allowed GLOBAL PROPERTY ${room}_allowed)
    string(APPEND rules "${folder}:${allowed}\n")

    get_property(tests GLOBAL PROPERTY ${room}_tests)
    if(tests)
      keyfield_tests(${room}_tests ${room} ${tests})
    endif()
  endforeach()

  get_property(benchmarks GLOBAL PROPERTY keyfield_benchmarks)
  add_custom_target(benchmarks)
  foreach(source ${benchmarks})
    get_filename_component(name ${source} NAME_WE)
    get_property(room GLOBAL PROPERTY benchmark_room_${source})
    add_executable(${name} EXCLUDE_FROM_ALL ${source})
    target_compile_definitions(${name} PRIVATE KEYFIELD_SOURCE="${CMAKE_SOURCE_DIR}")
    keyfield_link(${name} ${room})
    target_link_libraries(${name} PRIVATE benchmark::benchmark)
    set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/benchmarks)
    add_dependencies(benchmarks ${name})
  endforeach()

  # These play the game with the help of its test harness.
  foreach(name bench_play bench_kills bench_running bench_sound)
    add_executable(${name} EXCLUDE_FROM_ALL game/start/${name}.cpp)
    keyfield_link_with_harness(${name} game_start)
  endforeach()

  add_executable(keyfield app/main.cpp)
  keyfield_link(keyfield app)

  # Including a file from a higher room fails the build.
  file(GENERATE OUTPUT ${CMAKE_BINARY_DIR}/rooms.txt CONTENT "${rules}")
  add_custom_target(check_includes ALL
    COMMAND ${CMAKE_COMMAND} -DSOURCE=${CMAKE_SOURCE_DIR} -DRULES=${CMAKE_BINARY_DIR}/rooms.txt
            -P ${CMAKE_SOURCE_DIR}/cmake/check_includes.cmake
    COMMENT "Checking that includes point down" VERBATIM)
  add_dependencies(keyfield check_includes)

  keyfield_check_sources()
endfunction()
