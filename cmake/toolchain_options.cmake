# The compiler and linker options of all targets.

if(NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
  message(FATAL_ERROR "Only Clang is supported. The presets name it: cmake --preset release")
endif()

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR})

# Makes static libraries thin: they refer to their object files and contain no copies. So after a change of one file, the
# other object files of its layer need not be copied again.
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
  -ffp-contract=off # Client and server must round alike, because the server checks costs that the client has computed.
  "SHELL:-Xclang -fno-pch-timestamp")
add_link_options(-fuse-ld=lld-19 -Wl,--as-needed)

# The game reads what servers and other players send. If this ever overruns a buffer, these options end the program.
if(CMAKE_BUILD_TYPE STREQUAL "Release")
  add_compile_options(-fstack-protector-strong -fstack-clash-protection -D_FORTIFY_SOURCE=3)
  add_link_options(-Wl,-z,now)
endif()

if(PELLORY_SANITIZERS)
  add_compile_options(-fsanitize=${PELLORY_SANITIZERS} -fno-sanitize-recover=all -fno-omit-frame-pointer)
  # With -no-pie, programs start faster, because the sanitizers' tables need no relocation. This matters because each
  # test suite is a new process.
  add_link_options(-fsanitize=${PELLORY_SANITIZERS} -no-pie)
endif()
