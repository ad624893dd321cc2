#pragma once
#include <string>
#include <string_view>

#include "engine/core/Handle.h"

class Image;
class Node;
class Text;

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
  /// Shows whether the player can pay the price that stands there.
  virtual void MarkPrice(class Text& price, int32_t itemId, int64_t count) const {}

  /// A tip for those who wait, drawn for an occasion: "Common", "GameOver", "Raid" …
  virtual std::string Tip(std::string_view tipType) const { return ""; }
  /// Whether the best players may be shown while the screen is covered.
  virtual bool IsShowTopRankers() const { return false; }
  /// How many stages lie up to the player's record, over all worlds; 0 before the login.
  virtual int32_t BestStageCount() const { return 0; }
  /// Fills the panel on the cover and switches it on.
  virtual void ShowTopRankers(Handle<Node> panel) const {}
};
