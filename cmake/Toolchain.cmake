# Compiler cache, linker and warnings, for every target.

find_program(CCACHE ccache)
if(CCACHE)
  # Relative paths and a tolerant check of times let work trees beside each other share compiled objects.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1 CCACHE_INODECACHE=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
  add_compile_options(-fpch-preprocess)
endif()

find_program(MOLD mold)
if(MOLD AND CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  add_link_options(-fuse-ld=mold)
endif()

# g++ 12 raises false alarms for adding strings: the last four.
set(TOVIK_WARNINGS -Wall -Wextra -Werror -Wno-restrict -Wno-array-bounds -Wno-stringop-overflow -Wno-stringop-overread)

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
