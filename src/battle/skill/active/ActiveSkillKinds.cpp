/*
 * Builds the table of skill types and their players once, at the first call, and shares it.
 */
#include "battle/skill/active/ActiveSkillKinds.h"

const ActiveSkillKinds& AllActiveSkillKinds() {
  static const ActiveSkillKinds all = [] {
    ActiveSkillKinds kinds;
    AddSingleCastPlayers(kinds);
    AddHoldPlayers(kinds);
    AddMovingPlayers(kinds);
    AddSummonPlayers(kinds);
    return kinds;
  }();
  return all;
}
