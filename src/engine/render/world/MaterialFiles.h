#pragma once
#include <string>

#include "engine/core/Ref.h"
#include "engine/render/world/Material.h"

/// Materials and textures of the content folder, by their path without ending; null, with a report, where there is
/// none. Each is read once and shared while somebody holds it.
///
///   <Material shader="Toon" _RimSize="2.5" _RimColor="#FFFFFF" picture="effects/Cloth" pictureScale="2 2"/>
///
/// An attribute that begins with "_" is a value of the shader: a number, numbers between blanks, or a colour.
namespace MaterialFiles {
Ref<Material> Load(const std::string& path);
/// A PNG.
Ref<Texture> LoadTexture(const std::string& path);
}  // namespace MaterialFiles
