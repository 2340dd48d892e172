# A room is a folder with one small library. Its CMakeLists.txt says what it stands on:
#
#   room(LINKS base platform_storage PACKAGES libcurl LIBRARIES some_target)
#
# LINKS are the rooms below it, PACKAGES are names of pkg-config, LIBRARIES any other target.
# The library is named after its folder (src/platform/net is platform_net). With it come
# test_ROOM from tests/FOLDER/*.cpp, bench_ROOM from bench/FOLDER/*.cpp, and for the fuzz build
# one fuzz_NAME for each tests/FOLDER/…/NAME_fuzz.cpp. When that begins with "// seeds: PATTERN", it
# starts from these files of content/src, or of its own folder.

include(GoogleTest)

function(add_rooms)
  foreach(folder ${ARGN})
    add_subdirectory(${folder})
  endforeach()
endfunction()

function(room)
  cmake_parse_arguments(PARSE_ARGV 0 ARG "" "" "LINKS;PACKAGES;LIBRARIES")
  file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(REGEX REPLACE "^src/" "" folder ${folder})
  string(REPLACE "/" "_" name ${folder})

  own_files(sources ${CMAKE_CURRENT_SOURCE_DIR} *.cpp)
  if(NOT sources)
    set(sources ${CMAKE_BINARY_DIR}/empty.cpp)  # a room of headers only, so far
  endif()
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  if(NOT CMAKE_CURRENT_SOURCE_DIR MATCHES "^${CMAKE_SOURCE_DIR}/src/")
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR})
  endif()
  target_link_libraries(${name} PUBLIC ${ARG_LINKS} fmt::fmt Threads::Threads PRIVATE ${ARG_LIBRARIES})
  foreach(package ${ARG_PACKAGES})
    string(MAKE_C_IDENTIFIER ${package} id)
    if(NOT TARGET PkgConfig::${id})
      pkg_check_modules(${id} REQUIRED QUIET IMPORTED_TARGET GLOBAL ${package})
    endif()
    target_link_libraries(${name} PRIVATE PkgConfig::${id})
  endforeach()
  target_precompile_headers(${name} REUSE_FROM headers)
  if(SAFEHOUSE_BY_FOLDER)
    compile_by_folder(${name} ${sources})
  endif()

  if(SAFEHOUSE_FUZZ)
    room_fuzzers(${name} ${folder})
  elseif(SAFEHOUSE_TESTS)
    room_tests(${name} ${folder})
    room_benchmarks(${name} ${folder})
  endif()
endfunction()

# Compiles the files of each folder as one, so that what they include is read once. Only those stand
# together that open the same namespaces and have no name twice; each change of a file asks anew.
function(compile_by_folder name)
  set_target_properties(${name} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
  target_compile_options(${name} PRIVATE -Wno-subobject-linkage)  # it takes the files for headers
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${ARGN})

  set(opened "#define [A-Za-z]+|using namespace [A-Za-z0-9:]+")
  set(defined "k[A-Z][A-Za-z0-9]*|(struct|class|using) [A-Z][A-Za-z0-9]*|[ *&][A-Z][A-Za-z0-9]*\\(")
  foreach(source ${ARGN})
    file(STRINGS ${source} lines REGEX "^[A-Za-z#]")
    string(REGEX MATCHALL "${opened}" spaces "${lines}")
    string(REGEX MATCHALL "${defined}" names "${lines}")
    get_filename_component(folder ${source} DIRECTORY)
    file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR} ${folder})
    string(MAKE_C_IDENTIFIER "${folder} ${spaces}" group)

    set(new none)
    while(NOT "${new}" STREQUAL "${names}")
      string(APPEND group _)
      set(new ${names})
      list(REMOVE_ITEM new "" ${names_of_${group}})
    endwhile()
    list(APPEND names_of_${group} ${names})
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group})
  endforeach()
endfunction()

# The files of this room in its folder below src/, tests/ or bench/, without those of rooms inside
# it: src/ui/widgets has its own.
function(own_files result folder pattern)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${folder}/${pattern})
  file(GLOB_RECURSE inner RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR}/*/CMakeLists.txt)
  foreach(list ${inner})
    get_filename_component(room ${list} DIRECTORY)
    list(FILTER files EXCLUDE REGEX "^${folder}/${room}/")
  endforeach()
  set(${result} ${files} PARENT_SCOPE)
endfunction()

function(room_tests name folder)
  own_files(sources ${CMAKE_SOURCE_DIR}/tests/${folder} *_test.cpp)
  if(sources)
    add_executable(test_${name} ${sources})
    target_include_directories(test_${name} PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(test_${name} PRIVATE ${name} test_main)
    target_precompile_headers(test_${name} REUSE_FROM test_headers)
    gtest_discover_tests(test_${name} DISCOVERY_MODE PRE_TEST TEST_PREFIX ${name}/
                         WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} PROPERTIES LABELS ${name} TIMEOUT 120)
  endif()
  # Fuzz targets are built by Clang in a folder of their own and run here for a few seconds, each
  # time with the same inputs: these follow from the seed and from the addresses in memory, which
  # `setarch` holds still. A free search is a developer's: build-fuzz/bin/fuzz_NAME. Where they have
  # not been built they are skipped (99; what the fuzzer finds ends it with 77).
  own_files(fuzzers ${CMAKE_SOURCE_DIR}/tests/${folder} *_fuzz.cpp)
  foreach(source ${fuzzers})
    get_filename_component(fuzzer ${source} NAME_WE)
    string(REGEX REPLACE "_fuzz$" "" fuzzer ${fuzzer})
    fuzz_seeds(seeds ${fuzzer} ${source})
    add_test(NAME ${name}/fuzz_${fuzzer}
             COMMAND sh -c "test -x \"$0\" || exit 99; exec setarch -R \"$0\" \"$@\""
             ${CMAKE_SOURCE_DIR}/build-fuzz/bin/fuzz_${fuzzer}
             -seed=1 -runs=2000 -max_total_time=4 -timeout=30 -rss_limit_mb=1500 -print_final_stats=0 -verbosity=0
             ${seeds})
    set_tests_properties(${name}/fuzz_${fuzzer} PROPERTIES LABELS "fuzz;${name}" TIMEOUT 60
                         SKIP_RETURN_CODE 99)
  endforeach()
endfunction()

function(fuzz_seeds result fuzzer source)
  file(STRINGS ${source} pattern REGEX "^// seeds: " LIMIT_COUNT 1)
  set(${result} "" PARENT_SCOPE)
  if(pattern)
    string(REPLACE "// seeds: " "" pattern ${pattern})
    get_filename_component(own ${source} DIRECTORY)
    file(GLOB files ${CMAKE_SOURCE_DIR}/content/src/${pattern} ${own}/${pattern})
    list(JOIN files "," files)
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/seeds/${fuzzer} CONTENT "${files}")
    set(${result} -seed_inputs=@${CMAKE_BINARY_DIR}/seeds/${fuzzer} PARENT_SCOPE)
  endif()
endfunction()

function(room_benchmarks name folder)
  own_files(sources ${CMAKE_SOURCE_DIR}/bench/${folder} *.cpp)
  if(sources)
    add_executable(bench_${name} ${sources})
    target_include_directories(bench_${name} PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(bench_${name} PRIVATE ${name} benchmark::benchmark benchmark::benchmark_main)
  endif()
endfunction()

function(room_fuzzers name folder)
  own_files(fuzzers ${CMAKE_SOURCE_DIR}/tests/${folder} *_fuzz.cpp)
  foreach(source ${fuzzers})
    get_filename_component(fuzzer ${source} NAME_WE)
    string(REGEX REPLACE "_fuzz$" "" fuzzer ${fuzzer})
    add_executable(fuzz_${fuzzer} ${source})
    target_include_directories(fuzz_${fuzzer} PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(fuzz_${fuzzer} PRIVATE ${name})
    target_link_options(fuzz_${fuzzer} PRIVATE -fsanitize=fuzzer)
    add_dependencies(fuzzers fuzz_${fuzzer})
  endforeach()
endfunction()

if(SAFEHOUSE_FUZZ)
  add_custom_target(fuzzers)
endif()
