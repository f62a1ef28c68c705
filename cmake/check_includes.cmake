cmake_minimum_required(VERSION 3.25)
# Fails when a file includes from a room that its own room may not use. Tests and testing/
# folders may include any room.
file(STRINGS ${RULES} rules)
set(bad "")
foreach(rule ${rules})
  string(REGEX MATCH "^([^:]+):(.*)$" _ ${rule})
  set(folder ${CMAKE_MATCH_1})
  string(REPLACE "," ";" allowed ${CMAKE_MATCH_2})
  set(pattern "")
  execute_process(
    COMMAND grep -rnoE "#include \"(engine/[a-z]+|base/[a-z]+|game/[a-z_]+|legacy|sdk|app)/"
            --include=*.h --include=*.cpp --exclude=*_test.cpp --exclude=bench_*.cpp
            --exclude-dir=CMakeFiles ${folder}
    WORKING_DIRECTORY ${SOURCE} OUTPUT_VARIABLE found ERROR_QUIET)
  string(REGEX MATCHALL "[^\n]+" lines "${found}")
  foreach(line ${lines})
    if(line MATCHES "^${folder}/testing/")
      continue()
    endif()
    string(REGEX MATCH "#include \"(.*)/$" _ ${line})
    if(NOT CMAKE_MATCH_1 IN_LIST allowed)
      string(APPEND bad "${line}: ${folder} may not include ${CMAKE_MATCH_1}\n")
    endif()
  endforeach()
endforeach()
if(bad)
  message(FATAL_ERROR "Includes that point up:\n${bad}")
endif()
