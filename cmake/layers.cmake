# A layer is one folder of code. Layers are object libraries: from a static library, the linker would drop the lines
# that register components for scene files. Executables must link each layer; `link_layers` adds those that one uses.

# layer(NAME [HEADERS precompiled] [USES layer...] [NEEDS library...] [FILES file...])
# without FILES: every .cpp of the folder
function(layer name)
  cmake_parse_arguments(ARG "" "HEADERS" "USES;NEEDS;FILES" ${ARGN})
  if(NOT ARG_HEADERS)
    set(ARG_HEADERS standard_headers)
  endif()
  if(NOT ARG_FILES)
    file(GLOB_RECURSE ARG_FILES CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
    list(FILTER ARG_FILES EXCLUDE REGEX "/main.cpp$")  # programs, not layers
  endif()
  if(ARG_FILES)
    add_library(${name} OBJECT ${ARG_FILES})
    target_link_libraries(${name} PUBLIC ${ARG_USES} ${ARG_NEEDS})
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src ${PROJECT_SOURCE_DIR})
    uses_headers(${name} ${ARG_HEADERS})
  else()
    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE ${ARG_USES} ${ARG_NEEDS})
  endif()
  set_property(TARGET ${name} PROPERTY LAYER_USES ${ARG_USES})
endfunction()

# link_layers(EXECUTABLE layer...): links the layers and all that they use
function(link_layers target)
  set(open ${ARGN})
  set(all)
  while(open)
    list(POP_FRONT open next)
    if(NOT next IN_LIST all)
      list(APPEND all ${next})
      get_property(uses TARGET ${next} PROPERTY LAYER_USES)
      list(APPEND open ${uses})
    endif()
  endwhile()
  target_link_libraries(${target} PRIVATE ${all})
endfunction()

# tests(NAME [HEADERS precompiled] layer...): every .cpp of the folder as one test program
function(tests name)
  cmake_parse_arguments(ARG "" "HEADERS" "" ${ARGN})
  if(NOT ARG_HEADERS)
    set(ARG_HEADERS test_headers)
  endif()
  file(GLOB files CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  if(NOT files)
    return()
  endif()
  add_executable(${name} ${files})
  link_layers(${name} ${ARG_UNPARSED_ARGUMENTS})
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR}/src ${PROJECT_SOURCE_DIR})
  target_link_libraries(${name} PRIVATE project_folder GTest::gtest GTest::gtest_main)
  uses_headers(${name} ${ARG_HEADERS})
  target_compile_definitions(${name} PRIVATE IN_TESTS)
  # Set here because a list of variables does not survive gtest_discover_tests. Tests compare English texts, and leave
  # the game's own settings in the home folder alone.
  set_property(TARGET ${name} PROPERTY CROSSCOMPILING_EMULATOR
    env LC_ALL=C.UTF-8 XDG_DATA_HOME=${CMAKE_BINARY_DIR}/data SDL_VIDEODRIVER=dummy SDL_AUDIODRIVER=dummy
    ASAN_OPTIONS=detect_leaks=0)
  gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST PROPERTIES TIMEOUT 900)
endfunction()

# precompiled(NAME header...): headers that are compiled once, for every target that says `uses_headers(TARGET NAME)`.
# Our own headers stand in quotes: "game/hubs.h"
function(precompiled name)
  file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/${name}.cpp CONTENT "")
  add_library(${name} OBJECT ${PROJECT_BINARY_DIR}/${name}.cpp)
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR}/src ${PROJECT_SOURCE_DIR})
  target_precompile_headers(${name} PRIVATE ${ARGN})
  # A precompiled header differs with each compilation, so ccache compares this checksum of its sources instead.
  sum_of_headers(sum ${ARGN})
  file(WRITE ${PROJECT_BINARY_DIR}/CMakeFiles/${name}.dir/cmake_pch.hxx.gch.sum
    "${CMAKE_CXX_COMPILER_VERSION} ${GTest_VERSION} ${ARGN} ${sum}")
endfunction()

# The checksum of our own headers among these, and of all that they include.
function(sum_of_headers result)
  set(open ${ARGN})
  set(known)
  set(sums)
  while(open)
    list(POP_FRONT open next)
    string(REPLACE "\"" "" next "${next}")
    foreach(file ${PROJECT_SOURCE_DIR}/src/${next} ${PROJECT_SOURCE_DIR}/${next})
      if(EXISTS ${file} AND NOT file IN_LIST known)
        list(APPEND known ${file})
        file(SHA1 ${file} sum)
        list(APPEND sums ${sum})
        file(STRINGS ${file} lines REGEX "^#include \"")
        list(TRANSFORM lines REPLACE "^#include \"([^\"]*)\".*" "\\1")
        list(APPEND open ${lines})
      endif()
    endforeach()
  endwhile()
  set_property(DIRECTORY ${PROJECT_SOURCE_DIR} APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${known})
  string(SHA1 sum "${sums}")
  set(${result} ${sum} PARENT_SCOPE)
endfunction()

function(uses_headers target name)
  target_precompile_headers(${target} REUSE_FROM ${name})
endfunction()

set(standard
  <algorithm> <array> <atomic> <chrono> <cmath> <cstdint> <functional> <map> <memory> <mutex> <optional>
  <stdexcept> <string> <string_view> <thread> <tuple> <unordered_map> <utility> <variant> <vector>)
precompiled(standard_headers ${standard})
precompiled(game_headers ${standard} [["game/hubs.h"]] [["data/database.h"]])
precompiled(test_headers ${standard} <gtest/gtest.h>)
precompiled(ruled_headers ${standard} [["tests/rules/ruled.h"]])
precompiled(played_headers ${standard} [["tests/play/played.h"]])
foreach(name test_headers ruled_headers played_headers)
  target_link_libraries(${name} PRIVATE GTest::gtest)
  target_compile_definitions(${name} PRIVATE IN_TESTS)
endforeach()
