# Compiler cache, linker and warnings, for every target.

find_program(CCACHE ccache)
if(CCACHE)
  # Relative paths and the sums that tovik_precompile writes let work trees beside each other share compiled objects. The
  # check of the files' times stays on: whoever saves a source while it is compiled would get the old object for the new
  # text.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1 CCACHE_INODECACHE=1
      CCACHE_PCH_EXTSUM=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
  add_compile_options(-fpch-preprocess)
endif()

find_program(MOLD mold)
if(MOLD AND CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  add_link_options(-fuse-ld=mold)
endif()

# g++ 12 raises false alarms for adding strings: the last four.
set(TOVIK_WARNINGS -Wall -Wextra -Werror -Wno-restrict -Wno-array-bounds -Wno-stringop-overflow -Wno-stringop-overread)
# In a group every source counts as a header, where types of unnamed namespaces would be suspect.
list(APPEND TOVIK_WARNINGS -Wno-subobject-linkage)

set(TOVIK_GAME_OPTIONS "" CACHE STRING "Further options for tables, client, server and tools; the preset quick has -O0 here")

# Headers that take seconds to read and never change, for tovik_precompile. None of our own belongs here: a
# change to it would compile everything anew.
set(TOVIK_STANDARD_HEADERS <algorithm> <array> <charconv> <chrono> <cmath> <deque> <filesystem> <functional> <map>
                           <memory> <optional> <set> <span> <stdexcept> <string> <unordered_map> <variant> <vector>)
set(TOVIK_RECORD_HEADERS ${TOVIK_STANDARD_HEADERS} <tournament.pb.h> <google/protobuf/empty.pb.h>)

# tovik_precompile(TARGET HEADERS...). Precompiled headers come out with other bytes each time, so the compiler cache
# is told what they were made from.
function(tovik_precompile target)
  target_precompile_headers(${target} PRIVATE ${ARGN})
  set(made_from ${ARGN} ${Protobuf_VERSION} ${GTest_VERSION})
  if(ARGN MATCHES "pb\\.h")
    file(GLOB protos ${CMAKE_SOURCE_DIR}/src/protocol/*.proto)
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${protos})
    foreach(proto ${protos})
      file(SHA256 ${proto} sum)
      list(APPEND made_from ${sum})
    endforeach()
  endif()
  file(WRITE ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.gch.sum "${made_from}")
endfunction()

set(TOVIK_GROUP 8 CACHE STRING "How many sources of a folder are compiled together; the preset alone has 1 here")

# tovik_grouped(VARIABLE): in place of the sources that it lists, files that each include up to eight of one folder.
# Most of a source's time goes into headers that it shares with its neighbours. The price: names in unnamed namespaces
# must be unique within their folder. CMake's own groups hold full paths, and work trees could not share their objects.
function(tovik_grouped variable)
  if(TOVIK_GROUP EQUAL 1)
    return()
  endif()
  list(TRANSFORM ${variable} REPLACE "/[^/]*$" "" OUTPUT_VARIABLE folders)
  list(REMOVE_DUPLICATES folders)
  foreach(folder ${folders})
    file(RELATIVE_PATH name ${CMAKE_SOURCE_DIR} ${folder})
    string(REPLACE / - name ${name})
    file(RELATIVE_PATH way ${CMAKE_BINARY_DIR}/groups ${folder})
    set(members)
    foreach(source ${${variable}})
      cmake_path(GET source PARENT_PATH parent)
      cmake_path(GET source FILENAME file)
      if(parent STREQUAL folder)
        list(APPEND members "#include \"${way}/${file}\"\n")
      endif()
    endforeach()
    list(LENGTH members count)
    math(EXPR groups "(${count} + ${TOVIK_GROUP} - 1) / ${TOVIK_GROUP}")
    foreach(group RANGE 1 ${groups})
      math(EXPR first "(${group} - 1) * ${count} / ${groups}")
      math(EXPR length "${group} * ${count} / ${groups} - ${first}")
      list(SUBLIST members ${first} ${length} lines)
      list(JOIN lines "" text)
      file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/groups/${name}-${group}.cpp CONTENT "${text}")
      list(APPEND grouped ${CMAKE_BINARY_DIR}/groups/${name}-${group}.cpp)
    endforeach()
  endforeach()
  set(${variable} ${grouped} PARENT_SCOPE)
endfunction()
