# Compiler cache, linker and warnings, for every target.

find_program(CCACHE ccache)
if(CCACHE)
  # Relative paths and a tolerant check of times let work trees beside each other share compiled objects.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
  add_compile_options(-fpch-preprocess)
endif()

find_program(MOLD mold)
if(MOLD AND CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  add_link_options(-fuse-ld=mold)
endif()

# g++ 12 raises a false alarm for adding strings: -Wno-restrict.
set(TOVIK_WARNINGS -Wall -Wextra -Werror -Wno-restrict)
