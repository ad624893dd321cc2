#pragma once
#include "engine/core/Enum.h"

/// Every wait, timer and tween names its clock: that of the game, which the time scale slows, stops and hastens, or the
/// real one, which goes on whatever the game does.
ENUM(Clock, Game, Real)

/// The time of the present frame.
struct Time {
  /// Seconds since the frame before; inside a physics step the length of the step.
  static float Delta(Clock clock = Clock::Game);
  /// Seconds since the start.
  static double Now(Clock clock = Clock::Game);
  static int64_t Frame();

  /// 0 halts the game clock, physics with it; the interface and the real clock go on.
  static float Scale();
  static void SetScale(float scale);

  /// The length of a physics step in seconds.
  static float FixedStep();
  static void SetFixedStep(float seconds);

  /// How many frames a second a player sees at the most, to spare the battery; 0 for as many as the screen shows.
  static int32_t FrameRate();
  static void SetFrameRate(int32_t frames);
};
