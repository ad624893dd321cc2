/*
 * Checks the special skills of enemies, first one by one on a goblin, then on the bosses of the
 * worlds. A table pairs each skill with its check; one test binds the skill, runs the check, kills
 * everybody and makes sure that a new goblin meets no remains. The further tests cover skills that
 * act together, the survival of bosses, the size of the guard's sign and the order of death
 * effects and victory. All times are simulated, and plays within a check add up.
 */
#include "battle/ai/MindField.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/effects/ShieldHp.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/enemy/EnemySpecialSkillHandler.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/stage/gimmicks/GoAutoRotation.h"
#include "battle/stage/gimmicks/GoChainCharacter.h"
#include "domain/TestRows.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/enemy/DataEnemySpecialSkill.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "engine/physics/Collider.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/E_EnemySpecialSkill.h"
#include "master/stage/EnemySpecialSkillMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/stage/WorldMaster.h"

namespace {
// A field with one goblin ahead of the middle. It carries no skill until Bind is called, and Bind
// may be called again for the same or another enemy.
struct SkilledGoblin : MindField {
  Handle<GoCharacterEnemy> Goblin = Put("Goblin", {0, 0, 5});

  void Bind(const std::string& skill, const Handle<GoCharacterEnemy>& enemy) {
    EnemySpecialSkillHandler::Execute(DataEnemySpecialSkill::TryCreate(skill), enemy);
  }
  // The damage still passes through the victim's own defences: with HardBones a hit of 10 costs 7.
  static void Hit(GoCharacterBase& victim, int64_t damage) {
    victim.DamageByManual(New<DamageParameter>(E_DamageType::Missile, damage, nullptr));
  }
  // Shots that come with the death itself are counted together with those of the following
  // seconds.
  size_t ShotsAfterDeath(float seconds) {
    Kill(*Goblin);
    return CountShots() + ShotsWithin(seconds);
  }
};

// The checks are plain function pointers, so they cannot capture anything and reach the battle
// through their argument. The skill is already bound to the goblin when a check starts. A skill
// may have several entries, each with a field of its own.
const std::pair<const char*, void (*)(SkilledGoblin&)> specialSkillCases[] = {
    {"SplitIntoSlimes",
     [](SkilledGoblin& f) {
       f.Kill(*f.Goblin);
       // The slimes are there at 0.3 s but stand still; their AI starts before 0.8 s.
       f.Play(0.3);
       EXPECT_EQ(f.Enemies(), 4);
       for (auto& slime : f.All<GoCharacterEnemy>())
         EXPECT_TRUE(slime->DataEnemy()->IsEventMonster() && !slime->IsStartAI());
       f.Play(0.5);
       for (auto& slime : f.All<GoCharacterEnemy>()) EXPECT_TRUE(slime->IsStartAI());
     }},
    {"Budding",
     [](SkilledGoblin& f) {
       // No time spent frozen may produce a bud. Afterwards the goblin and its four buds make
       // five.
       f.Goblin->SetFreeze(true);
       f.Play(7);
       EXPECT_EQ(f.Enemies(), 1);
       f.Goblin->SetFreeze(false);
       f.Play(40);
       EXPECT_EQ(f.Enemies(), 5);
     }},
    {"LastSpores", [](SkilledGoblin& f) { EXPECT_EQ(f.ShotsAfterDeath(1), 1); }},
    {"Volatile",
     [](SkilledGoblin& f) {
       // The blast is delayed: it comes between 1.4 and 2 s after the death, and until then a
       // guide marks it.
       EXPECT_EQ(f.ShotsAfterDeath(1.4f), 0);
       EXPECT_EQ(f.Guides(), 1);
       EXPECT_EQ(f.ShotsWithin(0.6f), 1);
     }},
    {"LivingBomb",
     [](SkilledGoblin& f) {
       // The goblin has to die next to the hero, or the blast would go off without hitting him.
       f.Goblin->GetNode().SetPosition(f.Middle + Forward);
       EXPECT_EQ(f.ShotsAfterDeath(1.9f), 0);
       EXPECT_EQ(f.ShotsWithin(1), 1);
       EXPECT_EQ(f.HitsOnHero, 1);
     }},
    {"Spellspitter",
     [](SkilledGoblin& f) {
       EXPECT_EQ(f.ShotsWithin(7), 2);
       f.Goblin->SetFreeze(true);
       EXPECT_EQ(f.ShotsWithin(7), 0);
       f.Goblin->SetFreeze(false);
       // The shot that fell due during the freeze is held back, not lost. It comes at once, and
       // only one comes however long the freeze was.
       EXPECT_EQ(f.ShotsWithin(0.1f), 1);
     }},
    {"Payback",
     [](SkilledGoblin& f) {
       f.Goblin->SetFreeze(true);
       // Hits taken while frozen must not provoke an answer. The second series is spread over 3 s
       // so that the goblin has time to react.
       for (int hit = 0; hit < 30; ++hit) f.Hit(*f.Goblin, 1);
       EXPECT_EQ(f.ShotsWithin(0.5f), 0);
       f.Goblin->SetFreeze(false);
       for (int hit = 0; hit < 30; ++hit) {
         f.Hit(*f.Goblin, 1);
         f.ShotsWithin(0.1f);
       }
       f.ShotsWithin(1.5f);
       EXPECT_EQ(f.CountShots(), 1);
     }},
    {"Vanish",
     [](SkilledGoblin& f) {
       // The moments are 4.0, 4.4, 5.3 and 5.6 s: the collider goes off soon after 4 s and is back
       // before 5.6 s.
       for (auto [seconds, touchable] : {std::pair{4.0, true}, {0.4, false}, {0.9, false}, {0.3, true}}) {
         f.Play(seconds);
         EXPECT_EQ(f.Goblin->Collider()->IsEnabled(), touchable);
       }
     }},
    {"WarCry",
     [](SkilledGoblin& f) {
       // The effect starts at about 8 s and is over by 15.1 s, before another cry could follow at
       // the same pace.
       for (auto [seconds, effects] : {std::pair{7.9, 0}, {0.2, 1}, {7, 0}}) {
         f.Play(seconds);
         EXPECT_EQ(f.Goblin->TimeEffect()->CurrentEffects().size(), effects);
       }
     }},
    {"HighGuard",
     [](SkilledGoblin& f) {
       const int64_t attack = f.Goblin->Status()->Atk();
       int64_t lost = 0;
       // Each hit is worth 10, and the guard lets more through as it ages: 3 until 10.5 s, then 5,
       // 7 and 8, and all 10 at 20.5 s. The losses are summed because the goblin is not healed in
       // between.
       for (auto [seconds, damage] : {std::pair{0.5, 3}, {10, 3}, {2, 5}, {3, 7}, {3, 8}, {2, 10}}) {
         f.Play(seconds);
         f.Hit(*f.Goblin, 10);
         lost += damage;
         EXPECT_EQ(f.Goblin->Status()->MaxHp() - f.Goblin->CurrentHp(), lost);
       }
       EXPECT_EQ(f.Goblin->Status()->Atk(), attack);
       f.Play(9);
       // Once the guard has worn off, waiting longer is punished: the attack is unchanged at 20.5
       // s and more than twenty times as high at 29.5 s.
       EXPECT_GT(f.Goblin->Status()->Atk(), 20 * attack);
     }},
    {"HighGuard",
     [](SkilledGoblin& f) {
       // Even with 7 of 10 parts held off, this hit would take three times the full health. That 1
       // point remains therefore comes from a separate rule, which still holds at 11 s and no
       // longer at 13 s.
       const int64_t mighty = 10 * f.Goblin->Status()->MaxHp();
       for (const double seconds : {0, 11}) {  // the first in the very frame in which it appears
         f.Play(seconds);
         f.Hit(*f.Goblin, mighty);
         EXPECT_EQ(f.Goblin->CurrentHp(), 1);
       }
       f.Play(2);
       f.Hit(*f.Goblin, mighty);
       EXPECT_TRUE(f.Goblin->IsDie());
     }},
    {"HealingChant",
     [](SkilledGoblin& f) {
       // The healing is a share of the maximum, about 16 percent, so it has to come out the same
       // for a weak goblin and for a hugely reinforced one.
       for (float late : {1.0f, 1e9f}) {
         f.Goblin->Status()->Reinforce(1, late);
         f.Goblin->Status()->SetHp(1);
         f.Play(6.1);
         EXPECT_NEAR(double(f.Goblin->CurrentHp()) / double(f.Goblin->Status()->MaxHp()), 0.16, 0.02);
       }
     }},
    {"HardBones",
     [](SkilledGoblin& f) {
       f.Hit(*f.Goblin, 10);
       EXPECT_EQ(f.Goblin->Status()->MaxHp() - f.Goblin->CurrentHp(), 7);
     }},
    {"CrownShield",
     [](SkilledGoblin& f) {
       f.Goblin->Status()->Reinforce(1, 1e9f);
       // Bound again because the size of the shield follows from the maximum health, which has
       // just been raised. The large number also makes rounding negligible.
       f.Bind("CrownShield", f.Goblin);
       const double size = 0.15 * double(f.Goblin->Status()->MaxHp());
       f.Goblin->ShieldHp()->Damaged(ToInt64(size));
       // The shield is broken completely first. It is still empty at 9.9 s, half full at 34.9 s
       // and full, not beyond, at 64.9 s.
       for (auto [seconds, share] : {std::pair{9.9, 0.0}, {25, 0.5}, {30, 1.0}}) {
         f.Play(seconds);
         EXPECT_NEAR(double(f.Goblin->ShieldHp()->Current()), share * size, 0.05 * size + 1);
       }
     }},
    {"Fearless", [](SkilledGoblin& f) { EXPECT_TRUE(f.Goblin->IgnoreCC()); }},
    {"BloodBond",
     [](SkilledGoblin& f) {
       auto twin = f.Put("Goblin", {3, 0, 5});
       f.Bind("BloodBond", twin);
       const int64_t each = twin->CurrentHp();
       // The two share one life of twice this amount. A hit that would kill the twin alone fells
       // nobody, and the second one fells both.
       f.Hit(*twin, each);
       EXPECT_EQ(f.Enemies(), 2);
       f.Hit(*twin, each);
       f.Play(1);
       EXPECT_EQ(f.Enemies(), 0);
     }},
    {"Hush",
     [](SkilledGoblin& f) {
       std::vector<bool> locks;
       // The skill was bound before this subscription, so only later signals are recorded: the
       // single false is the release that comes with the death.
       Subscription watch = f->PlayerManager()->OnSkillLock().Subscribe([&](bool on) { locks.push_back(on); });
       f.ShotsAfterDeath(3);
       EXPECT_EQ(locks, std::vector{false});
     }},
    {"Shackled",
     [](SkilledGoblin& f) {
       // Alone, the goblin has nobody to be chained to. On the second binding the neighbour 3 away
       // is caught and the one 9 away is not.
       f.Play(0.1);
       EXPECT_FALSE(f.Goblin->IsChained());
       auto far = f.Put("Goblin", {0, 0, -4}), near = f.Put("Goblin", {3, 0, 5});
       f.Bind("Shackled", f.Goblin);
       f.Play(0.1);
       EXPECT_TRUE(near->IsChained() && !far->IsChained());
     }},
    {"WhirlingAxes",
     [](SkilledGoblin& f) {
       f.Goblin->GetNode().SetPosition(f.Middle + Forward * 2.4f);
       f.Play(10);
       EXPECT_GE(f.HitsOnHero, 2);
     }},
    {"Colossal", [](SkilledGoblin& f) { EXPECT_EQ(f.ShotsAfterDeath(2), 0); }}};
}  // namespace

TEST(EnemySpecialSkills, EachKindHasItsEffectAndEndsWithItsLife) {
  for (auto [skill, check] : specialSkillCases) {
    SCOPED_TRACE(skill);
    SkilledGoblin field;
    // The row has to be changed before Bind, which creates the skill from it by name.
    AddRow<EnemySpecialSkillMaster>("Hush")->SkillType = "TagSkillLock";  // which no monster has
    field.Bind(skill, field.Goblin);
    check(field);

    // A death may bring forth new enemies, so a second round kills those that the first one left.
    // The 5 s after each let delayed blasts go off.
    for (int round = 0; round < 2; ++round) {
      for (auto& enemy : field.All<GoCharacterEnemy>()) {
        if (!enemy->IsDie()) field.Kill(*enemy);
      }
      field.Play(5);
    }
    auto next = field.Put("Goblin", {0, 0, 2.4f});
    // With 1 health point both kinds of remains would show: any damage would kill this goblin, and
    // any healing would raise the number.
    next->Status()->SetHp(1);
    field.HitsOnHero = 0;
    EXPECT_EQ(field.ShotsWithin(10), 0);
    EXPECT_EQ(field.Guides() + field.All<GoAutoRotation>().size(), 0);
    EXPECT_TRUE(Scenes::Active()->Top().GetAllBelow<GoChainCharacter>(/*alsoInactive*/ true).empty());
    EXPECT_EQ(field.Enemies(), 1);
    EXPECT_EQ(next->CurrentHp(), 1);
    EXPECT_TRUE(next->Collider()->IsEnabled() && !next->IgnoreCC() && !next->IsChained());
  }
}

// The spores come within the first second. The burst follows later, by 2 s for Volatile and
// between 1.9 and 2.9 s for LivingBomb, so each window must hold exactly one shot.
TEST(EnemySpecialSkills, AnEliteThatBurstsStillFiresTheLastShotOfItsKind) {
  for (const char* trait : {"Volatile", "LivingBomb"}) {
    SkilledGoblin field;
    for (const char* skill : {"LastSpores", trait}) field.Bind(skill, field.Goblin);
    EXPECT_EQ(field.ShotsAfterDeath(1), 1) << trait;
    EXPECT_EQ(field.ShotsWithin(2), 1) << trait;
  }
}

TEST(EnemySpecialSkills, OnlyOnTheRoadABossStandsLongEnoughToBeSeen) {
  for (const char* kind : {"Normal", "Challenge"}) {
    Field field{{.waves = false, .prepare = [&](SceneParam& param) {
                   // The row is copied, so the change of the world type stays in this battle and
                   // does not reach the shared table.
                   auto row = New<WorldMaster>(*param.DataWorld->Master());
                   row->WorldType = kind;
                   param.DataWorld = New<DataWorld>(row, 1, 1);
                 }}};
    auto boss = field.Spawn("OgreKing", field.Hero()->Position() + Vec3(0, 0, 6));
    boss->DamageByManual(New<DamageParameter>(E_DamageType::Missile, 10 * boss->Status()->MaxHp(), nullptr));
    // The hit is ten times the full health. In a Normal world the boss survives it, in a Challenge
    // world it dies at once.
    EXPECT_EQ(boss->IsDie(), kind != std::string("Normal"));
  }
}

TEST(EnemySpecialSkills, TheSignOfAGuardSurroundsAlsoTheLargestBoss) {
  constexpr float ringSize = 4.4f;
  for (const char* name : {"GoblinBrute", "NightEater"}) {
    SCOPED_TRACE(name);
    MindField field;
    auto boss = field.Spawn(name, field.Middle + Vec3(0, 0, 6));
    boss->ApplyTimeEffect(New<DataTimeEffect>(TimeEffectMaster::Get("HighGuard"), 1, nullptr, 0));
    field.Play(0.5f);
    auto sign = boss->AttachEffectRoot()->Child("fx_guard");
    ASSERT_TRUE(sign);
    // The ring's size times its scale must exceed the height from the boss's feet to its top. A
    // boss 5 high would need a scale above 5 / 4.4, about 1.14.
    EXPECT_GT(ringSize * sign->WorldScale().y, boss->GetPosition(E_CharacterPosition::Top).y - boss->Position().y);
  }
}

// Each on the first stage that it ends, where nobody but the boss and those whom it leaves behind fights.
TEST(EnemySpecialSkills, EveryBossOfTheWorldsFallsAndWhatItsDeathAnnouncesComesBeforeTheVictory) {
  std::map<std::string, std::pair<int32_t, int32_t>> stages;
  {
    // The player is needed only for reading the tables and has to be gone before the first Field,
    // since there may be one at a time.
    Player player;
    for (auto& row : StageBattleMaster::GetList()) {
      // try_emplace keeps the first entry, so a boss that returns on later stages is tested once.
      if (row->World <= 10 && row->Index >= 1) stages.try_emplace(row->Monster10, row->World, row->Index);
    }
  }
  ASSERT_GT(stages.size(), 20);
  for (auto& [name, stage] : stages) {
    SCOPED_TRACE(name);
    Field field{{.world = stage.first, .stage = stage.second, .boss = true, .stepsPerSecond = 12}};
    field.Hero()->Status()->SetNoDieMode();
    auto clear = [&](const GoCharacterEnemy* spared) {
      // Runs over a copy, because killing may change the list itself.
      for (auto& other : field->EnemyManager()->FieldEemies().Copy()) {
        if (other.get() != spared && !other->IsDie()) MindField::Kill(*other);
      }
    };
    Handle<GoCharacterEnemy> boss;
    // The subscription has to exist before time runs, or the boss's arrival could be missed. Until
    // then boss is null and clear spares nobody, which removes the waves in front of it.
    Subscription coming = field->EnemyManager()->OnSpawned().Subscribe([&](const Handle<GoCharacterBase>& enemy) {
      auto monster = dynamic_cast<GoCharacterEnemy*>(enemy.get());
      if (monster && monster->DataEnemy()->IsLastBoss()) boss = monster;
    });
    field.PlayUntil([&] {
      clear(boss.get());
      return boss && boss->IsStartAI();
    });

    int32_t hits = 0;
    // Behind the victory nothing hurts the hero any more.
    Subscription hurting =
        field.Hero()->OnDamage().Subscribe([&](const DamageInfo&) { hits += field.IsComplete() ? 0 : 1; });
    // Copied before the kill, so that the list does not depend on what becomes of the boss
    // afterwards.
    const auto skills = boss->DataEnemy()->SpecialSkills().Copy();
    // The hero stands where the boss dies, so blasts and missiles from its death have to reach
    // him.
    field.Hero()->GetNode().SetPosition(boss->Position());
    MindField::Kill(*boss);
    const double death = Time::Now();
    double lies = 0;
    int32_t followers = 0;
    auto isFollower = [](auto& enemy) {
      auto monster = dynamic_cast<GoCharacterEnemy*>(enemy.get());
      return monster && !monster->IsDie() && monster->DataEnemy()->IsEventMonster();
    };
    field.PlayUntil(
        [&] {
          // Grows while the body is there and then stops. The condition at the end compares it
          // with the time since the death, so the play goes on until the body has vanished too.
          if (boss->GetNode().IsActive()) lies = Time::Now() - death;
          const auto standing =
              int32_t(std::ranges::count_if(field->EnemyManager()->FieldEemies().Items(), isFollower));
          // The highest number is kept, because the followers are killed later and none would be
          // left to count at the end.
          followers = std::max(followers, standing);
          EXPECT_FALSE(field.IsComplete() && standing > 0);
          // The followers get 3 s to appear and be counted. Then they are killed, as the victory
          // may not come while one of them stands.
          if (Time::Now() - death > 3) clear(nullptr);
          return field.IsComplete() && lies < Time::Now() - death;
        },
        20);
    EXPECT_GT(lies, 1);
    for (auto& skill : skills) {
      using enum E_EnemySpecialSkill;
      const E_EnemySpecialSkill kind = skill->SpecialType();
      // Only skills with a visible result are checked: clones by the number in their row, and
      // missiles, explosions and bombs by at least one hit before the victory.
      if (kind == DestroyClone) EXPECT_EQ(followers, skill->Master()->CustomValue1);
      if (kind == DestroyMissile || kind == DestroyExplosion || kind == Bomb) EXPECT_GE(hits, 1);
    }
  }
}
