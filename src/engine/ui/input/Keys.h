#pragma once
#include <string>
#include <string_view>

/// The keyboard, as plain events: from the window, a test or a script. Keys are named as on the keyboard: "Escape",
/// "A", "Left". The phone's back key is "Escape".
///
/// The text field that is being edited hears all first; then Escape is the back key.
class Keys {
public:
  static void Down(const std::string& key);
  static void Up(const std::string& key);
  /// What was typed, in any script.
  static void Type(std::string_view text);
  /// What an input method is putting together; shown until it is typed or changed.
  static void Compose(std::string_view text);

  static bool IsHeld(std::string_view key);
  /// During the frame in which it came up.
  static bool CameUp(std::string_view key);

private:
  friend class Interface;
  static void EndFrame();
  static void Reset();
};
