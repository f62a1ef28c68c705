# A room is a folder with an object library of its own. Its folders list their sources:
#   room_sources(text.cpp)  room_tests(text_test.cpp)  room_benchmarks(bench_text.cpp)

add_library(keyfield_options INTERFACE)
target_compile_options(keyfield_options INTERFACE -Wall -Wextra -Wshadow -Werror
  -Wno-missing-field-initializers  # leaving out what has a default is the point of {.field = value}
  -ffp-contract=off)
target_include_directories(keyfield_options INTERFACE ${CMAKE_SOURCE_DIR})
target_link_libraries(keyfield_options INTERFACE glm json boost Threads::Threads)

set_property(GLOBAL PROPERTY keyfield_rooms "")

function(keyfield_room folder)
  cmake_parse_arguments(ARG "" "" "BELOW;LINK" ${ARGN})
  string(REPLACE "/" "_" room ${folder})
  add_library(${room} OBJECT ${CMAKE_SOURCE_DIR}/cmake/room.cpp)
  target_link_libraries(${room} PUBLIC keyfield_options ${ARG_LINK})

  # Everything below, the rooms below those included.
  set(below ${ARG_BELOW})
  foreach(lower ${ARG_BELOW})
    string(REPLACE "/" "_" lower_room ${lower})
    get_property(more GLOBAL PROPERTY ${lower_room}_below)
    list(APPEND below ${more})
  endforeach()
  list(REMOVE_DUPLICATES below)
  set_property(GLOBAL PROPERTY ${room}_below ${below})
  set_property(GLOBAL APPEND PROPERTY keyfield_rooms ${folder})

  foreach(lower ${below})
    string(REPLACE "/" "_" lower_room ${lower})
    get_target_property(links ${lower_room} LINK_LIBRARIES)
    target_link_libraries(${room} PUBLIC ${links})
  endforeach()

  string(REPLACE ";" "," allowed "${folder};${below}")
  set(stamp ${CMAKE_BINARY_DIR}/${room}_includes.stamp)
  set_property(GLOBAL PROPERTY ${room}_allowed "${allowed}")

  if(EXISTS ${CMAKE_SOURCE_DIR}/${folder}/CMakeLists.txt)
    set(KEYFIELD_ROOM ${room})
    add_subdirectory(${folder})
  endif()
endfunction()

function(room_sources)
  list(TRANSFORM ARGN PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/)
  target_sources(${KEYFIELD_ROOM} PRIVATE ${ARGN})
endfunction()

function(room_tests)
  list(TRANSFORM ARGN PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/)
  set_property(GLOBAL APPEND PROPERTY ${KEYFIELD_ROOM}_tests ${ARGN})
endfunction()

function(room_benchmarks)
  list(TRANSFORM ARGN PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/)
  set_property(GLOBAL APPEND PROPERTY keyfield_benchmarks ${ARGN})
  foreach(source ${ARGN})
    set_property(GLOBAL PROPERTY benchmark_room_${source} ${KEYFIELD_ROOM})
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

function(keyfield_finish)
  include(GoogleTest)
  get_property(rooms GLOBAL PROPERTY keyfield_rooms)
  set(rules "")
  foreach(folder ${rooms})
    string(REPLACE "/" "_" room ${folder})
    get_property(allowed GLOBAL PROPERTY ${room}_allowed)
    string(APPEND rules "${folder}:${allowed}\n")

    get_property(tests GLOBAL PROPERTY ${room}_tests)
    if(tests)
      add_executable(${room}_tests ${tests})
      target_compile_definitions(${room}_tests PRIVATE KEYFIELD_SOURCE="${CMAKE_SOURCE_DIR}")
      keyfield_link(${room}_tests ${room})
      get_property(below GLOBAL PROPERTY ${room}_below)
      # The harness stands beside the tests, whatever room they are in.
      if(TARGET engine_testing AND NOT room STREQUAL engine_testing)
        get_property(harness GLOBAL PROPERTY engine_testing_below)
        foreach(lower ${harness} engine/testing)
          if(NOT lower IN_LIST below AND NOT lower STREQUAL folder)
            string(REPLACE "/" "_" lower_room ${lower})
            target_link_libraries(${room}_tests PRIVATE ${lower_room})
          endif()
        endforeach()
      endif()
      target_link_libraries(${room}_tests PRIVATE GTest::gtest GTest::gmock GTest::gtest_main)
      gtest_discover_tests(${room}_tests DISCOVERY_TIMEOUT 60 PROPERTIES TIMEOUT 120)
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

  if(TARGET app AND EXISTS ${CMAKE_SOURCE_DIR}/app/main.cpp)
    add_executable(keyfield app/main.cpp)
    keyfield_link(keyfield app)
  endif()

  # An include that points up fails the build.
  file(GENERATE OUTPUT ${CMAKE_BINARY_DIR}/rooms.txt CONTENT "${rules}")
  add_custom_target(check_includes ALL
    COMMAND ${CMAKE_COMMAND} -DSOURCE=${CMAKE_SOURCE_DIR} -DRULES=${CMAKE_BINARY_DIR}/rooms.txt
            -P ${CMAKE_SOURCE_DIR}/cmake/check_includes.cmake
    COMMENT "Checking that includes point down")
endfunction()
