#pragma once
#include <string>
#include <string_view>

#include "engine/core/Handle.h"

class Image;

/// What the framework asks of the game that stands on it. The app sets its own at the start; what isn't overridden has
/// a plain answer, so that windows and lists work without a game.
class GameServices : public Object {
public:
  static GameServices& Current();
  static void Set(Ref<GameServices> services);

  /// The text of a key in the player's language; `absent`, or the key in brackets, where there is none.
  virtual std::string Text(std::string_view key, std::string_view absent = "") const;
  /// A tuning value of the game's tables.
  virtual int32_t Setting(std::string_view key, int32_t absent) const { return absent; }
  /// Plays a sound effect by its name: "se_click", "se_close", "se_tab".
  virtual void PlaySound(std::string_view name) const {}
  /// Shows the icon of an item, as soon as it has loaded.
  virtual void ShowItemIcon(Handle<Image> image, int32_t itemId) const {}
};
