#pragma once
#include <utility>
#include <vector>

#include "engine/core/List.h"
#include "engine/core/Task.h"

enum class E_UnionTable : int32_t;
struct AscendRewardMaster;
class DataRewardItem;
class DataWorld;
class UserCharacterModel;
class UserDataModel;

/// What one ascension pays. Stages are counted through all worlds. A step is earned every `AscendClearCheckCount`
/// stages after the last ascension, and pays by the last reward row that lies between that ascension and the step.
/// Functions with a stage tell of that step alone, those without of all steps.
class AscendUseCase : public Object {
public:
  AscendUseCase(int32_t currentStage, int32_t lastAscend);

  List<Ref<DataRewardItem>> GetRewardItems(int32_t currentStage) const;
  List<Ref<DataRewardItem>> GetRewardItems() const;
  /// Added up.
  List<Ref<DataRewardItem>> GetRewardItemsForDisplay() const;
  /// Null where no row has been reached.
  Ref<AscendRewardMaster> GetLastRewardMaster() const;

  int32_t GetNextRewardStage() const;
  /// The steps between which the player stands.
  std::pair<int32_t, int32_t> GetRewardArea() const;

  int32_t GetTreasureCount(int32_t currentStage) const;
  int32_t GetTreasureCount() const;
  /// With the bonuses of the server's event and of the account.
  int32_t GetAscendPoint(int32_t currentStage, E_UnionTable unionTable) const;
  int32_t GetAscendPoint() const;
  int32_t GetAscendStatusPoint() const;

  /// The stage to which the player goes back.
  static Ref<DataWorld> GetAscendStageData(int32_t lastWorld, int32_t lastStage);
  /// Grants, logs and saves. What event passes gave by themselves is added to `rewards`, to be shown with them.
  static Task<> RewardProcess(int32_t executeStage, List<Ref<DataRewardItem>> rewards, Ref<UserDataModel> user,
                              Ref<UserCharacterModel> characterModel);
  /// The first reward alone, then each kind of treasure, then the rest.
  static Task<> ShowRewardAnimation(List<Ref<DataRewardItem>> rewards);

private:
  std::vector<int32_t> Steps() const;
  Ref<AscendRewardMaster> RowOf(int32_t stage) const;
  int32_t SumOfPoints(E_UnionTable unionTable) const;

  int32_t _current, _lastAscend;
  List<Ref<AscendRewardMaster>> _masters;
};
