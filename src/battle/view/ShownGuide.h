#pragma once
#include "battle/view/WarningAttackGuides.h"
#include "engine/core/Task.h"

/// A warning on the ground that shows for as long as this object lives. One that is still being made by then is hidden
/// as it comes.
///
///   ShownGuide circle(guides->SpawnGround("GroundWarning", place, 3));
///   co_await circle.Shown();  // empty where it can't be made
template <class Guide>
class ShownGuide {
public:
  explicit ShownGuide(Task<Handle<Guide>> spawn) : _spawn(std::move(spawn)) {}
  ShownGuide(const ShownGuide&) = delete;
  ~ShownGuide() { HideAsync(_spawn).Forget(); }

  const Task<Handle<Guide>>& Shown() const { return _spawn; }

private:
  static Task<> HideAsync(Task<Handle<Guide>> spawn) {
    if (auto guide = co_await spawn) co_await guide->HideAsync();
  }

  Task<Handle<Guide>> _spawn;
};
