/*
 * Shows a progress bar that gives way to the boss button, and beside them the difficulty arrows.
 * Initialize starts with the bar, SetProgress fills it, and ShowBossButton swaps it for the
 * button. The arrows are worked out from the user's best stages and the world on each update, so
 * no difficulty is kept here.
 */
#include "ui/main/stage/StageProgressInfoView.h"

#include "base/screen/UIExtension.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Format.h"
#include "engine/core/Tween.h"
#include "engine/ui/InterfaceTweens.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"

void StageProgressInfoView::Initialize() {
  SetProgress(0, true);
  _progressRoot->SetActive(true);
  for (auto& button : {_bossButton, _leftButton, _rightButton}) button->GetNode().SetActive(false);
}

void StageProgressInfoView::Initialize(const UserDataModel& user, const DataWorld& world, int32_t currentDifficulty) {
  // Goes first: it hides the arrows, which UpdateDifficultyButton may then show again.
  Initialize();
  WriteBossTexts(world);
  UpdateDifficultyButton(user, world, currentDifficulty);
}

void StageProgressInfoView::WriteBossTexts(const DataWorld& world) {
  UIExtension::Set(_bossButtonText, E_Localize::BossButtonTextFormat, world.World(), world.StageIndex());
  _bossEnergeText->SetText(Format("x{0}", world.NeedEnergy()));
}

void StageProgressInfoView::UpdateDifficultyButton(const UserDataModel& user, const DataWorld& world,
                                                   int32_t currentDifficulty) {
  constexpr int32_t hardest = 1;
  bool hasChoice = PlaySession::IsUnlock(E_Contents::DifficultyHard) && world.WorldType() == E_WorldType::Normal;
  _leftButton->GetNode().SetActive(hasChoice && currentDifficulty > 0);
  _rightButton->GetNode().SetActive(hasChoice && currentDifficulty < hardest);
  if (!hasChoice) return;

  WriteBossTexts(world);
  int32_t stage = world.CurrentStage();
  // The right arrow is only dimmed, not hidden, where this fails. In a normal start world with
  // bests of 50 here and 29 one harder, stage 30 may rise (30 < 50, 30 <= 30), but stage 31 may
  // not.
  bool mayRise = world.IsNormalStartWorld() && stage < user.GetBestStageByDifficulty(currentDifficulty) &&
                 stage <= user.GetBestStageByDifficulty(currentDifficulty + 1) + 1;
  _rightCanvasGroup->SetAlpha(mayRise ? 1 : 0.5f);
}

void StageProgressInfoView::SetProgress(float rate, bool immediate) {
  // A fill still under way would otherwise write over the new value.
  Tween::KillAll(_slider.get());
  if (immediate) return _slider->SetValue(rate);
  FillTo(_slider, rate, 0.15f).On(Clock::Real);
}

void StageProgressInfoView::ShowBossButton(const UserDataModel& user, const DataWorld& world) {
  // Already swapped: texts and arrows are left as they are.
  if (_bossButton->GetNode().IsSelfActive() && !_progressRoot->IsSelfActive()) return;
  _progressRoot->SetActive(false);
  _bossButton->GetNode().SetActive(true);
  UpdateDifficultyButton(user, world, user.LastDifficulty());
}
