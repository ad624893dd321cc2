#pragma once
#include <optional>

#include "app/flow/ending/StageEnding.h"
#include "domain/data/world/DataWorld.h"
#include "master/mode/NoDieBossBattleMaster.h"
#include "ui/modes/league/LeagueOutcome.h"

/// Settles a battle of one of the scored modes: grants, records, tells the boards, saves, and shows the result.
class ModeResults : public StageEnding {
public:
  using StageEnding::StageEnding;

  /// Stores on the device how a battle of these modes has ended, for a game that is killed before it is settled.
  void KeepOutcome(bool isClear) const;
  Task<> DungeonResultProcess(bool isClear);
  /// Ends in the next battle, on the idle stage.
  Task<> ShowLeagueResult();
  Task<> ShowDefenceResult();
  Task<> ShowNoDieBossResult();

  /// The row of a mode's level; beyond the table, its last.
  template <class Master>
  static Ref<Master> LevelOf(const DataWorld& world) {
    Ref<Master> level = Master::Get(world.Master()->Index);
    return level ? level : Master::GetList().Last();
  }
  /// From 0 to 1. Any score fills a goal of 0.
  static float ShareOf(int64_t score, int64_t goal);
  /// The mode's panel then opens at the highest level.
  static void ForgetChosenLevel(const std::string& preference);

private:
  LeagueOutcome CountLeague() const;
  /// Nothing where the league hasn't taken it.
  Task<std::optional<LeagueOutcome>> ReportLeagueAsync();
  Rewards DungeonRewards(bool isClear) const;
  BattleOutcome DefenceResult() const;
  Rewards DefenceRewards() const;
  BattleOutcome NoDieResult() const;
  Rewards NoDieRewards() const;
  int32_t NoDieRunes(const NoDieBossBattleMaster& level) const;
};
