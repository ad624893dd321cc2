#pragma once
#include "engine/ui/widgets/Text.h"
#include "master/text/Localize.h"

enum class E_Localize : int32_t;

/// How screens write their texts and switch their pieces. A piece that is missing is passed over, so that prefabs may
/// leave some out. The widget kit adds the routines for icons to the namespace.
namespace UIExtension {

/// Switches the component's node.
void SetActive(const Handle<Component>& component, bool active);

// In the font of the player's language.
void Set(const Handle<Text>& text, std::string msg);
void Set(const Handle<Text>& text, E_Localize key);
/// Throws `FormatError` where the text has more places than there are arguments.
template <class First, class... Rest>
void Set(const Handle<Text>& text, E_Localize key, const First& first, const Rest&... rest) {
  if (text) Set(text, Format(Localize::Get(key), first, rest...));
}
template <class Number>
  requires std::is_arithmetic_v<Number>
void Set(const Handle<Text>& text, Number number) {
  Set(text, Format("{0}", number));
}

/// An empty text gives its place to the others.
void SetOrHide(const Handle<Text>& text, std::string msg);

/// For what players have written: in the font that suits its script.
void SetWithAutoFont(const Handle<Text>& text, std::string msg);

// All fonts come with the game: these have ended when they return.
Task<> LoadAndSetText(Handle<Text> text, std::string msg);
Task<> LoadAndSetText(Handle<Text> text, std::string fontName, std::string msg);

}  // namespace UIExtension
