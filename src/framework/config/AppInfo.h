#pragma once

/// What the game calls itself towards its servers.
struct AppInfo {
  static constexpr const char* Identifier = "game.brisolt";
  static constexpr const char* Version = "1.0.2";
};
