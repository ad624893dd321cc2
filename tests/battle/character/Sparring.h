/*
 * Sets up a controlled fight for battle tests: a field where the hero neither thinks nor collides,
 * goblins with fixed health and attack, time effects built from a bare row, and a blow dealt by
 * hand. A test makes the field, spawns a dummy at an offset from the hero, then applies an effect
 * or a blow and compares health or stats. Rows are copied or made anew for the call, so changes
 * through a callback don't reach the loaded master data.
 */
#pragma once
#include <gtest/gtest.h>

#include "battle/Battle.h"
#include "battle/Field.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/ICollisionAttacker.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/TestRows.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/ui/widgets/Effect.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/AttackEnums.h"
#include "master/stage/EnemyMaster.h"

/// An attacker whose hits the test deals.
struct TestBlow : ICollisionAttacker {
  TestBlow(int64_t attack, E_DamageType type = E_DamageType::Missile)
      : Param(New<DamageParameter>(type, attack, nullptr)) {}

  bool IsTargetTag(std::string_view) const override { return true; }
  Ref<DamageParameter> DamageParam() const override { return Param; }
  Node& AttackerNode() const override { return *Place; }
  int32_t KnockBackPower() const override { return Push; }
  std::string_view KeyForDamageTimeCheck() const override { return Key; }
  int32_t HashCode() const override { return Place->InstanceId(); }
  float IgnoreHitTimeByHashCode() const override { return 0.1f; }
  bool IsCheckEvasion() const override { return true; }
  void OnHitConfirm(GoCharacterBase&, int64_t damage) override { Confirmed.push_back(damage); }

  /// What the victim has lost by it.
  int64_t Hit(const Handle<GoCharacterBase>& victim) {
    // Health is read on both sides of the call, so only a loss that takes effect before the event
    // returns is counted. A blow that a shield swallows gives 0.
    int64_t before = victim->CurrentHp();
    victim->OnCollisionDamageEvent(*this);
    return before - victim->CurrentHp();
  }

  Ref<DamageParameter> Param;
  Ref<Node> Place = Node::Make("blow");
  std::string Key;
  int32_t Push = 0;
  std::vector<int64_t> Confirmed;
};

/// An empty field on which the hero stands still, and monsters of 1000 HP that do nothing.
struct Sparring : Field {
  explicit Sparring(bool overlay = false) : Field({.waves = false, .overlay = overlay}) {
    Run(Hero()->SetAI("None"));
    Hero()->StopLogic();
    Hero()->CollisionDeActivate();
  }

  Handle<GoCharacterEnemy> Dummy(Vec3 fromHero = {0, 0, 4}, const std::function<void(EnemyMaster&)>& change = {}) {
    auto row = New<EnemyMaster>(*EnemyMaster::Get("Goblin"));
    // Equal bounds leave no spread between minimum and maximum, so tests can name exact results.
    row->HpMin = row->HpMax = 1000;
    row->AttackMin = row->AttackMax = 1005;
    row->DamgeStopResist = row->KnockbackResist = 0;
    row->AI = "none";
    // The callback runs after the defaults and before the enemy is created, so it can override any
    // of them.
    if (change) change(*row);
    return Run(Battle().EnemyManager()->CreateEnemy(New<DataCharacterEnemy>(row, 1), Hero()->Position() + fromHero));
  }

  static Ref<DataTimeEffect> Effect(const std::string& type, int32_t value, float seconds,
                                    const std::function<void(TimeEffectMaster&)>& change = {}) {
    auto row = New<TimeEffectMaster>();
    row->SkillId = row->SkillType = type;
    row->Prob = row->ProbForBoss = 1000;
    row->SkillValue = value;
    row->Time = seconds;
    if (change) change(*row);
    return New<DataTimeEffect>(row, 1, nullptr, 0);
  }
};
