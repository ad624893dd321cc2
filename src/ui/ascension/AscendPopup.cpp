/*
 * Shows what an ascension would pay at the current stage and carries it out. `Offer` computes the
 * `Ascension` that the texts, the confirmation and the act itself share, and computes it again if
 * the player has moved on meanwhile. `AscendAsync` runs from the button while `ShowAsync` waits
 * for the window to close; they meet through `_ascendProcess` and `_ascended`. On success the
 * window closes and `ShowAsync` goes on to the boss rush. On failure `GiveUpAsync` goes back to
 * the last local save and leads to the title.
 */
#include "ui/ascension/AscendPopup.h"

#include <algorithm>

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missile/MissileManager.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IScenes.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "framework/fader/ScreenFader.h"
#include "framework/popup/PopupManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TipType.h"
#include "master/text/Localize.h"
#include "ui/ascension/AscendStatusUpPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/main/IScreenMoves.h"

namespace {
/// Ends with a save, which is what a failure goes back to.
Task<> HaltFieldAsync() {
  const Handle<BattleManager> battle = BattleManager::Instance();
  battle->Field().ReserveSceneMove();
  // Both sides are made invincible before the wait below, so that no fight is decided while the
  // enemies are being released.
  battle->PlayerManager()->ControlHero()->SetInvincibilityMode(true);
  battle->EnemyManager()->SetInvincibilityMode(true);
  co_await battle->EnemyManager()->ReleaseForSceneMove();
  battle->MissileManager()->ClearFieldMissile();
  battle->SaveRepositoryWithoutServer();
}

/// The device holds the player from before or from after: whatever lies between is dropped.
Task<> GiveUpAsync(std::string message) {
  IScenes::Current().LeaveBattle(Leaving::Discard);
  // A save without user data isn't taken over; the repository then keeps what it has.
  if (auto saved = RepositoryStoreLocal::Load(); saved->UserData) {
    App::Repository()->Set(saved);
    OpenClaim::Note(OpenClaim::Ascension, saved->OpenChoice);
  }

  auto log = New<UserLogUseCase>();
  log->Log(E_LogEvent::AscendError, message);
  log->Save(true, true);
  // Awaited, so that the title comes after the player has closed the message.
  co_await PopupExtension::ShowOkText(App::Popup(), Localize::GetWithArgs(E_Localize::SYSTEM_ERROR_UNKNOWN, message));
  IScenes::Current().ToTitle();
}

Task<> MoveToBossRushAsync(Ref<Ascension> ascension) {
  App::FlashMemory()->SetAutoBattle(false);
  co_await AscendUseCase::ShowRewardAnimation(ascension->Rewards());
  App::ScreenFader()->SetTip(E_TipType::Ascend);
  co_await IScreenMoves::Current().MoveToSceneForBossRush();
}
}  // namespace

Task<bool> AscendConfirmPopup::ShowAsync(Ref<Ascension> ascension) {
  const WorldStage start = DataWorld::GetStageToWorld(Ascension::RushEnd());
  SetTitle(Localize::Get(E_Localize::POPUP_ASCEND_TITLE));
  UIExtension::Set(_desc, E_Localize::POPUP_ASCEND_DESC, start.World, start.StageIndex);
  _rewards->Show(ascension->Points(), ascension->StatusPoints(), *ascension->UseCase(), "x{0:N0}");
  return ShowUntilAnswered(this, E_Localize::POPUP_ASCEND_BUTTON_NAME, E_Localize::SYSTEM_POPUP_CANCEL);
}

Task<> AscendPopup::ShowAsync(int32_t world, int32_t index) {
  Offer(world, index);
  _shopView->InitializeAsync().Forget();

  UIExtension::SetActive(_btn_ascendStatus, Ascension::HasStatusPoints());
  if (_ascendStatusNew) _ascendStatusNew->SetActive(Ascension::StatusPointsToSpend() > 0);
  ButtonClickEventHelper::OnClickEvent(_btn_ascendStatus).Subscribe(this, [this] { return OpenStatusAsync(); });
  ButtonClickEventHelper::OnClickEvent(_btn_ascend).Subscribe(this, [this] { return AscendAsync(); });
  // Setting `_ascended` closes the window just as the close button does.
  AddCloseTask(_ascended.Wait(), 1);
  co_await ShowUntilClosed(this, _btn_close);
  // Either way of closing ends up here, and the flag tells them apart. The move waits for this
  // point so that the window is gone before the rewards are shown.
  if (_ascendProcess) co_await MoveToBossRushAsync(_ascension);
}

void AscendPopup::Offer(int32_t world, int32_t index) {
  _ascension = New<Ascension>(DataWorld::GetStageCount(world, index));
  // A missing stage takes the place of the usual tip, because it says why the button would refuse.
  const std::string missing = MissingStage();
  const std::string tip = Localize::Get(_ascension->GivesUp() ? "AscendForNothing" : "POPUP_ASCEND_TIP");
  UIExtension::Set(_tip, missing.empty() ? tip : missing);
  ShowProgress();
  _rewards->Show(_ascension->Points(), _ascension->StatusPoints(), *_ascension->UseCase(), "+{0}");
}

void AscendPopup::ShowProgress() {
  const int32_t stage = _ascension->CurrentStage();
  auto [from, to] = _ascension->UseCase()->GetRewardArea();
  // Where the next reward area would end beyond the last stage of the world data, there is no
  // further chest to show.
  const bool isOnTheWay = to <= DataWorld::GetStageTotalCount();
  _nextChest->SetActive(isOnTheWay);
  if (!isOnTheWay) return;

  // `to` is the first stage past the area, so the slider ends one before it. From 101 to 111 the
  // last is 110, and stage 104 puts the slider at (104 - 101) / (110 - 101), a third of the way.
  // From 120 to 121 both ends are 120; `hasWay` is then false, which also avoids dividing by zero.
  const int32_t last = to - 1, chests = AscendUseCase(to, _ascension->LastAscendStage()).GetTreasureCount(to);
  UIExtension::Set(_txt_chest_count, Format("+{0}", chests));
  UIExtension::Set(_txt_pre_stage, DataWorld::GetStageText(from, E_Localize::SurvivorWorldTextFormat));
  UIExtension::Set(_txt_next_stage, DataWorld::GetStageText(last, E_Localize::SurvivorWorldTextFormat));
  const bool hasWay = from != last;  // else each stage earns a chest
  _txt_pre_stage->GetNode().SetActive(hasWay);
  _stage_slider->GetNode().SetActive(hasWay);
  _stage_slider->SetValue(hasWay ? float(stage - from) / float(last - from) : 0);
}

Task<> AscendPopup::OpenStatusAsync() {
  if (_ascendStatusNew) _ascendStatusNew->SetActive(false);
  co_await OpenWindow<AscendStatusUpPopup>();
  // Levels bought in that window count for the reset too, so its button is checked again. The shop
  // view may have gone during the wait.
  if (_shopView) _shopView->OfferReset();
}

std::string AscendPopup::MissingStage() const {
  if (_ascension->Points() > 0 || _ascension->GivesUp()) return "";
  // If the last ascension was at stage 100 and `AscendStageMin` is 50, the text names stage 150.
  const int32_t needed = _ascension->LastAscendStage() + GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStageMin);
  return DataWorld::GetStageText(needed, E_Localize::NotEnoughStageAscend);
}

// The checks run in order and stop at the first that fails, so the player gets one reason at a
// time. Auto battle is an obstacle just in the same-scene mode.
bool AscendPopup::Refuses() const {
  if (DataWorld::IsSameSceneMode() && App::FlashMemory()->AutoBattle) {
    PopupExtension::ShowOk(App::Popup(), E_Localize::AscendBeforeTurnOffAutoBattle).Forget();
    return true;
  }
  if (const std::string missing = MissingStage(); !missing.empty()) {
    PopupExtension::ShowOkText(App::Popup(), missing).Forget();
    return true;
  }
  return !UserEquipUseCase::CheckInventoryCount(true);
}

Task<> AscendPopup::AscendAsync() {
  if (Refuses()) co_return;
  // Disabled while the question is open, so that a second press can't start another run of this
  // method. Each way back to the open window enables it again.
  _btn_ascend->SetInteractable(false);
  const bool isConfirmed = co_await OpenWindow<AscendConfirmPopup>(_ascension);
  if (!isConfirmed || _ascendProcess) co_return _btn_ascend->SetInteractable(true);

  _btn_close->SetInteractable(false);  // who left now would stay on a halted field
  // Between two battles there is none.
  const auto fights = [] {
    return BattleManager::IsExist() && BattleManager::Instance()->Phase() == BattlePhase::Fighting;
  };
  // The window may be destroyed while this waits for a fight; without that test the wait could go
  // on for a window that no longer exists.
  co_await Until([=, this] { return IsDestroyed() || fights(); });
  if (IsDestroyed()) co_return;
  // Read after the wait, since the battle may be at another stage by now. If the offer was made
  // for stage 5 and the fight is at stage 6, the new offer is shown and the player has to press
  // again.
  const Ref<DataWorld> world = BattleManager::Instance()->DataWorld();
  if (!_ascension->IsAt(world->World(), world->StageIndex())) {  // the player has gone on behind the window
    const auto user = PlaySession::CurrentUser();
    _btn_close->SetInteractable(true);
    _btn_ascend->SetInteractable(true);
    co_return Offer(user->LastWorld(), user->LastStageIndex());
  }

  _ascendProcess = true;
  if (!co_await PerformAsync()) co_return;
  App::Sound()->PlaySe("se_ascend");
  // Last, because it closes the window and so lets `ShowAsync` move on to the boss rush.
  _ascended.Set();
}

Task<bool> AscendPopup::PerformAsync() {
  std::string message;
  try {
    co_await HaltFieldAsync();
    co_await _ascension->PerformAsync();
    PlaySession::NoteAction("Ascend Popup");
    co_return true;
  } catch (const Cancelled&) {
    // A cancelled task is no failure: it passes through without a report, a message or a return to
    // the title.
    throw;
  } catch (const std::exception& error) {
    App::Firebase()->Report(std::current_exception());
    // The text is copied because `error` ends with the handler, and `GiveUpAsync` is called below
    // because C++ allows no `co_await` inside a handler.
    message = error.what();
  }
  co_await GiveUpAsync(message);
  co_return false;
}
