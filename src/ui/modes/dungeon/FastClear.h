#pragma once
#include <string>

#include "domain/data/drop/DataDrop.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "master/define/E_Localize.h"
#include "master/stage/WorldMaster.h"
#include "ui/modes/ModeRewards.h"

/// One run of a mode's world without its battle: what its waves would have dropped.
class FastClear : public Object {
public:
  using Rewards = ModeRewards::Rewards;

  /// The player's stock of what each costs, besides the mode's own entry.
  static Ref<UserItemModel> Item();
  /// Tells the player where it isn't.
  static bool CheckNetwork();

  /// `level` is that of a dungeon.
  explicit FastClear(const Ref<WorldMaster>& world, const Ref<DataDungeonBattle>& level = nullptr);

  /// Boxes first, then items.
  Rewards RollDungeon();
  Rewards RollFarming();
  /// Takes the item, grants, saves, and ends when the rewards have been shown.
  Task<> SettleAsync(Rewards rewards, E_LogEvent event, E_Localize title);

private:
  void AddTreasures(int32_t group, int32_t count);
  void AddChest(int32_t group, const std::string& rule);
  void AddDrops(const Ref<DataDrop>& drop, int32_t count);
  /// With the last boss's drop.
  Rewards Finish();

  Ref<DataWorld> _world;
  int32_t _reinforcements = 0, _bosses = 0;
  List<Ref<UserTreasureEntity>> _treasures;
  Rewards _items;
};
