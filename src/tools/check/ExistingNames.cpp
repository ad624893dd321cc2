/*
 * Answers whether a name that content uses exists. Tags, layers, sounds and text keys are gathered
 * once in the constructor, while icons, fonts, prefabs and trees are looked up when asked. The
 * judge given to `KnownNames` holds `this`, so it is taken back in the destructor, and two of
 * these must not live at once: the end of one would leave the other unasked.
 */
#include "tools/check/ExistingNames.h"

#include <filesystem>

#include "engine/data/Content.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/text/Fonts.h"
#include "master/define/SceneNames.h"

ExistingNames::ExistingNames(std::set<std::string> textKeys) {
  _names[NameKind::TextKey] = std::move(textKeys);
  for (auto* tag : SceneNames::Tags) Add(NameKind::Tag, tag);
  for (auto* layer : SceneNames::Layers) Add(NameKind::Layer, layer);
  for (int32_t index = 0; index < 32; ++index) Add(NameKind::Layer, Layers::Name(index));
  for (auto& file : Content::ListBuiltIn("Sound")) Add(NameKind::Sound, std::filesystem::path(file).stem());
  KnownNames::SetJudge([this](NameKind kind, const std::string& name) { return Has(kind, name); });
}

ExistingNames::~ExistingNames() { KnownNames::SetJudge(nullptr); }

bool ExistingNames::Has(NameKind kind, const std::string& name) {
  switch (kind) {
    case NameKind::Icon: return _icons.Find(name) >= 0;
    case NameKind::Font: return Font::Find(name).has_value();
    // A prefab may be named by its full path or without the leading "Prefab/".
    case NameKind::Prefab: return Prefab::Exists(name) || Prefab::Exists("Prefab/" + name);
    case NameKind::Tree: return Content::Exists(name + ".xml");
    default: return _names[kind].contains(name);
  }
}
