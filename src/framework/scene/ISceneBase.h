#pragma once
#include "engine/core/Task.h"
#include "engine/scene/Component.h"

/// The presenter of a scene: one stands on a top node of each scene. `SceneManager` calls its steps in this order.
class ISceneBase : public Component {
public:
  /// Has been open once.
  virtual bool IsInitialized() const = 0;
  virtual void SetIsInitialized(bool isInitialized) = 0;

  /// Prepares the scene, at every visit, before the caller's initializer.
  virtual Task<> InitializeAsync() = 0;
  /// The scene is about to be left; the next one isn't loaded yet.
  virtual Task<> SceneOutStartAsync() = 0;
  /// Shows the scene, while the old one closes.
  virtual Task<> OpenAsync() = 0;
  virtual Task<> CloseAsync() = 0;
  /// The old scene has gone.
  virtual Task<> FinishOpenAsync() = 0;
};
