# A room is a folder of src/ and one library. It sees the headers of the rooms it names, and of
# those they name, but no others: each room is reached through a folder of its own that holds
# nothing but a link to it, so a wrong dependency does not compile.
#
#   room(core DEPENDS engine protocol LIBRARIES ICU::uc)
#
# DEPENDS are rooms, LIBRARIES are libraries that only the room's .cpp files include. GENERATED are
# files that the build writes into generated/<room>/<room>/, and are included like the room's own.
# A room may be a folder within one, room(engine/math), with the library engine_math. PARTS are the
# folders and files of a room that has no folder to itself: room(ui/kit PARTS lists scrolling).
#
# Tests load rooms as shared libraries: every test program holds its own tests and nothing else.
set(ROOM_KIND STATIC)
if(NOT CMAKE_BUILD_TYPE STREQUAL "Release")
  set(ROOM_KIND SHARED)
endif()

# Precompiled headers take seconds each: the first target to want one makes it, and all others that
# are compiled alike use it.
function(precompile target header)
  get_property(maker GLOBAL PROPERTY "maker of ${header}")
  if(maker)
    target_precompile_headers(${target} REUSE_FROM ${maker})
  else()
    target_precompile_headers(${target} PRIVATE ${header})
    set_property(GLOBAL PROPERTY "maker of ${header}" ${target})
  endif()
endfunction()

function(room folder)
  cmake_parse_arguments(ROOM "" "" "PARTS;DEPENDS;LIBRARIES;GENERATED" ${ARGN})
  string(REPLACE "/" "_" name ${folder})
  set(parts ${folder})
  if(ROOM_PARTS)
    get_filename_component(above ${folder} DIRECTORY)
    list(TRANSFORM ROOM_PARTS PREPEND ${above}/ OUTPUT_VARIABLE parts)
  endif()
  set(sources)
  set(window ${CMAKE_BINARY_DIR}/rooms/${name})
  foreach(part ${parts})
    set(path ${CMAKE_SOURCE_DIR}/src/${part})
    if(IS_DIRECTORY ${path})
      file(GLOB_RECURSE found CONFIGURE_DEPENDS ${path}/*.cpp)
      list(APPEND sources ${found})
    elseif(part MATCHES "cpp$")
      list(APPEND sources ${path})
    endif()
    get_filename_component(above ${window}/${part} DIRECTORY)
    file(MAKE_DIRECTORY ${above})
    file(CREATE_LINK ${path} ${window}/${part} SYMBOLIC)
  endforeach()
  add_library(${name} ${ROOM_KIND} ${sources} ${ROOM_GENERATED})
  # No symbol of its own, so that rooms can share a precompiled header.
  set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX DEFINE_SYMBOL "")

  target_include_directories(${name} PUBLIC ${window})
  if(ROOM_GENERATED)
    target_include_directories(${name} PUBLIC ${CMAKE_BINARY_DIR}/generated/${name})
  endif()
  target_link_libraries(${name} PUBLIC ${ROOM_DEPENDS} PRIVATE ${ROOM_LIBRARIES})

  # Classes publish themselves from their own .cpp files, which nothing else may name: a program
  # takes the whole room, not just the files it refers to.
  if(ROOM_KIND STREQUAL "SHARED")
    target_link_options(${name} INTERFACE LINKER:--no-as-needed)
  else()
    target_link_options(${name} INTERFACE
      "LINKER:--whole-archive,$<TARGET_FILE:${name}>,--no-whole-archive")
  endif()

  # The nearest one above the room.
  set(above ${CMAKE_SOURCE_DIR}/src/${folder})
  while(NOT EXISTS ${above}/Precompiled.h)
    get_filename_component(above ${above} DIRECTORY)
  endwhile()
  if("PkgConfig::SDL" IN_LIST ROOM_LIBRARIES)  # which is compiled with options of its own
    target_precompile_headers(${name} PRIVATE ${above}/Precompiled.h)
  else()
    precompile(${name} ${above}/Precompiled.h)
  endif()
endfunction()

# The tests of a room are one program, made of tests/<room>/*.cpp. What they share with those of
# other rooms lies in tests/support. A program's start takes longer than most tests: CTest runs it
# in parts of a few files' tests each, not once for every test.
function(room_tests name)
  cmake_parse_arguments(TESTS "" "" "DEPENDS;LIBRARIES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${name}/*.cpp)
  if(NOT sources)
    return()
  endif()
  set(program ${name}_tests)
  add_executable(${program} ${sources} ${CMAKE_SOURCE_DIR}/tests/support/OwnFolder.cpp)
  target_include_directories(${program} PRIVATE
    ${CMAKE_SOURCE_DIR}/tests/${name} ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(${program} PRIVATE ${name} ${TESTS_DEPENDS} ${TESTS_LIBRARIES}
                        test_support GTest::gmock_main)
  if("game_test_support" IN_LIST TESTS_DEPENDS)
    precompile(${program} ${CMAKE_SOURCE_DIR}/tests/support/GameTest.h)
  endif()

  list(LENGTH sources files)
  math(EXPR parts "(${files} + 4) / 5")
  foreach(part RANGE 1 ${parts})
    math(EXPR index "${part} - 1")
    add_test(NAME ${name}-${part} COMMAND ${program} --gtest_brief=1)
    set_tests_properties(${name}-${part} PROPERTIES TIMEOUT 600
      ENVIRONMENT "LC_ALL=C.UTF-8;LANG=C.UTF-8;GTEST_TOTAL_SHARDS=${parts};GTEST_SHARD_INDEX=${index}")
  endforeach()
endfunction()
