#pragma once
#include "engine/core/Task.h"
#include "engine/scene/Component.h"

/// The presenter of a scene: one stands on a top node of each scene. `SceneManager` calls its steps in this order.
class SceneBase : public Component {
public:
  /// Prepares the scene, at every visit, before the caller's initializer.
  virtual Task<> InitializeAsync() { co_return; }
  /// The scene is about to be left; the next one isn't loaded yet.
  virtual Task<> SceneOutStartAsync() { co_return; }
  /// Shows the scene, while the old one closes.
  virtual Task<> OpenAsync() { co_return; }
  virtual Task<> CloseAsync() { co_return; }
  /// The old scene has gone.
  virtual Task<> FinishOpenAsync() { co_return; }

  /// Has been open once.
  bool IsInitialized() const { return _isInitialized; }

private:
  friend class SceneManager;
  bool _isInitialized = false;
};
