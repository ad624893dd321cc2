#pragma once
#include <optional>
#include <string>

#include "engine/core/List.h"
#include "engine/core/Map.h"

enum class E_BattleFieldDropType : int32_t;
class DataItem;
struct BattleFieldDropMaster;

/// The pick-ups that may fall when an enemy dies, with their limits and cooldowns in this battle. What may fall goes by
/// `hpRate`, the controlled hero's share of its hit points from 0 to 1; without a hero nothing does.
class DataBattleFieldDrop : public Object {
public:
  explicit DataBattleFieldDrop(std::string key);

  const std::string& Key() const { return _key; }
  const List<Ref<BattleFieldDropMaster>>& Masters() const { return _masters; }

  /// Rolls whether anything falls.
  bool IsDropCheck(std::optional<float> hpRate) const;
  /// Draws what falls, and counts it; null where no row may.
  Ref<BattleFieldDropMaster> Drop(std::optional<float> hpRate);

  /// Null for treasures and unknown types.
  static Ref<DataItem> ConvertItem(const Ref<BattleFieldDropMaster>& master);
  /// `Heal` also for every item that is no pick-up.
  static E_BattleFieldDropType ConvertType(const Ref<DataItem>& item);
  static bool IsBattleFieldItem(const Ref<DataItem>& item);

private:
  std::string _key;
  List<Ref<BattleFieldDropMaster>> _masters;
  // By the id of the row: how often it fell, and the play time before which it may not.
  Map<int32_t, int32_t> _dicChoiceCount;
  Map<int32_t, float> _dicCoolTime;
};
