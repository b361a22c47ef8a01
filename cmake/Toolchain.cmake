# Compiler, linker and cache settings, the same for every target: a precompiled header is only shared
# between targets with equal flags, and predicted simulation needs equal float code everywhere.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_CXX_SCAN_FOR_MODULES OFF)

if(NOT CMAKE_BUILD_TYPE)
  set(CMAKE_BUILD_TYPE Dev)
endif()
option(DUSKHAUL_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
option(DUSKHAUL_BENCH "Build the benchmark programs" OFF)

set(CMAKE_CXX_FLAGS_DEV "-O1 -g1")
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1")
set(CMAKE_EXE_LINKER_FLAGS_DEV "")

add_compile_options(-Wall -Wextra -Werror -Wno-missing-field-initializers -Wno-deprecated-declarations
                    -Wno-inconsistent-missing-override
                    -ffp-contract=off -pthread -ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)
add_link_options(-pthread)
if(DUSKHAUL_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/tools/compile)
endif()

find_package(GTest REQUIRED)
if(DUSKHAUL_BENCH)
  find_package(benchmark REQUIRED)
endif()

# Templates that a precompiled header needs are made there once. Its paths are relative to the root that tools/compile
# names, and it doesn't ask for the time of its files: the cache may have brought it from another checkout.
set(CMAKE_PCH_INSTANTIATE_TEMPLATES ON)
string(APPEND CMAKE_CXX_COMPILE_OPTIONS_CREATE_PCH ";-Xclang;-relocatable-pch;-Xclang;-fno-pch-timestamp")

# The two precompiled headers of all libraries and tests that have none of their own. Sources still include what they use.
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/pch.cpp CONTENT "")
foreach(pch pch_standard pch_tests)
  add_library(${pch} OBJECT ${CMAKE_BINARY_DIR}/pch.cpp)
  target_include_directories(${pch} PRIVATE ${CMAKE_SOURCE_DIR}/cmake)
endforeach()
target_precompile_headers(pch_standard PRIVATE <Standard.h>)
target_precompile_headers(pch_tests PRIVATE <Standard.h> <gtest/gtest.h>)
target_link_libraries(pch_tests PRIVATE GTest::gtest)
