/*
 * Makes the handler for one event pass, chosen by the pass's type, which turns battle events into
 * points on the pass's model. `Get` builds and initialises it; `Start` then calls the kind's
 * `Watch`, which subscribes through `On`, so that an event counts only while the pass is active.
 * Some kinds add points for each event, others raise the total to a level or a stage record, and
 * one drops treasures instead.
 */
#include "battle/missions/EventPassHandler.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/missions/BossDeaths.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/mission/DataEventPass.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "domain/userdata/mission/UserEventPassUseCase.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/core/Random.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/MissionEnums.h"
#include "master/item/DropMaster.h"
#include "master/mission/EventPassMaster.h"
#include "master/mission/EventPassRewardMaster.h"
#include "master/stage/WorldMaster.h"

namespace {
/// The boss rush only repeats what the player has done before: it earns nothing but kills.
bool IsEarningClear(const DataWorld& world) {
  return !BattleManager::Instance()->IsBossRushMode() && world.IsNormalSurvivorStage();
}

bool IsEarningBoss(const Handle<GoCharacterBase>& enemy) {
  return !BattleManager::Instance()->IsBossRushMode() && IsLadderBoss(enemy);
}

class EventPassHandlerAscend : public EventPassHandler {
  void Watch() override {
    // The rate itself depends on the stage, and is then multiplied by it: a rate of 0.1 at stage
    // 250 earns 25 points.
    On(BattleManager::Instance()->OnAscend(),
       [this](int32_t stage) { Earn(RoundEven(DataEventPass::GetAscendBonusRate(stage) * float(stage))); });
  }
};

class EventPassHandlerMonsterKill : public EventPassHandler {
  void Watch() override {
    // Added to the model without the write-back that `Earn` does; `UpdateRepository` has to be
    // called for it later.
    On(BattleManager::Instance()->EnemyManager()->OnEnemyDieBefore(), [this](auto&) { Model()->Add(1); });
  }
};

class EventPassHanderStageClear : public EventPassHandler {
  void Watch() override {
    auto& battle = *BattleManager::Instance();
    auto points = New<DataUnionLevelTable>(GlobalConfigMaster::GetInt(E_GlobalConfig::EventWorldPointTable), 0);
    On(battle.OnBattleClear(), [this, points, world = battle.SceneParam()->DataWorld] {
      // Without a valid table a clear earns 1 point. With one it earns the level found for the
      // world, but at least 1, so a level of 0 still pays.
      if (IsEarningClear(*world)) Earn(points->IsValid() ? std::max(1, points->GetLevel(world->World())) : 1);
    });
  }
};

class EventPassHandlerFusion : public EventPassHandler {
  void Watch() override {
    On(BattleManager::Instance()->OnEquipFusion(), [this](int32_t count) { Earn(count); });
  }
};

class EventPassHandlerBossKill : public EventPassHandler {
  void Watch() override {
    On(BattleManager::Instance()->EnemyManager()->OnEnemyDieBefore(), [this](auto& enemy) {
      if (!IsEarningBoss(enemy)) return;
      Model()->Add(DataEventPass::GetBossKillPoint(BattleManager::Instance()->DataWorld()->CurrentStage()));
    });
  }
};

/// Earns nothing itself: bosses drop treasures that hold the pass's item.
class EventPassHandlerBossDrop : public EventPassHandler {
  void Watch() override {
    On(BattleManager::Instance()->EnemyManager()->OnEnemyDieBefore(), [this](auto& enemy) {
      if (IsEarningBoss(enemy)) Drop(enemy->Position());
    });
  }

  void Drop(Vec3 position) const {
    auto& battle = *BattleManager::Instance();
    // Sorting a copy leaves the group's own list in its order.
    auto rows = DropMaster::By<&DropMaster::GroupKey>(Model()->Data()->Master()->Param1).Copy();
    rows.SortBy([](auto& row) { return row->Stage; });
    // After the sort this finds the nearest row above the world, so `Stage` is an exclusive upper
    // bound: with rows at 10 and 20, world 10 takes the row at 20, and world 20 drops nothing.
    auto drop = rows.Find([&](auto& row) { return row->Stage > battle.DataWorld()->World(); });
    if (!drop) return;

    int32_t count = 0;
    for (int32_t roll = 0; roll < drop->TreasureCountMax; ++roll) count += Random::Shared().Chance(drop->DropProb);
    // The minimum is applied after the rolls: with a maximum of 3, a minimum of 1 and no lucky
    // roll, one treasure still drops.
    count = std::max(count, drop->TreasureCountMin);
    if (count < 1 || drop->TreasureGroupId == 0) return;
    for (auto& treasure : TreasureGenerateSystem::GenerateByGroupId(drop->TreasureGroupId, count)) {
      battle.FieldDrop()->DropTreasureAsync(position, treasure).Forget();
    }
  }
};

class EventPassHandlerUserLevel : public EventPassHandler {
  void Watch() override {
    auto& user = *BattleManager::Instance()->SceneParam()->UserModel;
    // Levels gained before this moment raise no event here, so the present level is credited
    // first.
    RaiseTo(user.Level());
    On(user.OnLevelUp(), [this](int32_t level) { RaiseTo(level); });
  }
};

class EventPassHanderStageTarget : public EventPassHandler {
  void Watch() override {
    RaiseTo(BattleManager::Instance()->SceneParam()->UserModel->BestRecordStageTotal());
    On(BattleManager::Instance()->OnBattleClear(), [this] {
      auto& world = *BattleManager::Instance()->SceneParam()->DataWorld;
      // The stage is a total and not an addition, so clearing one below the record changes
      // nothing.
      if (IsEarningClear(world)) RaiseTo(world.CurrentStage());
    });
  }
};

Ref<EventPassHandler> MakeEventPassHandler(E_EventPassType type) {
  switch (type) {
    case E_EventPassType::Ascend: return New<EventPassHandlerAscend>();
    case E_EventPassType::MonsterKill: return New<EventPassHandlerMonsterKill>();
    case E_EventPassType::StageClear: return New<EventPassHanderStageClear>();
    case E_EventPassType::Fusion: return New<EventPassHandlerFusion>();
    case E_EventPassType::BossKill: return New<EventPassHandlerBossKill>();
    case E_EventPassType::BossDrop: return New<EventPassHandlerBossDrop>();
    case E_EventPassType::UserLevel: return New<EventPassHandlerUserLevel>();
    case E_EventPassType::StageTarget: return New<EventPassHanderStageTarget>();
  }
  return nullptr;
}
}  // namespace

Ref<EventPassHandler> EventPassHandler::Get(const Ref<UserEventPassModel>& model) {
  auto handler = MakeEventPassHandler(model->Data()->EventPassType());
  if (handler) handler->Initialize(model);
  return handler;
}

void EventPassHandler::Initialize(Ref<UserEventPassModel> model) {
  _model = std::move(model);
  _useCase = New<UserEventPassUseCase>();
}

bool EventPassHandler::IsReady() const { return _model->Data()->IsReady(App::Ntp()->UnixTimeMs()); }

// Looks at the last step alone, so the steps must stand in rising order of `NeedPoint`: with steps
// at 10, 50 and 100, 99 points are not enough and 100 are.
bool EventPassHandler::IsComplete() const {
  auto& steps = _model->Data()->RewardMasters();
  return steps.empty() || _model->Point() >= steps.Last()->NeedPoint;
}

bool EventPassHandler::IsLimited() const { return _model->Data()->End() > 0; }

void EventPassHandler::Start() {
  // The old subscriptions must go before `Watch` adds new ones, or a second start would count each
  // event twice.
  _dispose.Dispose();
  Watch();
}

void EventPassHandler::UpdateRepository() const { _useCase->Update(_model); }

void EventPassHandler::Earn(int32_t points) const {
  _model->Add(points);
  UpdateRepository();
}

// Never lowers the total, and skips the write when nothing changes: at 30 points, 20 and 30 do
// nothing, while 35 is set and written back.
void EventPassHandler::RaiseTo(int32_t points) const {
  if (_model->Point() >= points) return;
  _model->Set(points);
  UpdateRepository();
}
