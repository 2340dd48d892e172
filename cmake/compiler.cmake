# How every file of the house is compiled: C++20, warnings are errors, shared precompiled headers.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)

option(SAFEHOUSE_SANITIZE "Address and undefined-behaviour sanitisers" OFF)
option(SAFEHOUSE_FUZZ "Build only the fuzz targets and what they need (Clang)" OFF)
option(SAFEHOUSE_TESTS "Tests and benchmarks, too, which need packages of their own" ON)
option(SAFEHOUSE_BY_FOLDER "Compile the files of each folder as one" OFF)

# The usual build is quick to make and good to play: optimised, with line numbers and assertions.
if(NOT CMAKE_BUILD_TYPE)
  set(CMAKE_BUILD_TYPE Usual)
endif()
set(CMAKE_CXX_FLAGS_USUAL "-O2 -g1")
set(CMAKE_CXX_FLAGS_RELEASE "-O3 -DNDEBUG")

add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -Wnon-virtual-dtor
                    -Woverloaded-virtual)
# The house is developed with GCC 12; what later ones think of it ends nobody's build.
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
  add_compile_options(-Werror)
endif()
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  # GCC 12 sees overflows in harmless texts, such as node->name = "q", and GCC 14 a lost list in each
  # loop over a temporary that shares it.
  add_compile_options(-Wno-stringop-overflow -Wno-stringop-overread -Wno-restrict -Wno-array-bounds
                      -Wno-dangling-reference)
endif()
if(SAFEHOUSE_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined
                      -fno-omit-frame-pointer -Wno-maybe-uninitialized)
  add_link_options(-fsanitize=address,undefined)
endif()
if(SAFEHOUSE_FUZZ)
  add_compile_options(-fsanitize=fuzzer-no-link,address,undefined -fno-sanitize-recover=undefined)
  add_link_options(-fsanitize=address,undefined)
endif()

# Some libraries ask for it, and precompiled headers must be compiled like their users.
add_compile_options(-pthread)

# Compiled files are shared between checkouts: no path of a checkout may get into an object file.
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)
find_program(CCACHE ccache)
if(CCACHE AND NOT CMAKE_SOURCE_DIR MATCHES " ")  # with a blank it would keep the names of this folder
  set(launcher ${CMAKE_COMMAND} -E env
      CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
      ${CCACHE})
  set(CMAKE_C_COMPILER_LAUNCHER ${launcher})
  set(CMAKE_CXX_COMPILER_LAUNCHER ${launcher})
  if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    add_compile_options(-fpch-preprocess)
  endif()
endif()
find_program(MOLD mold)
if(MOLD AND CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  add_link_options(-fuse-ld=mold)
endif()

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(fmt REQUIRED)

# Two sets of precompiled headers for the whole house: one for rooms, one for their tests.
set(standard_headers <algorithm> <array> <cmath> <cstdint> <cstring> <functional> <map> <memory>
    <optional> <span> <string> <string_view> <unordered_map> <utility> <variant> <vector>)
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/empty.cpp CONTENT "")
add_library(headers STATIC ${CMAKE_BINARY_DIR}/empty.cpp)
target_precompile_headers(headers PRIVATE ${standard_headers})
if(SAFEHOUSE_TESTS AND NOT SAFEHOUSE_FUZZ)
  find_package(GTest REQUIRED)
  find_package(benchmark REQUIRED)
  add_library(test_headers STATIC ${CMAKE_BINARY_DIR}/empty.cpp)
  target_link_libraries(test_headers PRIVATE GTest::gtest)
  target_precompile_headers(test_headers PRIVATE ${standard_headers} <gtest/gtest.h>)
  add_library(test_main STATIC ${CMAKE_SOURCE_DIR}/tests/support/main.cpp
              ${CMAKE_SOURCE_DIR}/tests/support/net/fault_server.cpp)
  target_include_directories(test_main PUBLIC ${CMAKE_SOURCE_DIR})
  target_link_libraries(test_main PUBLIC GTest::gtest base)
  target_precompile_headers(test_main REUSE_FROM test_headers)
endif()
