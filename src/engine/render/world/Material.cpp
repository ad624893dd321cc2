#include "engine/render/world/Material.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/core/Log.h"

void Material::SetShader(std::string name) {
  static constexpr std::pair<std::string_view, Kind> shaders[] = {{"Toon", Kind::Toon},
                                                                  {"Unlit", Kind::Unlit},
                                                                  {"Unlit_Transparent", Kind::UnlitTransparent},
                                                                  {"Glowing", Kind::Glowing},
                                                                  {"Ground", Kind::Ground},
                                                                  {"Shadow", Kind::Shadow},
                                                                  {"Custom/BlurEffect", Kind::Image},
                                                                  {"Custom/InnerBlur", Kind::Image}};
  const auto found = std::ranges::find(shaders, std::string_view(name), &std::pair<std::string_view, Kind>::first);
  if (found == std::end(shaders)) LogWarning("No shader is called " + name);
  _kind = found == std::end(shaders) ? Kind::Unlit : found->second;
  _shader = std::move(name);
}
