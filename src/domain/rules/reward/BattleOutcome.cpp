/*
 * Turns a finished battle into records, rewards and log entries, and can do so again from the
 * saved copy after a restart. The constructor and `Owe` fill that copy with plain keys and
 * numbers; `SettleOpen` loads it, rebuilds the world from the tables, runs `Record` and grants
 * what is owed. The changes to the player gather in the session's models and are stored together
 * at the end. The copy has to disappear in the same save that brings the rewards, so no other save
 * may come between the two.
 */
#include "domain/rules/reward/BattleOutcome.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/rules/pay/BattleEntry.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/challenge/UserChallengeModel.h"
#include "domain/userdata/challenge/UserChallengeUseCase.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Format.h"
#include "engine/data/DataError.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/ItemEnums.h"
#include "master/define/StageEnums.h"
#include "master/mode/DungeonBattleMaster.h"

BattleOutcome::BattleOutcome(const DataWorld& world, bool isClear, int32_t kills)
    : World(world.Master()->Key),
      Stage(world.StageIndex()),
      Dungeon(world.DungeonBattle() ? world.DungeonBattle()->Master()->Key : 0),
      IsClear(isClear),
      Kills(kills) {}

void BattleOutcome::Owe(const List<Ref<DataRewardItem>>& rewards) {
  Rewards = rewards.Select([](auto& reward) {
    auto open = New<OpenReward>();
    open->Type = int32_t(reward->ItemType());
    open->Id = reward->ItemId();
    // The seed is kept so that `SettleOpen` can build the reward from the same values again.
    open->Value = reward->ItemValue();
    open->Seed = reward->Seed();
    return open;
  });
  Note();
}

List<Ref<DataRewardItem>> BattleOutcome::Record(const Ref<DataWorld>& world) const {
  const auto user = PlaySession::CurrentUser();
  const int32_t level = world->Master()->Index;
  // Called for every kind of world, before the switch. The answer matters only at the end, where
  // it decides about the reward for a first clear.
  const bool isFirstClear = user->CheckBestStage(world, Kills, IsClear, BossHealth, TimeBonus);
  switch (world->WorldType()) {
    case E_WorldType::FarmingDungeon:
      if (IsClear) user->UpdateLastFarmingDungeon(level);
      break;
    case E_WorldType::Challenge:
      if (IsClear) {
        user->UpdateLastChallenge(world);
        auto challenges = New<UserChallengeUseCase>(user);
        auto tower = challenges->GetModel(world->GetChallengeKey());
        tower->UpdateBestStage(level);
        challenges->Update(tower);
      }
      break;
    case E_WorldType::Dungeon: user->UpdateLastDungeon(world, IsClear, Kills, BossHealth); break;
    case E_WorldType::Defence:
      user->UpdateLastDefenceDungeon(level, Kills, IsClear);
      if (user->UpdateBestDefenceScore(Score, GlobalConfigMaster::GetInt(E_GlobalConfig::DefenceSeason)))
        OpenClaim::Note(OpenClaim::DefenceScore, "new");
      // Returns at once, so the two modes that are ranked by score never pay a first-clear reward
      // here.
      return {};
    case E_WorldType::NoDieBoss:
      user->UpdateLastNoDieBossDungeon(level, Kills, IsClear);
      if (user->UpdateBestNoDieScore(Score, GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossSeason)))
        OpenClaim::Note(OpenClaim::NoDieBossScore, Format("{0} {1}", level, Kills));
      return {};
    default: break;
  }
  auto firstClear = isFirstClear ? world->FirstClearReward() : nullptr;
  return firstClear ? firstClear->Rewards() : List<Ref<DataRewardItem>>();
}

Ref<DataWorld> BattleOutcome::NextStage(const DataWorld& cleared) {
  const int32_t world = cleared.World();
  if (cleared.IsNextStage()) return New<DataWorld>(world, cleared.StageIndex() + 1, 0, true);
  // The limit is compared with the number of the world, not of the stage. After the last stage of
  // world 3 comes stage 1 of world 4, provided that the limit is at least 4 and the table has a
  // row for that world.
  const bool hasNextWorld = world < GlobalConfigMaster::GetInt(E_GlobalConfig::MaxStage) &&
                            WorldMaster::GetList().Find([&](auto& row) { return row->World == world + 1; });
  return hasNextWorld ? New<DataWorld>(world + 1, 1, 0, true) : nullptr;
}

bool BattleOutcome::FallBackToNormal() {
  const auto user = PlaySession::CurrentUser();
  // On difficulty 0 there is nothing to lower, so the answer is false. The change is made in the
  // model only; the caller has to store it.
  if (user->LastDifficulty() == 0 || GlobalConfigMaster::GetInt(E_GlobalConfig::GameOverToDifficultyZero) != 1)
    return false;
  user->SetDifficulty(0);
  return true;
}

void BattleOutcome::Drop() { SaveDataManager::Store().Delete(SaveKey()); }

void BattleOutcome::SettleOpen() {
  const auto open = Load();
  if (open->World == 0) return;
  Drop();
  // The battle has ended, so its entry must not be given back as one that was broken off.
  BattleEntry::Spend();
  const auto user = PlaySession::CurrentUser();
  const auto hero = PlaySession::CurrentHero();
  ContentsControlManager contents;
  contents.Initialize(user);
  contents.StampForDiff();
  auto rewards = open->Rewards.Select([](auto& reward) {
    return New<DataRewardItem>(reward->Id, E_ItemType(reward->Type), reward->Value, reward->Seed);
  });
  const auto world = open->FindWorld();
  if (world) {
    // Has to listen before `Record` enters the result, and is held only for this block.
    const Subscription best = user->OnSeasonBestStage().Subscribe([](auto season, auto) {
      if (season) OpenClaim::Note(OpenClaim::StageScore, std::to_string(season->Key()));
    });
    rewards.AddRange(open->Record(world));
  }
  // The first-clear rewards have joined the saved ones by now, so both kinds are granted in one
  // go. What the tables no longer contain is left out.
  New<RewardUseCase>(user, hero)->Apply(rewards.Where([](auto& reward) { return reward->IsInTables(); }));
  const int32_t number = world ? world->World() : 0;  // how long it was fought isn't known any more
  if (open->IsClear) {
    const int32_t difficulty = world ? world->Difficulty() : 0;
    New<UserLogUseCase>()->GetItem(E_LogEvent::GameClear, rewards,
                                   {number, open->Stage, difficulty, 0, open->Kills, 0});
  } else {
    New<UserLogUseCase>()->GetItem(E_LogEvent::GameOver, rewards, {number, open->Stage, 0, open->Kills});
  }
  // A world that can't be rebuilt is treated like a raid: the saved rewards are still granted, but
  // neither the next stage nor the difficulty is touched.
  const auto type = world ? world->WorldType() : E_WorldType::Raid;
  if (type == E_WorldType::Normal && open->IsClear) {
    if (auto next = NextStage(*world)) user->UpdateLastStage(next, 0);
  }
  const bool endsHard =
      type == E_WorldType::Normal || type == E_WorldType::FarmingDungeon || type == E_WorldType::Challenge;
  if (endsHard && !open->IsClear) App::FlashMemory()->DifficultyFail = FallBackToNormal();
  New<UserDataUseCase>()->Update(user);
  New<UserCharacterUseCase>()->Update(hero);
  // Makes everything above final at once. A game killed before this line finds the outcome still
  // on the device and settles it at the next start.
  New<RepositoryStoreLocal>()->UpdateWithSave();
}

/// Null where the tables have it no more, and for a raid, whose room keeps the record.
Ref<DataWorld> BattleOutcome::FindWorld() const {
  const auto row = WorldMaster::Get(World);
  if (!row || row->WorldType == "Raid") return nullptr;
  try {
    return MakeWorld(row);
  } catch (const DataError&) {
    return nullptr;
  }
}

Ref<DataWorld> BattleOutcome::MakeWorld(const Ref<WorldMaster>& row) const {
  // Only normal worlds are rebuilt from the saved stage. The others take the player's last world
  // and stage, and a dungeon also needs its level row; without that the result is null.
  if (row->WorldType == "Normal") return New<DataWorld>(row->World, Stage, row->Difficulty, false);
  const auto user = PlaySession::CurrentUser();
  if (Dungeon == 0) return New<DataWorld>(row, user->LastWorld(), user->LastStageIndex());
  const auto level = DungeonBattleMaster::Get(Dungeon);
  return level ? New<DataWorld>(row, user->LastWorld(), user->LastStageIndex(), New<DataDungeonBattle>(level))
               : nullptr;
}
