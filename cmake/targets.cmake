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

# add_tables(<target> <schema.fbs>) lets the sources in the schema's folder include <schema.h>.
function(add_tables target schema)
  get_filename_component(name ${schema} NAME_WE)
  get_filename_component(folder ${schema} DIRECTORY)
  set(tables ${PROJECT_BINARY_DIR}/tables)
  add_custom_command(
    OUTPUT ${tables}/${name}.h
    COMMAND ${FLATC} --cpp --scoped-enums --cpp-field-case-style upper --filename-suffix "" -o ${tables}
            ${PROJECT_SOURCE_DIR}/${schema}
    DEPENDS ${schema}
    VERBATIM)
  target_sources(${target} PRIVATE ${tables}/${name}.h)
  file(GLOB readers CONFIGURE_DEPENDS ${folder}/*.cpp)
  set_source_files_properties(${readers} PROPERTIES INCLUDE_DIRECTORIES ${tables})
endfunction()
