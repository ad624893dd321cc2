/*
 * Measures whether moving out of a marked area spares the hero, by counting hits over a fixed
 * stretch of field time. The first tests compare a hero left to itself with one helped by a
 * simulated player or a summoned companion. The later ones place or steer the hero around a single
 * mark, asking the guide manager which ground is covered. Fighters in the long bouts are set not
 * to die, so a bout isn't cut short and the counts stay comparable.
 */
#include <gtest/gtest.h>

#include "battle/Field.h"
#include "battle/ai/MindField.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/view/WarningAttackGuideManager.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/core/Format.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/widgets/Text.h"
#include "master/hero/HeroActiveSkillMaster.h"
#include "master/text/Localize.h"
#include "tools/field/Dodger.h"

namespace {
/// The great blows of this boss that hit a hero who fights by itself, while the player does this much for it.
int32_t GreatBlowsTaken(const char* boss, std::optional<Dodger> player) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  hero->Status()->SetNoDieMode();
  auto enemy = field.Spawn(boss, hero->Position() + Forward * 3.0f);
  enemy->Status()->SetNoDieMode();
  int32_t blows = 0;
  hero->OnCollisionDamage().Subscribe(hero.get(), [&](ICollisionAttacker& attacker) {
    auto missile = dynamic_cast<GoMissileBase*>(&attacker);
    // The cast gives null for an attacker that isn't a missile, and the condition then adds 0. Of
    // the missiles, only those with a warning time count as great blows.
    blows += missile && missile->Data()->Master()->WarningTime > 0;
  });
  for (const double end = Time::Now() + 26; Time::Now() < end; field.Step()) {
    // The player acts before the frame is stepped, so its input is there for that same frame.
    if (player) player->Look();
  }
  return blows;
}

/// What hits the hero within 22 s, while somebody called by this skill stands by; 0 for nobody.
int32_t BlowsTaken(const char* boss, int32_t skill) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  hero->Status()->SetNoDieMode();
  field.Spawn(boss, hero->Position() + Forward * 3.0f)->Status()->SetNoDieMode();
  int32_t blows = 0;
  hero->OnCollisionDamage().Subscribe(hero.get(), [&](ICollisionAttacker&) { ++blows; });
  field.Play(2);
  if (skill) hero->SkillAsync(New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(skill), 1)).Forget();
  field.Play(22);
  return blows;
}
}  // namespace

TEST(Dodging, NobodyIsSparedByAGuardianAlone) {
  constexpr int32_t clayGuardian = 201;
  // A companion may draw some blows, but at least a third of what the hero takes alone must still
  // reach it.
  for (const char* boss : {"GoblinBrute", "Ogre", "SlimeKing"})
    EXPECT_GE(BlowsTaken(boss, clayGuardian), BlowsTaken(boss, 0) / 3) << boss;
}

TEST(Dodging, WhoWalksOrDashesOutOfABossesGreatBlowsIsSpared) {
  for (const char* boss : {"GoblinBrute", "HollowTreant", "Ogre"}) {
    const int32_t taken = GreatBlowsTaken(boss, std::nullopt);
    // The bound below means little unless the boss lands enough blows. The division is whole: for
    // 3 to 5 blows taken alone, one may still hit a hero who dodges.
    EXPECT_GE(taken, 3) << boss;
    for (auto way : {Dodger::Way::Walk, Dodger::Way::Dash})
      EXPECT_LE(GreatBlowsTaken(boss, Dodger(way)), taken / 3) << boss << ' ' << int32_t(way);
  }
}

TEST(Dodging, ABlowHurtsOnlyWhoStandsInItsMark) {
  for (const char* blow : {"Enemy_Smash", "Enemy_Hit_Giant", "Enemy_Roots"}) {
    for (auto [beyondTheLine, isHit] : {std::pair{-0.1f, true}, {0.1f, false}}) {
      MindField field;
      auto enemy = field.Put("Goblin", {0, 0, 6});
      auto shots = New<DataMissileScript>(blow);
      field.Run(field->MissileManager()->PreloadAsync(shots->Scripts()));
      enemy->SetTarget(field.Hero());
      enemy->ShootMissile(shots, enemy->Position() + Up, nullptr);
      field.PlayUntil([&] { return MindField::Guides() > 0; }, 2);
      // The height is dropped, so the search for the edge runs along the ground.
      const Vec3 middle = MindField::All<WarningAttackGuideBase>().front()->GetNode().Position() * Vec3(1, 0, 1);
      // Walks out from the middle in steps of 0.01 until no guide covers the point. The hero is
      // then put 0.1 inside or outside that edge, which finds the true reach of a mark whatever
      // its shape.
      float reach = 0;
      while (!field->WaringGuide()->Covering(middle + Right * reach, 0).empty()) reach += 0.01f;
      field.Hero()->GetNode().SetPosition(middle + Right * (reach + beyondTheLine));
      field.Play(1.1);
      EXPECT_EQ(field.HitsOnHero > 0, isHit) << blow << ' ' << beyondTheLine;
    }
  }
}

TEST(Dodging, TheHeroStaysWhereThePlayerHasSentItUntilTheBlowHasFallenAndTellsOfItsEscape) {
  // One tap sends the hero walking and a second, a tenth of a second later, makes it dash. Both
  // must lead out of the mark.
  for (int32_t taps : {1, 2}) {
    SCOPED_TRACE(taps);
    Field field{{.waves = false, .overlay = true}};
    auto hero = field.Hero();
    auto boss = field.Spawn("GoblinBrute", hero->Position() + Forward * 2.0f);
    for (auto& character : {Handle<GoCharacterBase>(hero), Handle<GoCharacterBase>(boss)})
      character->Status()->SetNoDieMode();
    const auto isMarked = [&](Vec3 place) { return !field->WaringGuide()->Covering(place, 0).empty(); };
    field.PlayUntil([&] { return isMarked(hero->Position()); }, 20);
    // The goal lies 2.5 further from the boss than the hero stands, straight away from it.
    const Vec3 left = hero->Position(), goal = left + Normalize(left - boss->Position()) * 2.5f;
    for (int32_t tap = 0; tap < taps; ++tap) {
      Pointer::Tap(Vec2(field->Util()->WorldToUIPosition(goal)));
      field.Play(0.1);
    }
    field.PlayUntil([&] { return !isMarked(hero->Position()); }, 1);
    // The old place stays marked until the blow has fallen. Until then each frame checks that the
    // hero hasn't stepped back in to fight.
    for (; isMarked(left); field.Step()) EXPECT_FALSE(isMarked(hero->Position()));
    field.Play(0.2);
    const auto texts = MindField::All<Text>();
    EXPECT_TRUE(std::ranges::any_of(texts, [](auto& text) { return text->GetText() == Localize::Get("DodgeText"); }));
    // Once the danger is over the hero has to go back within reach of the boss by itself.
    field.PlayUntil([&] { return hero->IsAttackRange(boss, 0); }, 4);
  }
}
