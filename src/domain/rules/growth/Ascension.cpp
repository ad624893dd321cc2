/*
 * Carries the player from the end of one run into the next. The constructor fixes the place and
 * the points on offer, and `PerformAsync` works from those fields even after the user's own values
 * have been reset. It records the hero, gathers the rewards, resets user, gear and hero, notes the
 * boss rush in `OpenAscension` and then saves, through `RewardProcess` where the run pays. A run
 * that is given up takes the same path without rewards. The static methods ask the live session
 * instead, so their answers change while the rush goes on.
 */
#include "domain/rules/growth/Ascension.h"

#include <algorithm>
#include <span>

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/growth/AscendUseCase.h"
#include "domain/rules/growth/OpenAscension.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/ascend/UserAscendCharacterUseCase.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "domain/userdata/team/UserStatisticsUseCase.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/ItemEnums.h"
#include "master/growth/AscendRewardMaster.h"
#include "master/growth/AscendStatusMaster.h"

// The last ascension's stage has to be read here: `ResetRun` overwrites it in the user, yet
// `GivesUp` and `OpenAscension::Begin` still need the old one afterwards.
Ascension::Ascension(int32_t currentStage) : _currentStage(currentStage) {
  auto user = PlaySession::CurrentUser();
  _lastWorld = user->LastWorld();
  _lastStage = user->LastStageIndex();
  _lastAscendStage = user->LastAscendStage();
  _useCase = New<AscendUseCase>(currentStage, _lastAscendStage);
  _points = _useCase->GetAscendPoint();
  _statusPoints = _useCase->GetAscendStatusPoint();
}

Ref<DataWorld> Ascension::RestartStage() const {
  auto back = AscendUseCase::GetAscendStageData(_lastWorld, _lastStage);
  // Both sides count stages through all worlds. Only a restart beyond the rush's end is replaced,
  // by the world and stage index of that end.
  if (back->CurrentStage() <= RushEnd()) return back;
  const WorldStage end = DataWorld::GetStageToWorld(RushEnd());
  return New<DataWorld>(end.World, end.StageIndex, 0, false);
}

bool Ascension::HasStatusPoints() { return GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusSystem) == 1; }

int32_t Ascension::StatusPointItem() { return GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusNeedItem); }

/// Those whose levels stand highest, of all that can still rise; without one any.
bool Ascension::BuysUpgrade(const Ref<UserDataModel>& user) {
  const UserAscendUpgradeUseCase owned;
  const auto canRise = [](auto& upgrade) { return !upgrade->Data()->IsMaxLevel(); };
  auto upgrades = owned.GetUpgradeModels().Where(canRise);
  if (upgrades.empty()) upgrades = owned.GetAll().Where(canRise);
  auto purse = New<PayUseCase>(user, false);
  // The setting may ask for more upgrades than are left, and `first` must not reach past the list.
  // With a setting of 3 and two upgrades left, both are tried; with none left the answer is false.
  const int32_t count =
      std::clamp(GlobalConfigMaster::GetInt(E_GlobalConfig::AscendNewCheckCount), 0, upgrades.Count());
  return std::ranges::any_of(std::span(upgrades.Items()).first(size_t(count)),
                             [&](auto& upgrade) { return purse->CheckHasCount(upgrade->Data()->PayInfo()); });
}

int64_t Ascension::StatusPointsToSpend() {
  const int64_t held = New<UserItemUseCase>()->GetModel(StatusPointItem())->Count();
  // The points held must exceed the setting, not just equal it: with a setting of 10, holding 10
  // still gives 0.
  if (!HasStatusPoints() || held <= GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusCheckNewCount)) return 0;
  const UserAscendUpgradeUseCase owned;
  const auto helps = [&](auto& status) {
    const DataAscendStatus& data = *status->Data();
    // The price is that of the next level, so a stat at level 4 is asked for the price of level 5.
    // One affordable stat is enough for the whole amount held to be returned.
    return data.Master()->Upgrade != 0 && owned.Counts(data) && data.GetPrice(status->Level() + 1) <= held;
  };
  return owned.GetAllStatus().Find(helps) ? held : 0;
}

bool Ascension::PaysCoins() { return !AwaitsDifficulty() && !OpenAscension::Find().IsGivenUp; }

bool Ascension::AwaitsDifficulty() {
  return OpenAscension::Find() && PlaySession::IsUnlock(E_Contents::DifficultyHard);
}

int32_t Ascension::RushEnd() {
  auto user = PlaySession::CurrentUser();
  const int32_t all = DataWorld::GetStageTotalCount(), won = user->BestRecordStageTotal();
  // With 120 of 1000 stages won the end is 121. Once all 1000 are won it is counted on hard
  // instead: with 600 stages before hard and 50 won there, 651. The cap keeps the result a stage
  // that exists.
  return std::min(won < all ? won + 1 : DataWorld::StagesBeforeHard() + user->StagesWonOnHard() + 1, all);
}

void Ascension::EndRush() {
  // Makes a second call harmless: once the time is 0, stages won later no longer move the last
  // ascension's stage.
  if (OpenAscension::Find().TimeLeft == 0) return;
  OpenAscension::SetTimeLeft(0);
  PlaySession::CurrentUser()->UpdateLastAscendStage(RushEnd());
}

Task<> Ascension::PerformAsync(Ref<IRandom> chests) {
  auto user = PlaySession::CurrentUser();
  auto hero = PlaySession::CurrentHero();
  // The count rises only in `ResetRun`, so the event adds the 1 itself, while the log entry below
  // reads the count after the reset.
  App::Firebase()->Event()->Ascend(_currentStage, hero->DataCharacter(), user->AscendCount() + 1);
  // Has to come before `ResetRun`, which resets the hero that is recorded here.
  KeepHeroSnapshot();
  if (!GivesUp()) CollectRewards(chests);
  ResetRun();
  New<UserLogUseCase>()->Log(E_LogEvent::Ascend, {_lastWorld, _lastStage, user->AscendCount()});
  // `GivesUp` gives the same answer as before the reset, because it looks only at fields set in
  // the constructor. With nothing to grant, the save that `RewardProcess` would make is asked for
  // directly.
  if (GivesUp()) {
    co_await IBattleProgress::Current().SaveToCloud();
  } else {
    co_await AscendUseCase::RewardProcess(_currentStage, _rewards, user, hero);
  }
}

void Ascension::KeepHeroSnapshot() {
  auto hero = PlaySession::CurrentHero();
  auto owned = New<UserMainSkillUseCase>();
  List<Ref<UserMainSkillModel>> skills;
  for (int32_t id : UserMainSkillUseCase::OpenSlots(*PlaySession::CurrentUser(), *hero)) {
    // Slots with id 0 and skills without a model are left out, so a position in this list doesn't
    // tell the slot.
    if (auto skill = id == 0 ? nullptr : owned->GetModel(id)) skills.Add(skill);
  }
  auto heroIds = New<UserCharacterUseCase>()->GetAllEntity().Select([](auto& entity) { return entity->HeroId; });
  New<UserAscendCharacterUseCase>()->Add(hero, skills, heroIds);
}

void Ascension::CollectRewards(const Ref<IRandom>& chests) {
  auto user = PlaySession::CurrentUser();
  // The points go in first because `AscendUseCase::ShowRewardAnimation` shows the first reward by
  // itself. The list is only ever added to, so one object serves for one ascension.
  _rewards.Add(New<DataRewardItem>(E_ItemType::AscendPoint, _points));
  if (HasStatusPoints()) _rewards.Add(New<DataRewardItem>(E_ItemType::Item, StatusPointItem(), _statusPoints));
  if (auto row = _useCase->GetLastRewardMaster()) {
    // The better group is a matter of the record so far, so this must run before
    // `UpdateBestAscendStage`. With a record of 100, ascending at 120 draws from the first-time
    // group; doing it at 120 again draws from the ordinary one.
    const int32_t group = user->BestAscendStage() < _currentStage ? row->FirstTreasureGroupId : row->TreasureGroupId;
    for (int32_t count = _useCase->GetTreasureCount(); count > 0; --count) {
      auto chest = TreasureGenerateSystem::GenerateByGroupId(group, chests);
      // A draw that yields no chest still uses up its turn, so fewer chests than counted may be
      // granted.
      if (chest) _rewards.Add(New<DataRewardItem>(chest, true));
    }
  }
  user->UpdateBestAscendStage(_currentStage);
  _rewards.AddRange(_useCase->GetRewardItems());
}

void Ascension::ResetRun() {
  auto user = PlaySession::CurrentUser();
  auto hero = PlaySession::CurrentHero();
  // Worked out before the user is changed, since `RushEnd` reads the user's records.
  auto restart = RestartStage();
  // Read before `ResetForAscend`, after which the count is no longer that of the run now ending.
  const bool isFirst = user->AscendCount() == 0;
  user->UpdateLastAscendStage(restart->CurrentStage());
  user->ResetForAscend(App::Ntp()->UnixTimeMs());
  if (GivesUp()) --user->Saved().AscendCount;  // it opens gear and abilities
  user->UpdateLastStage(restart, 0);
  user->SetDifficulty(0);  // until the player chooses: the boss rush is no hard run that could be lost
  New<UserDataUseCase>()->Update(user);

  auto equips = New<UserEquipUseCase>();
  for (auto& equip : equips->GetAll()) {
    equip->ResetForAscend();
    equips->Update(equip);
  }
  if (isFirst && user->IAP().empty()) New<UserTimeStampUseCase>()->Stamp(E_TIMESTAMP::INTERSTITIAL_AD);
  New<UserStatisticsUseCase>()->Clear();
  // `Begin` stores the user's ascension count and `Find` later compares it, so the count must be
  // final here, including the step back for a run given up. Otherwise the rush would count as not
  // open.
  OpenAscension::Begin(_lastAscendStage, GivesUp());
  hero->ResetForAscend();
  auto heroes = New<UserCharacterUseCase>();
  heroes->Update(hero);
  heroes->Renew(hero);
}
