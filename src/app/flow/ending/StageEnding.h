#pragma once
#include "app/flow/FlowPart.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/reward/BattleOutcome.h"

class DataCharacterEnemy;
class GoCharacterBase;

/// What a clear, a defeat and the results of the modes have in common.
class StageEnding : public FlowPart {
public:
  using FlowPart::FlowPart;

protected:
  static Rewards Joined(const Rewards& first, const Rewards& second);
  /// Grants what the battle has brought: from then on nothing of it is owed. Without a save.
  void Pay(const Rewards& rewards) const;
  int32_t Kills() const;
  /// The one who has to fall, and not the reaper; null where it isn't on the field.
  Handle<GoCharacterBase> FieldBoss() const;
  /// From 0 to 1; 1 where the boss hasn't come.
  float BossHealthLeft() const;
  /// What the boss had left when this battle began; 0 where it hasn't come.
  int64_t RaidBossHealth() const;
  /// At once, as a raid's battles have no result window. Nothing elsewhere.
  void TellRaidEnd(bool isClear) const;
  /// So that the fanfare stands alone. On the idle stage and in a rush the music goes on.
  void EndMusic() const;
  void NoteRaid(bool isClear, int64_t bossDamage) const;
  Task<> ReportRaidAsync(bool isClear, int64_t bossDamage) const;
  BattleOutcome Outcome(bool isClear) const;
  /// Stores on the device how a battle has ended, before the fanfare, with all that it has brought until then. What was
  /// found in it comes to the rewards.
  void Keep(BattleOutcome outcome, const Rewards& rewards) const;

  /// In seconds. The clock runs on while the last boss's drops are collected.
  float RemainTimeOfRush() const;

  /// Time for the fanfare and for what still flies. Cut short where the player leaves: the game may end there, and what
  /// they have won with it.
  Task<> LingerAsync(Task<> wait) const;
  Task<> WaitForDropsAsync() const;
  Task<> ShowClearAsync(Ref<DataWorld> cleared, Rewards rewards, Rewards firstRewards) const;
  Task<> ShowDefeatAsync(Rewards rewards, std::string reason) const;
  /// How near the boss was to its end, who has hurt the hero most where that was another, and what would have helped;
  /// or that the time was up. It changes while the boss still heals or burns.
  std::string ReasonOfDefeat() const;

private:
  /// The one who has to fall, once it has come; null before.
  Ref<DataCharacterEnemy> LastBoss() const;
};
