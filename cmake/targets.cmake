# Sources are found by glob, so adding a file edits no list.

function(find_sources result)
  list(TRANSFORM ARGN APPEND /*.cpp)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${ARGN})
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  set(${result} ${sources} PARENT_SCOPE)
endfunction()

# add_layer(<name> FOLDERS <folder>... USES <target beneath>... WRAPS <third-party library>...)
function(add_layer name)
  cmake_parse_arguments(PARSE_ARGV 1 layer "" "" "FOLDERS;USES;WRAPS")
  find_sources(sources ${layer_FOLDERS})
  add_library(${name} STATIC ${sources} ${PROJECT_SOURCE_DIR}/cmake/empty.cpp)
  target_link_libraries(${name} PUBLIC ${layer_USES} PRIVATE ${layer_WRAPS})
  target_precompile_headers(${name} REUSE_FROM precompiled)
endfunction()

function(add_program name)
  cmake_parse_arguments(PARSE_ARGV 1 program "" "" "SOURCES;USES")
  add_executable(${name} ${program_SOURCES})
  target_link_libraries(${name} PRIVATE ${program_USES})
  target_precompile_headers(${name} REUSE_FROM precompiled)
endfunction()
