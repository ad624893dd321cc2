/*
 * Shows the boss alarm, and the banner for a move between stages. The banner can fade in and play
 * its animation with ShowAsync, or stand there at once through Initialize; HideAsync takes it
 * away.
 */
#include "ui/main/stage/StageBanners.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "domain/data/world/DataWorld.h"
#include "engine/ui/InterfaceTweens.h"
#include "master/define/E_Localize.h"

Task<> BossWarning::ShowAsync() {
  App::Sound()->PlaySe("se_alert", 0.5f);
  // The sound isn't waited for; the task ends with the animation.
  return _animation->PlayAsync();
}

Task<> BossRushSceneMoveAnimation::ShowAsync(int32_t stage, int32_t nextStage, int32_t remainTime) {
  GetNode().SetActive(true);
  UIExtension::Set(_preStage, DataWorld::GetStageText(stage, E_Localize::WorldTextFormatForAscendAni));
  UIExtension::Set(_nextStage, DataWorld::GetStageText(nextStage, E_Localize::WorldTextFormatForAscendAni));
  UIExtension::Set(_remainTime, remainTime);
  _animation->Stop();
  // No fade where the banner is already fully visible, as after Initialize.
  if (_root->Alpha() < 1) co_await FadeTo(_root, 1, 0.2f).On(Clock::Real);
  co_await _animation->PlayAsync();
}

Task<> BossRushSceneMoveAnimation::HideAsync() {
  // Fades first, since an inactive node would vanish at once.
  co_await FadeTo(_root, 0, 0.1f).On(Clock::Real);
  _animation->Stop();
  GetNode().SetActive(false);
}

void BossRushSceneMoveAnimation::Initialize(int32_t stage, int32_t nextStage, int32_t remainTime) {
  GetNode().SetActive(true);
  // Plain numbers here, where ShowAsync writes formatted stage texts.
  UIExtension::Set(_preStage, stage);
  UIExtension::Set(_nextStage, nextStage);
  UIExtension::Set(_remainTime, remainTime);
  _root->SetAlpha(1);
}
