#pragma once
#include <functional>

#include "app/scene/ScenePresenterBase.h"
#include "engine/ui/widgets/Text.h"
#include "framework/fader/TipView.h"
#include "framework/ui/values/EaseSlider.h"

struct VersionEntity;

/// Between login and battle: brings tables and content up to date, ends purchases that were left open, and starts what
/// listens to the cloud. It leads to the battle, or back to the title where something fails.
class ScDownloadPresenter : public ScenePresenterBase {
  Handle<Text> _text, _tip;
  Handle<EaseSlider> _slider;
  Handle<TipView> _tipview;
  FIELDS(_text, _tip, _slider, _tipview)

public:
  /// Where it is set, it follows the download in the battle's place.
  static inline std::function<void()> StartBattle;

  using ScenePresenterBase::InitializeAsync;
  Task<> InitializeAsync(uint32_t masterVersion, uint32_t resourceVersion);
  Task<> FinishOpenAsync() override;
  Task<> SceneOutStartAsync() override;

private:
  Task<> ProcessAsync();
  /// These answer false where the player goes back to the title.
  Task<bool> PrepareAsync();
  Task<bool> UpdateContentAsync(int32_t version);
  Task<bool> DownloadBundlesAsync();
  Task<> UpdateMasterAsync(int32_t version);
  void ShowTip();

  bool _isLeft = false;  // a failed save, for one, sends the player to the title in the middle of the work
};
