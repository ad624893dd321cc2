#pragma once
#include "engine/core/Fields.h"

/// How the hero stood at one blow.
struct BattleDamageLog : Record {
  int64_t Attack = 0, AttackSkill = 0, ManaRate = 0, HpRate = 0, Damage = 0, TotalDamage = 0, Time = 0;
  float PlayTime = 0;
  FIELDS(Attack, AttackSkill, ManaRate, HpRate, Damage, TotalDamage, Time, PlayTime)
};

/// The blows of one battle.
struct BattleLogSet : Record {
  List<Ref<BattleDamageLog>> Logs;
  int32_t World = 0, Stage = 0;
  int64_t Start = 0, End = 0;
  FIELDS(Logs, World, Stage, Start, End)
};
