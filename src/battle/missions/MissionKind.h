#pragma once
#include "battle/missions/MissionHandler.h"

enum class E_Contents : int32_t;
enum class E_Mission : int32_t;
class BattleManager;
class DataMission;
class DataWorld;
class UserCharacterModel;
class UserDataModel;

/// What the kinds of mission handlers are written with.
class MissionKind : public MissionHandler {
public:
  bool IsReady() const override;

protected:
  /// `needs` is the content without which the mission is hidden.
  explicit MissionKind(std::optional<E_Contents> needs = {}) : _needs(needs) {}

  static BattleManager& Fight();
  static const Ref<DataWorld>& SceneWorld();
  static UserDataModel& User();
  static UserCharacterModel& Hero();

  const DataMission& Data() const;
  int32_t Current() const;
  int32_t Target() const;
  int32_t Param() const;

  /// Hears the stream while the mission is active.
  template <class... Values, class Step>
  void On(Observable<Values...>& stream, Step step) {
    _dispose.Add(stream.Subscribe([this, step](Values... values) {
      if (IsActive()) step(values...);
    }));
  }
  template <class... Values>
  void CountEach(Observable<Values...>& stream) {
    On(stream, [this](auto&&...) { Count(); });
  }
  void SumUp(Observable<int32_t>& amounts);

  // These write back at once.
  void Count(int64_t amount = 1) const;
  void Reach(int32_t value) const;
  /// Unless the count is higher.
  void RaiseTo(int32_t value) const;
  /// For what happens all the time: the count waits for the next save.
  void CountHeld(int64_t amount = 1) const;

private:
  std::optional<E_Contents> _needs;
};

// Each answers null for the kinds of the others.
Ref<MissionHandler> MakeFightMissionHandler(E_Mission mission);
Ref<MissionHandler> MakeModeMissionHandler(E_Mission mission, int32_t param);
Ref<MissionHandler> MakeGrowthMissionHandler(E_Mission mission);
Ref<MissionHandler> MakeSpendingMissionHandler(E_Mission mission);
