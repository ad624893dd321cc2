/*
 * Walks through the elements of one XML file and reports what breaks the rules to the error log,
 * with file and line. Each attribute is searched for parameters and then tested, partly by the
 * folder in which the file lies. Defaults that no attribute used can only be told once the walk is
 * over.
 */
#include "tools/check/ContentRules.h"

#include <algorithm>
#include <set>

#include "engine/core/Color.h"
#include "engine/core/ContentName.h"
#include "engine/core/Log.h"
#include "engine/scene/PrefabFiles.h"
#include "engine/ui/text/Utf8.h"

namespace {
bool IsAnyOf(std::string_view text, std::initializer_list<std::string_view> choices) {
  return std::ranges::count(choices, text) > 0;
}

/// Figures, signs and units such as "Lv" read the same in all languages.
bool HasWords(std::string_view text) {
  if (text.starts_with('#') || text.starts_with('$')) return false;
  int letters = 0;
  for (size_t at = 0; at < text.size();) {
    char32_t c = NextCodePoint(text, at);
    // Counts ASCII letters in a row, and any other character starts again at 0: "Lv.10" gets no
    // further than 2, while "Shop" has words at its third letter.
    letters = c < 128 && std::isalpha(int(c)) ? letters + 1 : 0;
    if (letters >= 3 || (c >= 0x3040 && c < 0xD7B0)) return true;  // kana, Han, Hangul
  }
  return false;
}

class RuleWalk {
public:
  explicit RuleWalk(const PrefabFile& file) : _file(file) {
    std::string_view folder = file.Path;
    // "Prefab/Popup/Shop.xml" gives "Popup". A file directly in Prefab gives its own name, which
    // is none of the folders below, and one outside gives nothing.
    folder = folder.starts_with("Prefab/") ? folder.substr(7, folder.find('/', 7) - 7) : "";
    _isWindow = IsAnyOf(folder, {"Popup", "Panel", "UI"});
    _isInterface = _isWindow || IsAnyOf(folder, {"Piece", "Platform"});
  }

  void Run() {
    auto root = _file.Xml.document_element();
    Visit(root);
    for (auto& [name, value] : _file.Defaults) {
      if (!_usedParameters.contains(name))
        Report(root.child("Defaults"), "names " + name + ", but there is no $" + name);
    }
  }

private:
  void Visit(pugi::xml_node element) {
    for (auto attribute : element.attributes()) {
      NoteParameters(attribute.value());
      CheckAttribute(element, attribute.name(), attribute.value());
    }
    if (element.name() == std::string_view("Icon") && element.parent().name() == std::string_view("Atlas")) {
      // An icon without an "icon" attribute goes by its "name".
      std::string icon = element.attribute("icon").as_string(element.attribute("name").value());
      if (!KnownNames::Has(NameKind::Icon, icon)) Report(element, "names no icon: " + icon);
    }
    for (auto child : element.children()) Visit(child);
  }

  void NoteParameters(std::string_view text) {
    // A name ends at the first character that is neither letter nor digit: "$title_2" uses
    // "title", and "$a$b" uses both "a" and "b".
    for (size_t at = text.find('$'); at != text.npos; at = text.find('$', at + 1)) {
      auto rest = text.substr(at + 1);
      _usedParameters.emplace(rest.begin(),
                              std::ranges::find_if_not(rest, [](unsigned char c) { return std::isalnum(c); }));
    }
  }

  void CheckAttribute(pugi::xml_node element, const std::string& name, const std::string& value) {
    // Clips hand sounds to their methods as plain texts.
    bool isSound =
        (value.starts_with("se_") || value.starts_with("bgm_")) && !value.contains('$') && !value.contains('|');
    if (isSound && name != "id" && !KnownNames::Has(NameKind::Sound, value))
      Report(element, "names no sound: " + value);

    // Parse has to succeed as well, so other texts that begin with # pass.
    if (_isInterface && value.starts_with('#') && Color::Parse(value)) {
      Report(element, "has the colour value " + value + ": name one of Palette.h");
    }
    // Files in Piece and Platform may have sizes and words of their own; only the rule for colours
    // holds there, too.
    if (_isWindow && name == "fontSize") Report(element, "has a font size: name a style of Styles.xml");
    if (_isWindow && IsAnyOf(name, {"text", "title", "hint", "note"}) && HasWords(value)) {
      Report(element, "has the words \"" + value + "\": name their key");
    }
  }

  void Report(pugi::xml_node element, const std::string& what) const {
    LogError(_file.Path + ":" + std::to_string(_file.LineOf(element)) + ": <" + element.name() + "> " + what);
  }

  // Only a reference: the file has to outlive the walk.
  const PrefabFile& _file;
  bool _isWindow, _isInterface;
  std::set<std::string> _usedParameters;
};
}  // namespace

void CheckContentRules(const PrefabFile& file) { RuleWalk(file).Run(); }
