# Third-party libraries, all from the packages in packages.txt. Each is linked as deps::<name>.

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)

# Takes only the include folders and the libraries from pkg-config, and no other compiler flags. Targets that share a
# precompiled header must be compiled with the same flags.
function(add_dependency name)
  pkg_check_modules(${name} REQUIRED QUIET ${ARGN})
  add_library(deps::${name} INTERFACE IMPORTED)
  target_include_directories(deps::${name} SYSTEM INTERFACE ${${name}_INCLUDE_DIRS})
  target_link_libraries(deps::${name} INTERFACE ${${name}_LINK_LIBRARIES})
endfunction()

add_dependency(curl libcurl)
add_dependency(flatbuffers flatbuffers)
add_dependency(fonts freetype2 harfbuzz)
add_dependency(icu icu-uc icu-i18n)
add_dependency(openssl openssl)
add_dependency(pugixml pugixml)
add_dependency(sdl sdl2 SDL2_image)
add_dependency(secret libsecret-1)
add_dependency(sqlite sqlite3)
add_dependency(vorbis vorbisfile)
add_dependency(zlib zlib)

find_library(SIMDJSON_LIBRARY simdjson REQUIRED)
add_library(deps::simdjson INTERFACE IMPORTED)
target_link_libraries(deps::simdjson INTERFACE ${SIMDJSON_LIBRARY})

find_program(FLATC flatc REQUIRED)
