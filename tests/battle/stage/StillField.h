/*
 * Gives battle tests a field on which the hero doesn't disturb what is measured. The constructor
 * takes its AI and logic away, makes it invincible and plays a moment, so a test starts from a
 * settled field; LetHeroFight gives the AI back. The other helpers look their managers up through
 * Battle() at each call.
 */
#pragma once
#include <gtest/gtest.h>

#include "battle/Battle.h"
#include "battle/Field.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/StageWaveManager.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"

/// A field whose hero stands where it is put, harms nobody and can't be harmed.
class StillField : public Field {
public:
  // Passing {} isn't the same as passing nothing: the default argument turns the waves off, while
  // {} keeps what Options itself sets.
  explicit StillField(Options options = {.waves = false}) : Field(std::move(options)) {
    Run(Hero()->SetAI("None"));
    Hero()->StopLogic();
    Hero()->SetInvincibilityMode(true);
    Play(0.1);
  }

  void LetHeroFight() {
    Run(Hero()->SetAI("Player/HeroTest"));
    Hero()->AttackMode(true);
  }

  EnemyManager& Enemies() const { return *Battle().EnemyManager(); }
  FieldDropManager& Drops() const { return *Battle().FieldDrop(); }
  StageWaveManager& Waves() const { return *Battle().Stage()->WaveManager(); }

  Ref<DataCharacterEnemy> Monster(const std::string& key) const {
    return Battle().DataWorld()->DataStageBattle()->GetMonster(key, 1);
  }
  /// One without a mind.
  Handle<GoCharacterEnemy> Dummy(Ref<DataCharacterEnemy> data, Vec3 position) {
    return Run(Enemies().CreateEnemy(std::move(data), position));
  }
  Handle<GoCharacterEnemy> Dummy(const std::string& key, Vec3 position) { return Dummy(Monster(key), position); }

  // Takes the whole current health by force, which also fells the hero that the constructor has
  // made invincible.
  static void Kill(const Handle<GoCharacterBase>& character) {
    character->Status()->ApplyEndurance(-1);  // or a boss's guard would keep it up
    character->ForceDamage(character->CurrentHp(), {}, false, false);
  }

  /// How often the stream has sent, from now on.
  template <class... A>
  std::shared_ptr<int32_t> Count(Observable<A...>& stream) {
    // Shared by the subscriber and the caller, so neither has to outlive the other.
    auto count = std::make_shared<int32_t>(0);
    stream.Subscribe(&Battle(), [count](A...) { ++*count; });
    return count;
  }
};
