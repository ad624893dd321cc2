#pragma once
#include "engine/core/List.h"
#include "engine/core/Task.h"

class AscendUseCase;
class DataRewardItem;
class DataWorld;
class IRandom;
class UserDataModel;

/// One ascension of the player, as it is offered at a stage: what it pays, and the doing of it.
class Ascension : public Object {
public:
  explicit Ascension(int32_t currentStage);

  static bool HasStatusPoints();
  static int32_t StatusPointItem();
  /// Whether the points held pay for one of the furthest upgrades.
  static bool BuysUpgrade(const Ref<UserDataModel>& user);
  /// Those held, where they are worth a look at the stats and pay for one that helps in a fight; else 0.
  static int64_t StatusPointsToSpend();
  /// Where a run may be hard, it begins without coins: neither the boss rush pays any, nor the wait for the answer. A
  /// rush behind a run that was given up pays none either.
  static bool PaysCoins();
  /// The first stage that was never won: there the boss rush is over. Who has won them all finds what is new on hard.
  static int32_t RushEnd();
  /// However it ends, the next ascension pays for what lies beyond `RushEnd`: else it would be worth most to lose the
  /// rush on purpose, and to win stages of long ago once more.
  static void EndRush();
  /// Whether the run since the last one still waits for the player's choice of a difficulty.
  static bool AwaitsDifficulty();

  const Ref<AscendUseCase>& UseCase() const { return _useCase; }
  int32_t CurrentStage() const { return _currentStage; }
  /// Where the next run begins: never beyond `RushEnd`, or a rush that is won would lead back.
  Ref<DataWorld> RestartStage() const;
  int32_t LastAscendStage() const { return _lastAscendStage; }
  /// Whether the player still stands where it was offered.
  bool IsAt(int32_t world, int32_t stageIndex) const { return world == _lastWorld && stageIndex == _lastStage; }
  // What it pays, whatever bonus begins or ends from now on.
  int32_t Points() const { return _points; }
  int32_t StatusPoints() const { return _statusPoints; }
  /// A run that can't win the stage where its rush has ended may be given up. That pays nothing, opens nothing and
  /// counts for no mission, or to do so again and again would be the best of all works.
  bool GivesUp() const { return _points == 0 && _lastAscendStage > 0 && _currentStage <= _lastAscendStage; }

  /// Resets the run, grants and saves. Nothing is waited for before the device's save is written, so that no other save
  /// can catch it halfway. Without a source the chests are drawn unseeded.
  Task<> PerformAsync(Ref<IRandom> chests = nullptr);
  /// Afterwards: what it granted. The boss rush follows.
  const List<Ref<DataRewardItem>>& Rewards() const { return _rewards; }

private:
  static void KeepHeroSnapshot();
  void CollectRewards(const Ref<IRandom>& chests);
  void ResetRun();

  Ref<AscendUseCase> _useCase;
  List<Ref<DataRewardItem>> _rewards;
  int32_t _currentStage, _lastWorld, _lastStage, _lastAscendStage, _points, _statusPoints;
};
