#pragma once
#include "domain/cloud/api/EnvApi.h"

class AscendUseCase;
class DataRewardItem;
class UserCharacterModel;
class UserDataModel;

/// One ascension, as it is offered at a stage: what it pays, and the doing of it.
///
/// It is whole or hasn't happened. The field is halted first; then the run is reset, the rewards are granted and the
/// device's save is written without a wait in between, so that no other save can catch it halfway.
class Ascension : public Object {
public:
  Ascension(Ref<UserDataModel> user, Ref<UserCharacterModel> hero, int32_t currentStage);

  static bool HasStatusPoints();
  static int32_t StatusPointItem();

  const Ref<AscendUseCase>& UseCase() const { return _useCase; }
  int32_t CurrentStage() const { return _currentStage; }
  int32_t LastAscendStage() const { return _beforeLastAscendStage; }
  // What it pays, whatever bonus begins or ends from now on.
  int32_t Points() const { return _points; }
  int32_t StatusPoints() const { return _statusPoints; }

  /// False after a failure: the player has been told, and is on the way to the title.
  Task<bool> PerformAsync();
  /// Afterwards: shows the rewards, and leaves for the boss rush.
  Task<> MoveToBossRushAsync();

private:
  Task<> HaltFieldAsync();
  void KeepHeroSnapshot() const;
  void CollectRewards();
  void ResetRun() const;
  Task<> GiveUpAsync(std::string message);

  Ref<UserDataModel> _user;
  Ref<UserCharacterModel> _hero;
  Ref<AscendUseCase> _useCase;
  List<Ref<DataRewardItem>> _rewardList;
  int32_t _currentStage, _lastWorld, _lastStage, _beforeLastAscendStage, _points, _statusPoints;
  int64_t _oldLastAscendTime;
};
