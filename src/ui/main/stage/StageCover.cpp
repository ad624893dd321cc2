/*
 * Covers and uncovers the screen by tweens on the real clock. The dark cover's two fades go
 * through Fade, which stops the one before, while Open and Close scale an iris between 0 and 20.
 * Close leaves the iris root active, and Open hides it at the end.
 */
#include "ui/main/stage/StageCover.h"

#include "engine/core/Tween.h"
#include "engine/scene/NodeTweens.h"
#include "engine/ui/InterfaceTweens.h"
#include "master/define/E_TipType.h"

namespace {
constexpr float OpenIrisScale = 20;
}

Task<bool> StageCover::Fade(float alpha) {
  Tween::KillAll(_fadeInForStageMove.get());
  try {
    co_await FadeTo(_fadeInForStageMove, alpha, 0.2f).On(Clock::Real);
  } catch (const Cancelled&) {
    // Killing a tween cancels its waiter. If the cover still stands, a newer fade took over and
    // FadeOut mustn't switch it off; otherwise the cancellation goes on up.
    if (!_fadeInForStageMove) throw;
    co_return false;
  }
  co_return true;
}

Task<> StageCover::FadeIn(bool showTip, E_TipType tip) {
  _fadeInForStageMove->SetAlpha(0);
  _fadeInForStageMove->GetNode().SetActive(true);
  _tipview->GetNode().SetActive(showTip);
  if (showTip) _tipview->Show(tip);
  co_await Fade(1);
}

Task<> StageCover::FadeOut() {
  if (!co_await Fade(0)) co_return;
  _fadeInForStageMove->GetNode().SetActive(false);
  _tipview->GetNode().SetActive(false);
}

Task<> StageCover::Open(Vec3 pixel) {
  _unmaskRoot->SetActive(true);
  _unmask->SetPosition(pixel);
  _unmask->SetLocalScale(0);
  co_await ScaleTo(_unmask, OpenIrisScale, 0.5f).On(Clock::Real);
  _unmaskRoot->SetActive(false);
}

Task<> StageCover::Close(Vec3 pixel) {
  _unmaskRoot->SetActive(true);
  _unmask->SetPosition(pixel);
  _unmask->SetLocalScale(OpenIrisScale);
  co_await ScaleTo(_unmask, 0.0f, 0.3f).On(Clock::Real);
}
