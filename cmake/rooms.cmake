# A room is one folder of code. Rooms are object libraries: a static one would lose the lines that make
# components known to scene files. Executables therefore name every room they hold; `holds` adds what those use.

# room(NAME [USES room...] [NEEDS library...] [FILES file...])     without FILES: every .cpp of the folder
function(room name)
  cmake_parse_arguments(ARG "" "" "USES;NEEDS;FILES" ${ARGN})
  if(NOT ARG_FILES)
    file(GLOB_RECURSE ARG_FILES CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
    list(FILTER ARG_FILES EXCLUDE REGEX "/main.cpp$")  # programs, not rooms
  endif()
  if(ARG_FILES)
    add_library(${name} OBJECT ${ARG_FILES})
    target_link_libraries(${name} PUBLIC ${ARG_USES} ${ARG_NEEDS})
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src ${PROJECT_SOURCE_DIR})
    uses_headers(${name} standard_headers)
  else()
    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE ${ARG_USES} ${ARG_NEEDS})
  endif()
  set_property(TARGET ${name} PROPERTY ROOM_USES ${ARG_USES})
endfunction()

# holds(EXECUTABLE room...): links the rooms and all that they use
function(holds target)
  set(open ${ARGN})
  set(all)
  while(open)
    list(POP_FRONT open next)
    if(NOT next IN_LIST all)
      list(APPEND all ${next})
      get_property(uses TARGET ${next} PROPERTY ROOM_USES)
      list(APPEND open ${uses})
    endif()
  endwhile()
  target_link_libraries(${target} PRIVATE ${all})
endfunction()

# tests(NAME room...): every .cpp of the folder as one test program
function(tests name)
  file(GLOB files CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  if(NOT files)
    return()
  endif()
  add_executable(${name} ${files})
  holds(${name} ${ARGN})
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR}/src ${PROJECT_SOURCE_DIR})
  target_link_libraries(${name} PRIVATE project_folder GTest::gtest GTest::gtest_main)
  uses_headers(${name} test_headers)
  target_compile_definitions(${name} PRIVATE IN_TESTS)
  # Set here because a list of variables does not survive gtest_discover_tests.
  set_property(TARGET ${name} PROPERTY CROSSCOMPILING_EMULATOR
    env SDL_VIDEODRIVER=dummy SDL_AUDIODRIVER=dummy ASAN_OPTIONS=detect_leaks=0)
  gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST PROPERTIES TIMEOUT 300)
endfunction()

# precompiled(NAME header...): headers that are compiled once, for every target that says `uses_headers(TARGET NAME)`
function(precompiled name)
  file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/${name}.cpp CONTENT "")
  add_library(${name} OBJECT ${PROJECT_BINARY_DIR}/${name}.cpp)
  target_precompile_headers(${name} PRIVATE ${ARGN})
  # No two compilations of them are alike byte by byte: ccache goes by this instead.
  file(WRITE ${PROJECT_BINARY_DIR}/CMakeFiles/${name}.dir/cmake_pch.hxx.gch.sum
    "${CMAKE_CXX_COMPILER_VERSION} ${GTest_VERSION} ${ARGN}")
endfunction()

function(uses_headers target name)
  target_precompile_headers(${target} REUSE_FROM ${name})
endfunction()

set(standard
  <algorithm> <array> <atomic> <chrono> <cmath> <cstdint> <functional> <map> <memory> <mutex> <optional>
  <stdexcept> <string> <string_view> <thread> <tuple> <unordered_map> <utility> <variant> <vector>)
precompiled(standard_headers ${standard})
precompiled(test_headers ${standard} <gtest/gtest.h>)
target_link_libraries(test_headers PRIVATE GTest::gtest)
