# What the machine provides. Only the .cpp files that wrap a library see it.
find_package(PkgConfig REQUIRED)
foreach(library sdl2 epoxy freetype2 harfbuzz libcurl openssl sqlite3 pugixml libpng libmicrohttpd)
  pkg_check_modules(${library} REQUIRED IMPORTED_TARGET GLOBAL ${library})
endforeach()

# It comes with GCC's runtime, among headers of which Clang must see no others.
execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=libbacktrace.a OUTPUT_VARIABLE archive OUTPUT_STRIP_TRAILING_WHITESPACE)
get_filename_component(gcc ${archive} DIRECTORY)
add_library(Gcc::backtrace STATIC IMPORTED GLOBAL)
set_target_properties(Gcc::backtrace PROPERTIES IMPORTED_LOCATION ${archive} INTERFACE_COMPILE_OPTIONS "SHELL:-idirafter ${gcc}/include")
