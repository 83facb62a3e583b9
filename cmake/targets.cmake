# CMake searches the folders for source files. So a new file need not be added to any list.

function(find_sources result)
  list(TRANSFORM ARGN APPEND /*.cpp)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${ARGN})
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  set(${result} ${sources} PARENT_SCOPE)
endfunction()

# Compiles the files of each folder together, as one file. A full build then needs 60% less work, but a build after a small
# change needs more. The files of a folder must not use the same name in their unnamed namespaces.
function(join_folders layer)
  get_target_property(sources ${layer} SOURCES)
  foreach(source IN LISTS sources)
    # A file with `using namespace` is compiled alone. Otherwise, the line would also apply to the files after it.
    file(STRINGS ${source} directive REGEX "^using namespace")
    if(NOT directive)
      get_filename_component(folder ${source} DIRECTORY)
      string(MAKE_C_IDENTIFIER ${folder} group)
      set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group})
    endif()
  endforeach()
  set_target_properties(${layer} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
endfunction()

# add_precompiled_headers(<name> [<header>...]) precompiles precompiled.h and the given headers. The layers, programs and
# tests that are added afterwards use the result, until the next call of this function. They must be compiled with the same
# options.
function(add_precompiled_headers name)
  add_library(${name} OBJECT ${PROJECT_SOURCE_DIR}/cmake/empty.cpp)
  target_precompile_headers(${name} PRIVATE ${PROJECT_SOURCE_DIR}/cmake/precompiled.h ${ARGN})
  set(precompiled_headers ${name} PARENT_SCOPE)
endfunction()

# add_layer(<name> FOLDERS <folder>... USES <lower layer>... WRAPS <third-party library>...)
function(add_layer name)
  cmake_parse_arguments(PARSE_ARGV 1 layer "" "" "FOLDERS;USES;WRAPS")
  find_sources(sources ${layer_FOLDERS})
  add_library(${name} STATIC ${sources} ${PROJECT_SOURCE_DIR}/cmake/empty.cpp)
  target_link_libraries(${name} PUBLIC ${layer_USES} PRIVATE ${layer_WRAPS})
  target_precompile_headers(${name} REUSE_FROM ${precompiled_headers})
endfunction()

# keep_whole(<name> <layer>) makes the target <name>, which links all object files of the layer. Otherwise, the linker would
# drop the files that only register their classes, because no other file refers to them.
function(keep_whole name layer)
  add_library(${name} INTERFACE)
  target_link_libraries(${name} INTERFACE $<LINK_LIBRARY:WHOLE_ARCHIVE,${layer}>)
endfunction()

function(add_program name)
  cmake_parse_arguments(PARSE_ARGV 1 program "" "" "SOURCES;USES")
  add_executable(${name} ${program_SOURCES})
  target_link_libraries(${name} PRIVATE ${program_USES})
  target_precompile_headers(${name} REUSE_FROM ${precompiled_headers})
endfunction()

# add_tables(<target> <schema.fbs>) generates <schema.h> from a FlatBuffers schema. The .cpp files in the schema's folder can
# include it.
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
