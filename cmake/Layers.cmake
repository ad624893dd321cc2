# A layer is a folder below src/ that is built as a library of its own.
#
#   layer(engine/scene USES engine/core engine/data LIBRARIES PkgConfig::pugixml)
#
# USES names the layers below it; what these use is usable as well. Each layer has an include root that holds nothing but
# itself, so `#include "engine/ui/Button.h"` compiles only where engine/ui is used. LIBRARIES are seen by the layer's own
# .cpp files alone: no header of ours includes them. The variable PRECOMPILED names the precompiled headers that it gets.
# The global property LAYERS lists all layers, the highest first, for programs.

# Compiles every header alone. No program needs that, so it's built only by name.
add_custom_target(headers)

function(layer path)
  cmake_parse_arguments(LAYER "" "" "USES;LIBRARIES" ${ARGN})
  string(REPLACE "/" "-" name ${path})
  set(root ${CMAKE_BINARY_DIR}/include/${name})

  get_filename_component(parent ${root}/${path} DIRECTORY)
  file(MAKE_DIRECTORY ${parent})
  if(NOT IS_SYMLINK ${root}/${path})
    file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${path} ${root}/${path} SYMBOLIC)
  endif()

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src ${path}/*.cpp)
  list(TRANSFORM LAYER_USES REPLACE "/" "-")

  if(sources)
    join_into_units(units src ${sources})
    add_library(${name} STATIC ${units})
    use_precompiled(${PRECOMPILED} ${units})
    target_link_libraries(${name} PRIVATE ${LAYER_LIBRARIES})

    # Nothing builds this. By it compile_commands.json, and so an editor, knows of files instead of units.
    list(TRANSFORM sources PREPEND ${CMAKE_SOURCE_DIR}/src/)
    add_library(${name}-files OBJECT EXCLUDE_FROM_ALL ${sources})
    target_link_libraries(${name}-files PRIVATE ${name} ${LAYER_LIBRARIES})
    set(scope PUBLIC)
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${name} ${scope} ${root})
  target_link_libraries(${name} ${scope} ${LAYER_USES})

  get_property(layers GLOBAL PROPERTY LAYERS)
  set_property(GLOBAL PROPERTY LAYERS ${name} ${layers})
  check_headers(${name} ${path})
endfunction()

# In a unit, a header that lacks an include may live off the file before it. Alone it can't.
function(check_headers name path)
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src ${path}/*.h)
  set(checks)
  foreach(header ${headers})
    write_if_changed(${CMAKE_BINARY_DIR}/headers/${header}.cpp "#include \"${header}\"\n")
    list(APPEND checks ${CMAKE_BINARY_DIR}/headers/${header}.cpp)
  endforeach()
  if(checks)
    add_library(${name}-headers OBJECT EXCLUDE_FROM_ALL ${checks})
    set_target_properties(${name}-headers PROPERTIES EXPORT_COMPILE_COMMANDS OFF)
    use_precompiled(${PRECOMPILED} ${checks})
    target_link_libraries(${name}-headers PRIVATE ${name})
    add_dependencies(headers ${name}-headers)
  endif()
endfunction()
