#pragma once
#include <cstdint>
#include <expected>
#include <optional>
#include <span>
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Vector.h"

class AudioTap;

/// What the command line asks for.
struct Options {
  bool Headless = false;          ///< No window, sound or GPU, as fast as the processor allows.
  std::optional<double> Seconds;  ///< Ends after this much game time.
  std::optional<int32_t> Seed;    ///< Makes every run the same.
  std::string Screenshot;         ///< Writes the last frame into this PNG, drawn without a display.
  std::string Server;             ///< Address of the server to play on; empty for one of its own.
  Int2 Size{720, 1280};           ///< Of the window or picture, in pixels.
  bool Help = false;

  // For programs that drive the engine themselves.
  bool Offscreen = false;        ///< Draws without a display, where asked.
  std::optional<DateTime> Date;  ///< At which a stepped calendar begins.
  AudioTap* Tap = nullptr;       ///< Hears the game where nothing is shown.

  /// Or what is wrong with the arguments.
  static std::expected<Options, std::string> Parse(std::span<const char* const> arguments);
  /// "720x1280"; nothing where that is no size for a picture.
  static std::optional<Int2> ParseSize(std::string_view text);
  static const char* HelpText();
};
