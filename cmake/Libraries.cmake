# What the machine provides. Only the .cpp files that wrap a library see it.
find_package(PkgConfig REQUIRED)
foreach(library sdl2 epoxy freetype2 harfbuzz libcurl openssl sqlite3 pugixml libpng libmicrohttpd)
  pkg_check_modules(${library} REQUIRED IMPORTED_TARGET GLOBAL ${library})
endforeach()
