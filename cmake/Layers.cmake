# A layer is a folder below src/ that is built as a library of its own.
#
#   layer(engine/scene USES engine/core engine/data LIBRARIES PkgConfig::pugixml)
#
# USES names the layers below it; what these use is usable as well. Each layer has an include root that holds nothing but
# itself, so `#include "engine/ui/Button.h"` compiles only where engine/ui is used. LIBRARIES are seen by the layer's own
# .cpp files alone: no header of ours includes them. The global property LAYERS lists all layers, for programs.

option(CHECK_HEADERS "Compile every header alone" ON)

# Makes a precompiled header of standard and library headers, never of ours. It holds the paths of its work tree, so the
# compiler cache gets to know it by its content and its relative path: what one tree has compiled serves the others.
function(precompile name)
  file(SHA256 ${CMAKE_SOURCE_DIR}/cmake/Standard.h content)
  string(SHA256 sum "${content} ${ARGN} ${CMAKE_BUILD_TYPE} ${CMAKE_CXX_COMPILER_VERSION}")
  file(WRITE ${CMAKE_BINARY_DIR}/CMakeFiles/${name}.dir/cmake_pch.hxx.pch.sum ${sum})
  if(NOT EXISTS ${CMAKE_BINARY_DIR}/${name}.cpp)
    file(WRITE ${CMAKE_BINARY_DIR}/${name}.cpp "")
  endif()
  add_library(${name} OBJECT ${CMAKE_BINARY_DIR}/${name}.cpp)
  target_precompile_headers(${name} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Standard.h ${ARGN})
endfunction()

function(use_precompiled target name)
  if(CMAKE_DISABLE_PRECOMPILE_HEADERS)
    return()
  endif()
  set(compiled CMakeFiles/${name}.dir/cmake_pch.hxx.pch)
  target_compile_options(${target} PRIVATE "SHELL:-include-pch ${compiled}")
  # A dependency between targets would order their linking only.
  get_target_property(sources ${target} SOURCES)
  set_property(SOURCE ${sources} APPEND PROPERTY OBJECT_DEPENDS ${CMAKE_BINARY_DIR}/${compiled})
endfunction()

precompile(standard)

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
    use_precompiled(${name} standard)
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
    use_precompiled(${name}-headers standard)
    target_link_libraries(${name}-headers PRIVATE ${name})
  endif()
endfunction()
