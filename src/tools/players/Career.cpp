/*
 * Moves a sample player on through stages, ascensions, a day of play and missions, with the use
 * cases and models of the game itself. The constructor takes the user and the hero of the session;
 * the methods change these in memory, and `Store` writes them back. Tickets, chests, statistics
 * and the like are written by the use cases that own them. Draws and seeds come from the one
 * `_random`, so an added, dropped or moved draw changes the luck of all that follows.
 */
#include "tools/players/Career.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/rules/growth/OpenAscension.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/challenge/UserChallengeUseCase.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/league/UserPvpModel.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "domain/userdata/mission/UserEventPassUseCase.h"
#include "domain/userdata/mission/UserMissionUseCase.h"
#include "domain/userdata/preset/UserPresetUseCase.h"
#include "domain/userdata/recovery/UserDailyTicketModel.h"
#include "domain/userdata/recovery/UserDailyTicketUseCase.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "domain/userdata/team/UserStatisticsModel.h"
#include "domain/userdata/team/UserStatisticsUseCase.h"
#include "domain/userdata/treasure/UserChestLevelModel.h"
#include "domain/userdata/treasure/UserChestLevelUseCase.h"
#include "domain/userdata/treasure/UserTreasureUseCase.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/ItemEnums.h"
#include "master/define/MissionEnums.h"
#include "master/item/ChestLevelMaster.h"
#include "master/item/ItemMaster.h"
#include "master/mission/MissionMaster.h"
#include "master/shop/DailyItemRefillMaster.h"

// The models are taken once and kept, so a career has to be made after the save that it works on
// is in place.
Career::Career() : _user(PlaySession::CurrentUser()), _hero(PlaySession::CurrentHero()) {}

void Career::Store() {
  New<UserDataUseCase>()->Update(_user);
  auto heroes = New<UserCharacterUseCase>();
  heroes->Update(_hero);
  // Comes after both updates, since the hero is built anew from what is stored by then.
  heroes->Renew(_hero);
}

// Each call moves `_random` on, so two equal grants in a row still get seeds of their own.
int32_t Career::NextSeed() { return _random->Range(1, 1'000'000); }

void Career::Grant(E_ItemType type, int32_t id, int64_t count) {
  New<RewardUseCase>(_user, _hero)->Apply(type, id, count, NextSeed());
}

void Career::GrantEveryItem(int64_t count) {
  for (auto& item : ItemMaster::By<&ItemMaster::HideInventory>(0)) Grant(E_ItemType::Item, item->id, count);
}

void Career::ClearStagesThrough(int32_t world) {
  // Stages are counted through all worlds here, and `GetStageToWorld` turns such a number back
  // into world and index. If the player stands at 12 and the world ends at 30, the loop takes 12
  // to 30, both included. For a player who is already past that world it does nothing.
  int32_t first = DataWorld::GetStageCount(_user->LastWorld(), _user->LastStageIndex());
  for (int32_t number = first; number <= DataWorld::GetStageTotalCount(world); ++number) {
    auto [stageWorld, index] = DataWorld::GetStageToWorld(number);
    auto stage = New<DataWorld>(stageWorld, index, 0, false);
    _user->CheckBestStage(stage, 100, true, 0, 0.5f);
    _user->UpdateLastStage(stage, 0);
    _user->AddExp(stage->ClearExp());
  }
  Store();
}

void Career::Ascend() {
  // Gets the stage as the same running number that `ClearStagesThrough` counts in, so stages are
  // to be cleared before this call.
  auto ascension = New<Ascension>(DataWorld::GetStageCount(_user->LastWorld(), _user->LastStageIndex()));
  ascension->PerformAsync(_random).Forget();
  OpenAscension::End();  // the next run is a normal one, too
}

void Career::PlayADay() {
  auto counters = New<UserRecoveryUseCase>();
  auto energy = counters->GetModel(E_RecoveryType::Energy);
  // A third of the full amount, not of what is left.
  energy->UsePoint(energy->MaxPoint() / 3);
  counters->Update(energy);

  auto tickets = New<UserDailyTicketUseCase>();
  auto ticket = tickets->GetModel(int32_t(E_DailyTicketId::BuffCoin));
  ticket->Use();
  tickets->Update(ticket);

  auto items = New<UserItemUseCase>();
  auto refill = items->GetRefill(DailyItemRefillMaster::GetList().First()->ItemId);
  refill->Count = 1;
  // The count goes with the day of the year in UTC, which tells on what day the refill was used.
  refill->Day = App::Ntp()->UtcNow().DayOfYear();
  items->Update(refill);

  New<UserTimeStampUseCase>()->Stamp(E_TIMESTAMP::ADS_GEM);

  auto kills = New<UserStatisticsModel>("Kills");
  kills->Add(120);
  New<UserStatisticsUseCase>()->Update(kills);

  auto chests = New<UserChestLevelUseCase>();
  // Only the rows of level 1, so that a chest group is not met again for each of its higher
  // levels.
  for (auto& row : ChestLevelMaster::By<&ChestLevelMaster::Level>(1)) {
    auto chest = chests->GetModel(row->GroupKey);
    chest->AddExp(300);
    chests->Update(chest);
    // The box comes from the treasure group of the same row, and draws from `_random` directly
    // instead of taking a seed.
    auto box = TreasureGenerateSystem::GenerateByGroupId(row->TreasureGroupId, _random);
    New<UserTreasureUseCase>()->Add(box);
  }

  auto league = New<UserPvpUseCase>();
  auto weeks = league->GetModel();
  // The points are filed under the league's own year and week for the present moment, so they
  // count for the week that is running.
  auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
  weeks->AddWeekCount(year, week, 50'000);
  league->Update(weeks);
}

void Career::Settle() {
  constexpr int32_t tutorialDone = 20;
  _user->SetTutorialStep(tutorialDone);

  auto missions = New<UserMissionUseCase>();
  for (auto& row : MissionMaster::GetList()) {
    auto mission = New<DataMission>(row);
    // Of the quests, only those with an index up to 1 are taken on: a quest with index 2 is left
    // out even when it is ready, while a mission of another category with index 2 is added.
    bool isLaterQuest = mission->Category() == E_MissionCategory::Quest && mission->Index() > 1;
    if (!isLaterQuest && mission->IsReady(App::Ntp()->UnixTimeMs())) missions->Add(row->MissionId);
  }
  // The results of this call and the next are dropped; they are made for what they do on the way.
  // The challenges want the time in seconds, unlike the missions above, which want milliseconds.
  New<UserEventPassUseCase>()->GetAll();
  New<UserChallengeUseCase>(_user)->GetAll(App::Ntp()->UnixTime());
  Store();
  // After `Store`, so that the preset gets the hero as it was built anew.
  New<UserPresetUseCase>()->Set(1, _hero, _user);
}
