#include "ui/modes/dungeon/FastClear.h"

#include "base/App.h"
#include "base/time/ProjectUtilTime.h"
#include "battle/root/BattleManager.h"
#include "domain/data/drop/DataRandomRule.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/wave/DataStageWaveGroup.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/stage/StageWaveMaster.h"
#include "master/text/Localize.h"
#include "ui/main/PanelManager.h"

Ref<UserItemModel> FastClear::Item() {
  return New<UserItemUseCase>()->GetModel(GlobalConfigMaster::GetInt(E_GlobalConfig::FastClearItemId, 13));
}

bool FastClear::CheckNetwork() {
  if (ProjectUtil::IsNetworkable()) return true;
  PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC).Forget();
  return false;
}

FastClear::FastClear(const Ref<WorldMaster>& world, const Ref<DataDungeonBattle>& level) {
  auto user = PlaySession::CurrentUser();
  _world = level ? New<DataWorld>(world, user->LastWorld(), user->LastStageIndex(), level)
                 : New<DataWorld>(world, user->LastWorld(), user->LastStageIndex());

  // The world has drawn one of its stages by chance.
  DataStageRoomBattle& room = *_world->DataStageBattle();
  auto waves = New<DataStageWaveGroup>(world->World, StageWaveMaster::GetList().Where([&](auto& row) {
    return row->Key == room.Master()->StageWaveKey;
  }));
  waves->Initialize(room);
  for (auto& wave : waves->Waves()) {
    for (auto& enemy : wave->Enemies()) {
      if (enemy->IsReinforce()) ++_reinforcements;
      if (enemy->Grade() == E_EnemyGrade::Boss) ++_bosses;
    }
  }
}

FastClear::Rewards FastClear::RollDungeon() {
  AddTreasures(_world->Master()->ReinforceTreasureGroupKey, _reinforcements);
  AddDrops(_world->Drop(), _bosses - 1);
  AddChest(_world->Master()->BossTreasureGroupKey, "BossTreasure");
  return Finish();
}

FastClear::Rewards FastClear::RollFarming() {
  AddTreasures(_world->Master()->ReinforceTreasureGroupKey, _reinforcements);
  for (int32_t boss = 1; boss < _bosses; ++boss)
    AddChest(_world->Master()->BaseTreasureGroupKey, "FarmingDungeonTreasure");
  AddDrops(_world->Drop(), _bosses - 1);
  AddChest(_world->Master()->BossTreasureGroupKey, "FarmingDungeonBoss");
  return Finish();
}

void FastClear::AddTreasures(int32_t group, int32_t count) {
  for (int32_t i = 0; i < count; ++i) {
    if (auto treasure = TreasureGenerateSystem::GenerateByGroupId(group, nullptr)) _treasures.Add(treasure);
  }
}

void FastClear::AddChest(int32_t group, const std::string& rule) {
  AddTreasures(group, New<DataRandomRule>(rule)->ChoiceCount(_world->Master()->BossTreasureMin,
                                                             _world->Master()->BossTreasureMax));
}

void FastClear::AddDrops(const Ref<DataDrop>& drop, int32_t count) {
  for (int32_t i = 0; drop && i < count; ++i) {
    auto [treasures, items] = drop->Drop();
    _treasures.AddRange(treasures);
    _items.AddRange(items);
  }
}

FastClear::Rewards FastClear::Finish() {
  AddDrops(_world->LastDrop(), 1);
  Rewards rewards = ModeRewards::OfTreasures(_treasures);
  rewards.AddRange(_items);
  return rewards;
}

Task<> FastClear::SettleAsync(Rewards rewards, E_LogEvent event, E_Localize title) {
  if (!co_await New<PayUseCase>(PlaySession::CurrentUser(), false)->PayItemAsync(Item()->ItemId(), 1)) co_return;
  ModeRewards::Grant(rewards);
  if (auto& battle = BattleManager::Instance()) battle->SendFastClear(_world);
  auto log = New<UserLogUseCase>();
  log->GetItem(event, rewards);
  log->UseItem(E_LogEvent::UseFastDungeon, 1, Item());

  co_await IBattleProgress::Current().SaveToCloud();
  co_await PanelManager::Instance()->ShowRewardMulti(rewards, Localize::Get(title), false);
}
