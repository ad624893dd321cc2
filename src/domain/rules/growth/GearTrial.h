#pragma once
#include <optional>

#include "engine/core/Object.h"

class DataCharacterHero;
class DataEquip;

/// Tries gear on a copy of the hero in play: all that the hero is and has counts as it does in the fight.
class GearTrial : public Object {
public:
  GearTrial();
  /// By how many percent the hero would have more of what the piece is worn for than with the one in its place: health,
  /// or the damage that a lone boss takes. With a level, if the piece had that one.
  int32_t Gain(const Ref<DataEquip>& piece, std::optional<int32_t> level = {}) const;
  /// Weapons of different kinds are told apart only roughly: who changed for a hundredth would find the old one called
  /// stronger next.
  bool IsGain(const Ref<DataEquip>& piece, std::optional<int32_t> level = {}) const;

private:
  Ref<DataCharacterHero> _asIs, _trying;
};
