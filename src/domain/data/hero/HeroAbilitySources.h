#pragma once
#include "engine/core/List.h"

class DataCharacterAbility;

/// The abilities that a hero has neither by itself nor from what it carries, by where they come from. A null list
/// counts as empty.
struct HeroAbilitySources {
  using Abilities = List<Ref<DataCharacterAbility>>;

  Abilities AllHeroes = nullptr;  ///< What each owned hero and pet gives to all heroes.
  Abilities Laboratory = nullptr, Account = nullptr, Varkel = nullptr, Buffs = nullptr, AscendStatus = nullptr;
  Abilities RandomPicks = nullptr, SpecialPicks = nullptr;  ///< Of this run.
};
