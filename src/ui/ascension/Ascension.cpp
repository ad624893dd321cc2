/*
 * Carries out an ascension from a frozen offer to the next scene. The constructor copies the
 * amounts and the old position, since the reset overwrites them in the user data. PerformAsync
 * then halts the field, keeps a snapshot of the hero, gathers rewards, resets the run and grants
 * the rewards, in that order. A failure goes to GiveUpAsync, which puts the device's save back and
 * leads to the title. After a success the caller goes on with MoveToBossRushAsync, which uses the
 * gathered rewards and the copied values.
 */
#include "ui/ascension/Ascension.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/time/NTP.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missile/MissileManager.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IScenes.h"
#include "domain/rules/growth/AscendUseCase.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/ascend/UserAscendCharacterUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "domain/userdata/team/UserStatisticsUseCase.h"
#include "framework/fader/ScreenFader.h"
#include "framework/popup/PopupManager.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/text/Localize.h"
#include "ui/main/IScreenMoves.h"

// Members are initialized in the order of their declaration, not of this list. `_useCase` comes
// before `_currentStage` there, so it must take the parameter. The user has been moved from by
// then, so everything after reads `_user`.
Ascension::Ascension(Ref<UserDataModel> user, Ref<UserCharacterModel> hero, int32_t currentStage)
    : _user(std::move(user)),
      _hero(std::move(hero)),
      _useCase(New<AscendUseCase>(currentStage, _user->LastAscendStage())),
      _currentStage(currentStage),
      _lastWorld(_user->LastWorld()),
      _lastStage(_user->LastStageIndex()),
      _beforeLastAscendStage(_user->LastAscendStage()),
      _points(_useCase->GetAscendPoint()),
      _statusPoints(_useCase->GetAscendStatusPoint()),
      _oldLastAscendTime(_user->LastAscendTime()) {}

// Only the value 1 switches the system on.
bool Ascension::HasStatusPoints() { return GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusSystem, 0) == 1; }

int32_t Ascension::StatusPointItem() { return GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusNeedItem, 7); }

Task<bool> Ascension::PerformAsync() {
  // C++ allows no co_await inside a catch block, so the text is carried out of it and GiveUpAsync
  // is awaited below.
  std::string message;
  try {
    co_await HaltFieldAsync();
    // Sent before the reset, so the ascension under way is counted by adding 1: with 4 done, it
    // reports 5.
    App::Firebase()->Event()->Ascend(_currentStage, _hero->DataCharacter(), _user->AscendCount() + 1);
    // Must come before ResetRun, which resets the hero that the snapshot is taken from.
    KeepHeroSnapshot();
    CollectRewards();
    ResetRun();
    New<UserLogUseCase>()->Log(E_LogEvent::Ascend, {_lastWorld, _lastStage, _user->AscendCount()});
    co_await AscendUseCase::RewardProcess(_currentStage, _rewardList, _user, _hero);
    App::Session()->AddLog("Ascend Popup");
    co_return true;
  } catch (const Cancelled&) {
    // A cancellation is no failure: it goes on to the caller without a report, a rollback or a
    // message.
    throw;
  } catch (const std::exception& error) {
    App::Firebase()->Report(std::current_exception());
    message = error.what();
  }
  co_await GiveUpAsync(message);
  co_return false;
}

/// Ends with a save, which is what a failure goes back to.
Task<> Ascension::HaltFieldAsync() {
  const Handle<BattleManager> battle = BattleManager::Instance();
  // Without a battle there is no field to halt, and this step does nothing.
  if (battle) {
    battle->Field().ReserveSceneMove();
    // Both sides are made invincible before the wait below, so nobody can fall while the enemies
    // are being released.
    battle->PlayerManager()->ControlHero()->SetInvincibilityMode(true);
    battle->EnemyManager()->SetInvincibilityMode(true);
    co_await battle->EnemyManager()->ReleaseForSceneMove();
    battle->MissileManager()->ClearFieldMissile();
  }
  // The handle is tested again because the battle may have ended during the wait.
  if (battle) battle->SaveRepositoryWithoutServer();
}

void Ascension::KeepHeroSnapshot() const {
  auto& stores = App::Repository();
  auto allSkills = New<UserMainSkillUseCase>();
  List<Ref<UserMainSkillModel>> skills;
  // Slots with id 0 and skills without a model are left out, so the snapshot can hold fewer skills
  // than there are slots.
  for (int32_t id : UserMainSkillUseCase::OpenSlots(*_user, *_hero)) {
    if (auto skill = id == 0 ? nullptr : allSkills->GetModel(id)) skills.Add(skill);
  }
  auto heroIds = stores->Character()->GetAll().Select([](auto& hero) { return hero->HeroId; });
  New<UserAscendCharacterUseCase>()->Add(_hero, skills, heroIds);
}

void Ascension::CollectRewards() {
  _rewardList.Add(New<DataRewardItem>(E_ItemType::AscendPoint, _points));
  // Uses the amount copied at construction, so the player gets what was offered even if a bonus
  // has changed since.
  if (HasStatusPoints()) _rewardList.Add(New<DataRewardItem>(E_ItemType::Item, StatusPointItem(), _statusPoints));
  if (auto row = _useCase->GetLastRewardMaster()) {
    // A stage beyond the best one so far draws from the first-time group. With a best of 300,
    // ascending at 350 takes FirstTreasureGroupId; doing so at 350 again takes TreasureGroupId, as
    // 350 is not below 350.
    const int32_t group = _user->BestAscendStage() < _currentStage ? row->FirstTreasureGroupId : row->TreasureGroupId;
    for (auto& chest : TreasureGenerateSystem::GenerateByGroupId(group, _useCase->GetTreasureCount())) {
      _rewardList.Add(New<DataRewardItem>(chest, true));
    }
  }
  // Must follow the choice of the group above: raised earlier, the best stage would never be below
  // the current one, and the first-time chests would be lost.
  _user->UpdateBestAscendStage(_currentStage);
  _rewardList.AddRange(_useCase->GetRewardItems());
}

void Ascension::ResetRun() const {
  auto jumpStage = AscendUseCase::GetAscendStageData(_lastWorld, _lastStage);
  // Read before ResetForAscend touches the user, so that it speaks of the count before this
  // ascension.
  const bool isFirst = _user->AscendCount() == 0;
  _user->UpdateLastAscendStage(jumpStage->CurrentStage());
  // Takes the present time; the previous one survives in `_oldLastAscendTime` for the next scene.
  _user->ResetForAscend(App::Ntp()->UnixTimeMs());

  auto equips = New<UserEquipUseCase>();
  for (auto& equip : equips->GetAll()) {
    equip->ResetForAscend();
    equips->Update(equip);
  }
  // Applies to a first ascension by a player whose IAP list is empty.
  if (isFirst && _user->IAP().empty()) New<UserTimeStampUseCase>()->Stamp(E_TIMESTAMP::INTERSTITIAL_AD);
  _hero->ResetForAscend();
  auto heroes = New<UserCharacterUseCase>();
  heroes->Update(_hero);
  New<UserStatisticsUseCase>()->Clear();
  // Set after ResetForAscend, so that the run starts from the jump stage whatever the reset left
  // there.
  _user->UpdateLastStage(jumpStage, 0);
  // Written once, after the last change to the user in this method.
  New<UserDataUseCase>()->Update(_user);
  heroes->Renew(_hero);
}

/// The device holds the player from before or from after: whatever lies between is dropped.
Task<> Ascension::GiveUpAsync(std::string message) {
  // The battle is left first, with its state discarded, before the repository under it is
  // replaced.
  IScenes::Current().LeaveBattle(Leaving::Discard);
  // A load without user data is ignored: the repository then stays as it is instead of being
  // swapped for an empty one.
  if (auto saved = RepositoryStoreLocal::Load(); saved->UserData) App::Repository()->Set(saved);

  auto log = New<UserLogUseCase>();
  log->Log(E_LogEvent::AscendError, message);
  log->Save(true, true);
  // Waits until the player has confirmed the message; the title comes after that.
  co_await PopupExtension::ShowOkText(App::Popup(), Localize::GetWithArgs(E_Localize::SYSTEM_ERROR_UNKNOWN, message));
  IScenes::Current().ToTitle();
}

// Call it only after PerformAsync has answered true, as that is what fills `_rewardList`.
Task<> Ascension::MoveToBossRushAsync() {
  App::FlashMemory()->SetAutoBattle(false);
  co_await AscendUseCase::ShowRewardAnimation(_rewardList);
  App::ScreenFader()->SetTip(E_TipType::Ascend);
  co_await App::ScreenFader()->FadeIn();

  auto param = New<SceneParam>();
  // Passes on the world, stage, time and last ascend stage from before the reset; the user model
  // holds the new ones by now.
  co_await param->InitializeAscendAsync(_rewardList, _lastWorld, _lastStage, _oldLastAscendTime,
                                        _beforeLastAscendStage);
  // Loaded between FadeIn and FadeOut, so the change of scene stays behind the fader.
  co_await IScreenMoves::Current().LoadBattleScene(param);
  co_await App::ScreenFader()->FadeOut();
}
