#pragma once

/// A battle that plays by itself and a window over it: everything the engine can do, at once. It is what the game shows
/// until it has scenes of its own.
struct SampleWorld {
  static void Open();
};
