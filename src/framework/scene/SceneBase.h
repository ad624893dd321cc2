#pragma once
#include "framework/scene/ISceneBase.h"

/// A presenter whose steps are over at once: each scene overrides those that it needs.
class SceneBase : public ISceneBase {
public:
  bool IsInitialized() const override { return _isInitialized; }
  void SetIsInitialized(bool isInitialized) override { _isInitialized = isInitialized; }

  Task<> InitializeAsync() override { co_return; }
  Task<> SceneOutStartAsync() override { co_return; }
  Task<> OpenAsync() override { co_return; }
  Task<> CloseAsync() override { co_return; }
  Task<> FinishOpenAsync() override { co_return; }

private:
  bool _isInitialized = false;
};
