#pragma once
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "master/stage/WorldMaster.h"
#include "ui/modes/ModeRewards.h"

enum class E_Localize : int32_t;

/// One run of a mode's world without its battle.
class FastClear : public Object {
public:
  using Rewards = ModeRewards::Rewards;

  /// The player's stock of what each costs, besides the mode's own entry.
  static Ref<UserItemModel> Item();
  /// Tells the player where it isn't.
  static bool CheckNetwork();

  /// `level` is that of a dungeon.
  explicit FastClear(const Ref<WorldMaster>& world, const Ref<DataDungeonBattle>& level = nullptr);

  /// What the stage's enemies would have dropped.
  Rewards Roll() const;
  /// Takes the item, grants, saves, and ends when the rewards have been shown.
  Task<> SettleAsync(Rewards rewards, E_LogEvent event, E_Localize title);

private:
  Ref<DataWorld> _world;
};
