#pragma once
#include "engine/core/Task.h"

/// How a showing ended: seen to its end, left before, or never begun.
enum class AdvertEnd { Completed, Skipped, Failed };

/// An advert that has been loaded and can be shown once.
class Advert : public Object {
public:
  /// They spoil after a while.
  virtual bool CanShow() const = 0;
  /// Ends when the game has the screen again, in every case. A reward is earned by `Completed` alone.
  virtual Task<AdvertEnd> ShowAsync() = 0;
};

/// Where adverts come from. A network has several units, each for one kind of place in the game: those that earn a
/// reward, those between two stages.
class AdvertNetwork : public Object {
public:
  /// False where it can't be used at all. It may never end.
  virtual Task<bool> StartAsync() = 0;
  /// Null where there is none at present.
  virtual Task<Ref<Advert>> LoadAsync(std::string unit) = 0;
};
