#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

enum class NameKind { Icon, Font, Sound, Trigger, TextKey, Layer, Tag, Prefab, Tree };

/// Tells names that exist from misspelt ones. Only the content check knows them; in the game every name passes.
namespace KnownNames {
using Judge = std::function<bool(NameKind, const std::string& name)>;
void SetJudge(Judge judge);
/// The empty name, which stands for none, always passes.
bool Has(NameKind kind, std::string_view name);
}  // namespace KnownNames

/// A text field of a component or tree task that names something. To code it is a plain string; the build fails, with
/// file and line, where content gives it a name that doesn't exist.
template <NameKind kind>
struct ContentName : std::string {
  using std::string::string;
  ContentName(std::string name) : std::string(std::move(name)) {}

  /// Without the blanks that stand around the items of a list.
  static std::optional<ContentName> Parse(std::string_view text) {
    while (text.starts_with(' ') || text.starts_with('\n')) text.remove_prefix(1);
    while (text.ends_with(' ') || text.ends_with('\n')) text.remove_suffix(1);
    return KnownNames::Has(kind, text) ? std::optional(ContentName(std::string(text))) : std::nullopt;
  }
  std::string ToText() const { return *this; }
};

using IconName = ContentName<NameKind::Icon>;        ///< Of the icon set: "broadsword".
using FontName = ContentName<NameKind::Font>;        ///< "Eng", "Kor", "Jpn", "Chn".
using SoundName = ContentName<NameKind::Sound>;      ///< Without its folder: "se_click".
using TriggerName = ContentName<NameKind::Trigger>;  ///< Of any animation controller.
using TextKey = ContentName<NameKind::TextKey>;      ///< A row of the text table: "LEVEL_UP".
using LayerName = ContentName<NameKind::Layer>;
using TagName = ContentName<NameKind::Tag>;
using PrefabPath = ContentName<NameKind::Prefab>;  ///< With or without the first folder: "Effect/HitEffect".
using TreePath = ContentName<NameKind::Tree>;      ///< "BehaviourTree/Wolf".
