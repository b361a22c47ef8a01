# duskhaul_library(engine/serial LINKS engine/log USES simdjson::simdjson)
#
# Makes the library of the folder src/engine/serial, its test program of tests/engine/serial and its benchmarks
# of bench/engine/serial, as far as they exist. LINKS names our own libraries, USES outside ones, which only this
# library's own sources see.
#
# A source can include only what its library links: each library's folder is reached through an include path of
# its own, so an include against the order fails to build.

# engine/serial -> engine_serial
function(duskhaul_target folder out)
  string(REPLACE "/" "_" target ${folder})
  set(${out} ${target} PARENT_SCOPE)
endfunction()

# Links our libraries; in place of one that has no source yet, what that one links.
function(duskhaul_link target kind)
  foreach(folder ${ARGN})
    duskhaul_target(${folder} linked)
    if(TARGET ${linked})
      target_link_libraries(${target} ${kind} ${linked})
    else()
      get_property(below GLOBAL PROPERTY DUSKHAUL_BELOW_${linked})
      duskhaul_link(${target} ${kind} ${below})
    endif()
  endforeach()
endfunction()

# A library of the system that comes without a usable package description.
function(duskhaul_outside name)
  cmake_parse_arguments(ARG "" "HEADERS" "LIBRARIES" ${ARGN})
  add_library(${name} INTERFACE)
  find_path(${name}_INCLUDE ${ARG_HEADERS} REQUIRED)
  target_include_directories(${name} SYSTEM INTERFACE ${${name}_INCLUDE}/${ARG_HEADERS})
  foreach(library ${ARG_LIBRARIES})
    find_library(${name}_${library} ${library} REQUIRED)
    target_link_libraries(${name} INTERFACE ${${name}_${library}})
  endforeach()
endfunction()

# Precompiles the headers that the folder's Precompiled.h names; the shared ones where it has none.
function(duskhaul_precompile target folder shared)
  if(EXISTS ${CMAKE_SOURCE_DIR}/${folder}/Precompiled.h)
    # Named from where CMake includes it, in build/PRESET/CMakeFiles/TARGET.dir: the same in every checkout.
    target_precompile_headers(${target} PRIVATE "\"../../../../${folder}/Precompiled.h\"")
    target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR}/cmake)  # has Standard.h
  else()
    target_precompile_headers(${target} REUSE_FROM ${shared})
  endif()
endfunction()

function(duskhaul_library folder)
  cmake_parse_arguments(ARG "" "" "LINKS;USES;TEST_LINKS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/Main\\.cpp$")
  duskhaul_target(${folder} target)
  if(NOT sources)
    set_property(GLOBAL PROPERTY DUSKHAUL_BELOW_${target} ${ARG_LINKS})
    return()
  endif()

  set(view ${CMAKE_BINARY_DIR}/include/${target})
  get_filename_component(above ${view}/${folder} DIRECTORY)
  file(MAKE_DIRECTORY ${above})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${folder} ${view}/${folder} SYMBOLIC)

  add_library(${target} STATIC ${sources})
  target_include_directories(${target} PUBLIC ${view})
  duskhaul_precompile(${target} src/${folder} pch_standard)
  duskhaul_link(${target} PUBLIC ${ARG_LINKS})
  target_link_libraries(${target} PRIVATE ${ARG_USES})

  duskhaul_program(tests ${folder} ${ARG_TEST_LINKS})
  if(DUSKHAUL_BENCH)
    duskhaul_program(bench ${folder} ${ARG_TEST_LINKS})
    if(TARGET ${target}_bench)
      target_link_libraries(${target}_bench PRIVATE ${ARG_USES})  # to compare with what they offer themselves
    endif()
  endif()
endfunction()

# What test and benchmark programs share: #include "tests/net/ScriptedSender.h"
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/test_helpers)
file(CREATE_LINK ${CMAKE_SOURCE_DIR}/tests ${CMAKE_BINARY_DIR}/test_helpers/tests SYMBOLIC)

# The test or benchmark program of a library.
function(duskhaul_program kind folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${kind}/${folder}/*.cpp)
  if(NOT sources)
    return()
  endif()
  duskhaul_target(${folder} target)
  set(program ${target}_${kind})
  add_executable(${program} ${sources})
  target_include_directories(${program} PRIVATE ${CMAKE_BINARY_DIR}/test_helpers)
  set_target_properties(${program} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/${kind})
  target_link_libraries(${program} PRIVATE ${target})
  set_property(TARGET ${program} PROPERTY LATE_LINKS ${ARGN})
  set_property(GLOBAL APPEND PROPERTY DUSKHAUL_${kind} ${program})
  if(kind STREQUAL tests)
    duskhaul_precompile(${program} tests/${folder} pch_tests)
    target_link_libraries(${program} PRIVATE GTest::gtest_main)
  else()
    target_sources(${program} PRIVATE ${CMAKE_SOURCE_DIR}/bench/Main.cpp)
    target_link_libraries(${program} PRIVATE engine_log benchmark::benchmark)
  endif()
endfunction()

# duskhaul_executable(preview tools/preview/*.cpp LINKS engine/backend)
function(duskhaul_executable name pattern)
  cmake_parse_arguments(ARG "" "" "LINKS;USES" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${pattern})
  if(sources)
    add_executable(${name} ${sources})
    target_precompile_headers(${name} REUSE_FROM pch_standard)
    duskhaul_link(${name} PRIVATE ${ARG_LINKS})
    target_link_libraries(${name} PRIVATE ${ARG_USES})
  endif()
endfunction()

# After the last library: links what tests borrow from further down, and makes the targets `tests` and `bench`.
function(duskhaul_finish)
  foreach(kind tests bench)
    get_property(programs GLOBAL PROPERTY DUSKHAUL_${kind})
    foreach(program ${programs})
      get_target_property(links ${program} LATE_LINKS)
      if(links)
        duskhaul_link(${program} PRIVATE ${links})
      endif()
    endforeach()
    add_custom_target(${kind} DEPENDS ${programs})
    string(REPLACE ";" "\n" list "${programs}")
    file(WRITE ${CMAKE_BINARY_DIR}/${kind}.txt "${list}\n")
  endforeach()
endfunction()
