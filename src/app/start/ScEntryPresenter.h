#pragma once
#include "app/scene/ScenePresenterBase.h"

/// The first scene: it readies device and services, and opens the title. No scene move brings it, so it starts itself.
class ScEntryPresenter : public ScenePresenterBase {
public:
  Task<> InitializeAsync() override;
  Task<> FinishOpenAsync() override;

private:
  void Start() override;
  /// The title needs its texts before anything can be downloaded. A table that is there already stays.
  static void InitialMasterCopy();
};
