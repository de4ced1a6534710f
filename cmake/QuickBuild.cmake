# What makes a build short: lld, precompiled headers, and one compiler cache for all checkouts of a machine.
# It all asks for clang.

# With its memory in huge pages the compiler takes a fifth less time.
set(CMAKE_CXX_COMPILER_LAUNCHER env GLIBC_TUNABLES=glibc.malloc.hugetlb=1)
find_program(CCACHE ccache)
if(CCACHE)
  list(APPEND CMAKE_CXX_COMPILER_LAUNCHER CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
      CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()
if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
  add_link_options(-fuse-ld=lld)
endif()

# From here down every file begins with the headers, and is compiled with the further options. CMake's own
# precompiled headers lie in each build folder, where the cache can't share what is made with them; these lie in
# the user's cache folder, under a name that says what went into them.
function(brennick_precompile headers)
  get_directory_property(options COMPILE_OPTIONS)
  list(FILTER options EXCLUDE REGEX "include-pch")
  list(APPEND options ${ARGN})
  if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
    string(TOUPPER ${CMAKE_BUILD_TYPE} type)
    separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${type}}")
    set(plain ${CMAKE_CXX_COMPILER} -std=c++20 ${flags} ${options})
    set(compile ${plain} -x c++-header)
    set(content "")
    foreach(header ${headers})
      file(READ ${header} own)
      string(APPEND content "${own}")
    endforeach()
    execute_process(COMMAND ${compile} -E -P ${headers} OUTPUT_VARIABLE text COMMAND_ERROR_IS_FATAL ANY)
    string(SHA1 name "${CMAKE_CXX_COMPILER_VERSION} ${compile} ${text}")
    set(folder $ENV{HOME}/.cache/brennick/${name})
    # Only the compiler knows whether it still takes the one that is there: an update of the system may have
    # changed no more than a comment.
    execute_process(COMMAND ${plain} -include-pch ${folder}/all.pch -fsyntax-only -x c++ /dev/null
                    RESULT_VARIABLE refused OUTPUT_QUIET ERROR_QUIET)
    if(refused)
      file(WRITE ${folder}/all.h "${content}")
      execute_process(COMMAND ${compile} -fpch-instantiate-templates -Xclang -fno-pch-timestamp ${folder}/all.h
                              -o ${folder}/all.pch COMMAND_ERROR_IS_FATAL ANY)
    endif()
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${headers} ${folder}/all.pch)
    list(APPEND options "SHELL:-include-pch ${folder}/all.pch")
  endif()
  set_directory_properties(PROPERTIES COMPILE_OPTIONS "${options}")
endfunction()
