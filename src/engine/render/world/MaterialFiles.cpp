/*
 * Loads materials and textures by their content path without ending and shares them between
 * callers. Both loaders go through Share, which returns a living object from its cache or calls
 * the given reader. Reading a material loads its picture through LoadTexture, so materials with
 * the same picture path share one texture. These caches are separate from that of Material::Load,
 * so the same path gives a different object there.
 */
#include "engine/render/world/MaterialFiles.h"

#include <algorithm>
#include <pugixml.hpp>

#include "engine/core/Fields.h"
#include "engine/core/Handle.h"
#include "engine/core/Log.h"
#include "engine/data/Content.h"
#include "engine/render/gpu/Bitmap.h"

namespace {

template <class T, class Read>
Ref<T> Share(const std::string& path, Read read) {
  // There is one cache for each pair of T and Read. As every lambda has its own type, a second
  // call site with the same T would get its own cache and share nothing with the first.
  static ContentCache<Handle<T>> known;
  if (Handle<T> place = known.Entries()[path]) return Ref<T>(place.get());
  Ref<T> loaded = read();
  // A failed read stores null, which counts as not found, so the next call reads the file again.
  known.Entries()[path] = loaded;
  return loaded;
}

/// One to four numbers between blanks, or a colour.
bool SetValue(MaterialValues& values, const char* name, const std::string& text) {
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

Ref<Material> ReadMaterial(const std::string& path) {
  pugi::xml_document xml;
  const auto text = Content::Read(path + ".xml");
  const auto result = text ? xml.load_string(text->c_str()) : pugi::xml_parse_result{};
  if (!result) {
    LogError(path + ".xml: " + (text ? result.description() : "there is no such material"));
    return nullptr;
  }
  const pugi::xml_node element = xml.document_element();
  auto material = New<Material>(element.attribute("shader").as_string("Toon"));
  // "Effect/Cloth" gives "Cloth". Without a slash, rfind returns npos, which wraps to 0 with the 1
  // added, so the whole path becomes the name.
  material->Name = path.substr(path.rfind('/') + 1);
  for (const pugi::xml_attribute attribute : element.attributes()) {
    const std::string_view name = attribute.name();
    bool isGood = name == "shader";
    if (name == "picture") isGood = bool(material->Picture = MaterialFiles::LoadTexture(attribute.value()));
    if (name == "pictureScale") isGood = SetFromText(&material->PictureScale, TypeOf<Vec2>(), attribute.value());
    if (name == "pictureOffset") isGood = SetFromText(&material->PictureOffset, TypeOf<Vec2>(), attribute.value());
    // Any name with a leading "_" is accepted if its value can be read; whether the shader knows
    // it is not checked here.
    if (name.starts_with('_')) isGood = SetValue(material->Values, attribute.name(), attribute.value());
    if (!isGood)
      LogError(path + ".xml: <" + element.name() + "> has no " + attribute.name() + " that could be \"" +
               attribute.value() + "\"");
  }
  return material;
}

}  // namespace

Ref<Material> MaterialFiles::Load(const std::string& path) {
  return Share<Material>(path, [&] { return ReadMaterial(path); });
}

Ref<Texture> MaterialFiles::LoadTexture(const std::string& path) {
  return Share<Texture>(path, [&]() -> Ref<Texture> {
    const auto file = Content::Read(path + ".png");
    // A missing file and a PNG that can't be read both end as an empty image and so as a null
    // texture; ReadMaterial then logs the picture attribute and keeps the material.
    const auto image = file ? Bitmap::FromPng(*file, path + ".png") : std::nullopt;
    return image ? New<Texture>(*image, Texture::Options{.Repeat = true, .Mipmaps = true}) : nullptr;
  });
}
