# A layer is a folder below src/ that is built as a library of its own.
#
#   layer(engine/scene USES engine/core engine/data LIBRARIES PkgConfig::pugixml)
#
# USES names the layers below it; what these use is usable as well. Each layer has an include root that holds nothing but
# itself, so `#include "engine/ui/Button.h"` compiles only where engine/ui is used. LIBRARIES are seen by the layer's own
# .cpp files alone: no header of ours includes them. The global property LAYERS lists all layers, for programs.

option(CHECK_HEADERS "Compile every header alone" ON)

# One precompiled header for all, with the standard library only: a header of ours never rebuilds it.
if(NOT EXISTS ${CMAKE_BINARY_DIR}/standard.cpp)
  file(WRITE ${CMAKE_BINARY_DIR}/standard.cpp "")
endif()
add_library(standard OBJECT ${CMAKE_BINARY_DIR}/standard.cpp)
target_precompile_headers(standard PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Standard.h)

function(layer path)
  cmake_parse_arguments(LAYER "" "" "USES;LIBRARIES" ${ARGN})
  string(REPLACE "/" "-" name ${path})
  set(folder ${CMAKE_SOURCE_DIR}/src/${path})
  set(root ${CMAKE_BINARY_DIR}/include/${name})

  get_filename_component(parent ${root}/${path} DIRECTORY)
  file(MAKE_DIRECTORY ${parent})
  if(NOT EXISTS ${root}/${path})
    file(CREATE_LINK ${folder} ${root}/${path} SYMBOLIC)
  endif()

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${folder}/*.h)
  list(TRANSFORM LAYER_USES REPLACE "/" "-")

  if(sources)
    add_library(${name} STATIC ${sources} ${headers})
    set(scope PUBLIC)
    target_precompile_headers(${name} REUSE_FROM standard)
    target_link_libraries(${name} PRIVATE ${LAYER_LIBRARIES})
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  set_property(GLOBAL APPEND PROPERTY LAYERS ${name})
  target_include_directories(${name} ${scope} ${root})
  target_link_libraries(${name} ${scope} ${LAYER_USES})

  # A header is the first include of its own .cpp, which shows that it compiles alone. Only those without one need a check.
  set(checks)
  foreach(header ${headers})
    string(REGEX REPLACE "\\.h$" ".cpp" own ${header})
    if(CHECK_HEADERS AND NOT EXISTS ${own})
      file(RELATIVE_PATH relative ${CMAKE_SOURCE_DIR}/src ${header})
      set(check ${CMAKE_BINARY_DIR}/headers/${relative}.cpp)
      if(NOT EXISTS ${check})
        file(WRITE ${check} "#include \"${relative}\"\n")
      endif()
      list(APPEND checks ${check})
    endif()
  endforeach()
  if(checks)
    add_library(${name}-headers OBJECT ${checks})
    target_precompile_headers(${name}-headers REUSE_FROM standard)
    target_link_libraries(${name}-headers PRIVATE ${name})
  endif()
endfunction()
