# How everything is compiled and linked.

if(NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
  message(FATAL_ERROR "Only Clang is supported. The presets name it: cmake --preset release")
endif()

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR})

# Thin archives only name their objects, so a one-file change does not copy a whole layer.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcsT <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_FINISH "")

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER
      env CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
endif()

add_compile_options(
  -Wall -Wextra -Wpedantic -Werror -Wimplicit-fallthrough -Wnon-virtual-dtor -Wsuggest-override
  -Wno-missing-designated-field-initializers
  -ffp-contract=off # The server checks costs that the client computes in single precision.
  "SHELL:-Xclang -fno-pch-timestamp")
add_link_options(-fuse-ld=lld-19 -Wl,--as-needed)

if(PELLORY_SANITIZERS)
  add_compile_options(-fsanitize=${PELLORY_SANITIZERS} -fno-sanitize-recover=all -fno-omit-frame-pointer)
  # Every test is a process of its own, and relocating the sanitizers' tables took much of its start.
  add_link_options(-fsanitize=${PELLORY_SANITIZERS} -no-pie)
endif()
