#pragma once
#include <cstdint>

/// What is still to come after the player's latest ascension: the rest of its boss rush, word of what it has opened,
/// and the question at which difficulty the new run is played. It is a part of the save, so it goes on where it stood
/// however the game was left, and on whichever device.
struct OpenAscension {
  /// Opens it. `stageBefore` is where the ascension before this one stood. Behind a run that was given up the rush pays
  /// nothing either.
  static void Begin(int32_t stageBefore, bool isGivenUp);
  /// An empty one where nothing is left to come.
  static OpenAscension Find();
  /// Of the boss rush, in seconds. With 0 it is over, for good.
  static void SetTimeLeft(int32_t seconds);
  static void End();

  explicit operator bool() const { return Ascensions > 0; }

  int32_t Ascensions = 0, StageBefore = 0, TimeLeft = 0;
  bool IsGivenUp = false;

private:
  void Note() const;
};
