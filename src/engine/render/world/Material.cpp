/*
 * Reads materials from XML files and maps shader names to the kinds that renderers tell apart.
 * Load looks in a cache by path and otherwise calls Read, which builds the material from its root
 * element and passes each attribute that begins with "_" to SetValue. A bad attribute is logged
 * and skipped, while a file that is missing or can't be parsed gives null.
 */
#include "engine/render/world/Material.h"

#include <algorithm>
#include <iterator>
#include <pugixml.hpp>
#include <unordered_map>
#include <utility>

#include "engine/core/Fields.h"
#include "engine/core/Handle.h"
#include "engine/core/Log.h"
#include "engine/data/Content.h"

namespace {

/// One to four numbers between blanks, or a colour.
bool SetValue(MaterialValues& values, const char* name, const std::string& text) {
  // Colours are tried first; after that the number of blanks decides the type, so "2 3" is stored
  // as the vector (2, 3, 0, 0). Text that fits nothing returns false, which Read reports.
  if (const auto color = Color::Parse(text)) return values.SetColor(name, *color), true;
  const auto blanks = std::ranges::count(text, ' ');
  float number;
  Vec2 two;
  Vec3 three;
  Vec4 four;
  if (blanks == 0 && SetFromText(&number, TypeOf<float>(), text)) return values.SetFloat(name, number), true;
  if (blanks == 1 && SetFromText(&two, TypeOf<Vec2>(), text)) return values.SetVector(name, Vec4(two, 0, 0)), true;
  if (blanks == 2 && SetFromText(&three, TypeOf<Vec3>(), text)) return values.SetVector(name, Vec4(three, 0)), true;
  return SetFromText(&four, TypeOf<Vec4>(), text) && (values.SetVector(name, four), true);
}

Ref<Material> Read(const std::string& path) {
  pugi::xml_document xml;
  const auto text = Content::Read(path + ".xml");
  // A default parse result counts as a failure, so a missing file and broken XML both end in the
  // check below.
  const auto result = text ? xml.load_string(text->c_str()) : pugi::xml_parse_result{};
  if (!result) {
    LogError(path + ".xml: " + (text ? result.description() : "there is no such material"));
    return nullptr;
  }
  const pugi::xml_node element = xml.document_element();
  auto material = New<Material>(element.attribute("shader").as_string("Toon"));
  for (const pugi::xml_attribute attribute : element.attributes()) {
    const std::string_view name = attribute.name();
    // Starts as false for all names but the shader, which was used above, so an unknown attribute
    // is reported just like a bad value.
    bool isGood = name == "shader";
    if (name == "picture") isGood = bool(material->Picture = Texture::Load(attribute.value()));
    if (name == "pictureScale") isGood = SetFromText(&material->PictureScale, TypeOf<Vec2>(), attribute.value());
    if (name == "pictureOffset") isGood = SetFromText(&material->PictureOffset, TypeOf<Vec2>(), attribute.value());
    if (name.starts_with('_')) isGood = SetValue(material->Values, attribute.name(), attribute.value());
    if (!isGood)
      LogError(path + ".xml: <" + element.name() + "> has no " + attribute.name() + " that could be \"" +
               attribute.value() + "\"");
  }
  return material;
}

}  // namespace

Ref<Material> Material::Load(const std::string& path) {
  static ContentCache<Handle<Material>> known;
  // An empty handle, whether from a new path or an earlier failure, leads to reading the file
  // again, so a material that failed is tried and logged anew with each call.
  if (Handle<Material> shared = known.Entries()[path]) return Ref<Material>(shared.get());
  Ref<Material> material = Read(path);
  if (material) material->_path = path;
  known.Entries()[path] = material;
  return material;
}

void Material::SetShader(std::string name) {
  // ImagePass tells the two image shaders apart by these exact names, since they share one kind; a
  // renamed entry must be renamed there too.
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
  // Moved last, because the search and the warning above still read the name. An unknown name is
  // kept as given, although its kind is Unlit.
  _shader = std::move(name);
}
