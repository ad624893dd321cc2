#pragma once
#include <map>

#include "engine/core/Object.h"

enum class E_EquipSlot : int32_t;
class DataCharacterHero;
class UserEquipModel;

/// Tries pieces of gear on a copy of the hero in play, each in the same slot: all that the hero is and has counts as it
/// does in the fight.
class GearTrial : public Object {
public:
  explicit GearTrial(E_EquipSlot slot);

  /// By how many percent the hero would have more of what the piece is worn for than with the worn one. Where that is
  /// attack, it is damage in a second, as if all kinds of weapons hit alike.
  int32_t Gain(UserEquipModel& piece);
  /// The same if the piece had this level.
  int32_t Gain(UserEquipModel& piece, int32_t level);
  /// Whether the player has a piece that is worth more coins than the worn one of this level: it brings a gain now, and
  /// would also if both had the same level.
  bool FindsBetter(int32_t level);

private:
  E_EquipSlot _slot;
  Ref<DataCharacterHero> _asIs, _trying;
  std::map<uint32_t, int32_t> _gains;  // by uid
};
