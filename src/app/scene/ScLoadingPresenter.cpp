/*
 * Runs a gauge once from empty to full between the opening and the closing of the fader.
 */
#include "app/scene/ScLoadingPresenter.h"

#include "base/App.h"
#include "framework/fader/ScreenFader.h"
#include "framework/fader/TipView.h"
#include "framework/ui/values/Gauge.h"

Task<> ScLoadingPresenter::InitializeAsync() {
  _gauge->SetImmediateValue(0);
  co_return;
}

Task<> ScLoadingPresenter::FinishOpenAsync() {
  co_await ScenePresenterBase::FinishOpenAsync();
  if (_tipview) _tipview->Show("Common");
  App::ScreenFader()->FadeOut().Forget();
  // Taken before the value is set: a gauge that completed at once would be missed otherwise.
  auto filled = _gauge->OnComplete().First();
  _gauge->SetValue(1);
  co_await filled;
  co_await App::ScreenFader()->FadeIn();
}
