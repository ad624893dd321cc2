# What the machine provides. Only the .cpp files that wrap a library see it.
find_package(PkgConfig REQUIRED)
foreach(library sdl2 epoxy freetype2 harfbuzz libcurl openssl sqlite3 pugixml libpng libmicrohttpd libzstd)
  pkg_check_modules(${library} REQUIRED IMPORTED_TARGET GLOBAL ${library})
endforeach()

# It comes with GCC's runtime, among headers of which Clang must see no others.
execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=libbacktrace.a OUTPUT_VARIABLE archive OUTPUT_STRIP_TRAILING_WHITESPACE)
get_filename_component(gcc ${archive} DIRECTORY)
add_library(Gcc::backtrace STATIC IMPORTED GLOBAL)
set_target_properties(Gcc::backtrace PROPERTIES IMPORTED_LOCATION ${archive} INTERFACE_COMPILE_OPTIONS "SHELL:-idirafter ${gcc}/include")

# The heap of "new" and "delete". Linked behind the runtime, it leaves "malloc" to the system: software renderers ask for
# the same large buffers again and again, and would get new pages each time. The sanitizers bring a heap of their own.
if(NOT CMAKE_BUILD_TYPE STREQUAL Sanitize)
  pkg_check_modules(jemalloc REQUIRED IMPORTED_TARGET GLOBAL jemalloc)
  add_link_options(-lstdc++ -lc)
  set(HEAP PkgConfig::jemalloc)
endif()
