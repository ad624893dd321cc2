#include "ui/main/FullScreenPanel.h"

#include "engine/core/Tween.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/BackKey.h"
#include "ui/main/BattleUI.h"

namespace {
constexpr float coverFadeSeconds = 0.2f;
}

void FullScreenPanel::Begin() {
  _isShow = true;
  Tween::KillAll(_root.get());  // a fade-out under way would end by hiding it
  _root->SetAlpha(0);
  GetNode().SetActive(true);
  GetNode().SetAsLastSibling();
  BackKey::Register(_close);  // at once, so that the key never reaches the battle
}

Task<> FullScreenPanel::FadeInAsync() { co_await FadeTo(_root, 1, coverFadeSeconds).On(Clock::Real); }

Task<> FullScreenPanel::HideAsync() {
  if (!std::exchange(_isShow, false)) co_return;
  BackKey::Unregister(_close);
  if (auto& ui = BattleUI::Instance()) ui->UncoverField();
  co_await FadeTo(_root, 0, coverFadeSeconds).On(Clock::Real);
  if (!_isShow) GetNode().SetActive(false);
}
