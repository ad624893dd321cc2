#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Vector.h"

class AudioTap;
class CommandLine;

/// How an engine runs.
struct Options {
  bool Headless = false;          ///< No window, sound or GPU, as fast as the processor allows.
  std::optional<double> Seconds;  ///< Ends after this much game time.
  std::optional<int32_t> Seed;    ///< Makes every run the same.
  std::string Screenshot;         ///< Writes the last frame into this PNG, drawn without a display.
  std::string Server;             ///< Address of the server to play on; empty for one of its own.
  Int2 Size{720, 1280};           ///< Of the window or picture, in pixels.

  // For programs that drive the engine themselves.
  bool Offscreen = false;        ///< Draws without a display, where asked.
  std::optional<DateTime> Date;  ///< At which a stepped calendar begins.
  AudioTap* Tap = nullptr;       ///< Hears the game where nothing is shown.

  /// Those that a player can choose.
  void AddTo(CommandLine& line);
};
