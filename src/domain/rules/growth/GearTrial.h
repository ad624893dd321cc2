#pragma once
#include <optional>

#include "engine/core/Object.h"

class DataCharacterHero;
class DataEquip;

/// Tries gear on a copy of the hero in play: all that the hero is and has counts as it does in the fight. Whatever
/// calls a piece better or stronger goes by this.
class GearTrial : public Object {
public:
  GearTrial();
  /// By how many percent the hero would be stronger than with the one in its place: by the damage that a lone boss
  /// takes, times health. With a level, if the piece had that one.
  int32_t Gain(const Ref<DataEquip>& piece, std::optional<int32_t> level = {}) const;
  bool IsGain(const Ref<DataEquip>& piece) const { return Gain(piece) > 0; }

private:
  Ref<DataCharacterHero> _asIs, _trying;
};
