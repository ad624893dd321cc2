#pragma once
#include "app/scene/ScenePresenterBase.h"
#include "framework/fader/TipView.h"
#include "framework/ui/values/Gauge.h"

/// A plain loading screen: a tip and a gauge that fills, then the cover. Whoever opened it moves on from there.
class ScLoadingPresenter : public ScenePresenterBase {
  Handle<Gauge> _gauge;
  Maybe<TipView> _tipview;
  FIELDS(_gauge, _tipview)

public:
  Task<> InitializeAsync() override;
  Task<> FinishOpenAsync() override;
};
