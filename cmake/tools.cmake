# Compiler, linker and cache settings that hold for every target.
find_program(CCACHE ccache)
if(CCACHE)
  # Relative paths, so that several checkouts share one cache. Comments are compared, too: a precompiled header
  # recognises its files by their content, and one with another comment would be included twice.
  cmake_path(GET CMAKE_SOURCE_DIR PARENT_PATH beside)
  set(CMAKE_CXX_COMPILER_LAUNCHER
      ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${beside} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1 CCACHE_COMMENTS=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

add_link_options(-rdynamic)  # so that reports can name functions
add_compile_options(-Wall -Wextra -ffp-contract=off -fpch-preprocess)
# These warnings are false alarms when the standard library is inlined.
add_compile_options(-Wno-maybe-uninitialized -Wno-restrict -Wno-stringop-overflow -Wno-stringop-overread
  -Wno-array-bounds -Wno-mismatched-new-delete)
if(CMAKE_CXX_COMPILER_VERSION VERSION_GREATER_EQUAL 13)
  add_compile_options(-Wno-dangling-reference)  # the same, since GCC 13
endif()
if(SANITIZE)
  # The three checks that are left out take a fifth of each build, and the address sanitizer finds most of the same.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer
    -fno-sanitize=null,alignment,object-size)
  add_link_options(-fsanitize=address,undefined)
  add_compile_definitions(_GLIBCXX_ASSERTIONS)  # finds what sanitizers miss, such as the value of an empty optional
endif()
