#include <gmock/gmock.h>
#include <set>

#include "app/scene/SceneMove.h"
#include "battle/Battle.h"
#include "battle/character/CharacterWeaponAttacher.h"

#include "battle/character/Sparring.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/missile/MissileManager.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/Player.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/core/Time.h"
#include "master/define/AttackEnums.h"
#include "master/hero/HeroActiveSkillMaster.h"

namespace {
/// A wounded hero with full mana, a foe that outlasts it, and a skill of the tables.
struct Casting : Sparring {
  explicit Casting(int32_t id, float distance = 3)
      : Skill(New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(id), 1)),
        Foe(Dummy({0, 0, distance}, [](auto& row) { row.HpMin = row.HpMax = FoeHp, row.KnockbackResist = 1000; })),
        Start(Hero()->Position()) {
    Skill->SetRandomAbilityGroupId(id);
    Hero()->CollisionActivate();
    Hero()->Status()->SetHp(Hero()->Status()->MaxHp() / 10);
  }
  void Cast(double heldSeconds) {
    auto cast = Hero()->SkillAsync(Skill);
    Play(heldSeconds);
    Hero()->ActiveSkillTouchUp(Skill);
    Run(cast);
    Play(1.5);
  }
  int64_t Dealt() const { return FoeHp - Foe->CurrentHp(); }
  float HpRate() const { return Hero()->Status()->GetHpInfo().Rate; }
  float Gone() const { return Hero()->Position().z - Start.z; }
  int32_t Companions() {
    return Battle().PlayerManager()->Pets().Count() + Battle().PlayerManager()->Supporters().Count();
  }

  static constexpr int64_t FoeHp = 1'000'000;
  Ref<DataHeroActiveSkill> Skill;
  Handle<GoCharacterEnemy> Foe;
  Vec3 Start;
};

struct SkillCase {
  int32_t Id;
  float Distance;
  std::function<bool(Casting&)> Shows;
};

int64_t Blows(Casting& field) {
  return field.Dealt() * 1000 / (field.Hero()->StatusHero()->AtkSkill() * field.Skill->SkillValue());
}

const SkillCase skillCases[] = {
    {11, 4, [](Casting& f) { return Blows(f) >= 5 && f.Gone() > 2; }},
    {31, 4, [](Casting& f) { return Blows(f) >= 1; }},
    {71, 4, [](Casting& f) { return f.HpRate() > 0.35f; }},
    {81, 4, [](Casting& f) { return f.Companions() == 1 && f.Dealt() > 0; }},
    {91, 4, [](Casting& f) { return f.Companions() == 1 && f.Dealt() > 0; }},
    {111, 4, [](Casting& f) { return Blows(f) >= 5; }},
    {121, 4, [](Casting& f) { return bool(f.Hero()->TimeEffect()->First(E_TimeEffect::AttackAll)); }},
    {131, 4, [](Casting& f) { return Blows(f) == 1 && f.Gone() > 4; }},
    {136, 2, [](Casting& f) { return Blows(f) >= 1 && f.Gone() < -1; }},
    {141, 6, [](Casting& f) { return Blows(f) == 1 && f.Gone() > 4; }},
    {146, 4, [](Casting& f) { return f.HpRate() > 0.25f; }},
    {151, 4, [](Casting& f) { return Blows(f) >= 2; }},
    {156, 3, [](Casting& f) { return Blows(f) >= 8; }},
    {161, 5, [](Casting& f) { return Blows(f) >= 8 && !f->MissileManager()->IsExistMissile(); }},
    {166, 4, [](Casting& f) { return f.HpRate() > 0.2f && f.Hero()->Status()->DamageReduceRate() > 0.2f; }},
    {171, 4, [](Casting& f) { return f.Companions() == 1 && f.Dealt() > 0; }},
};

TEST(ActiveSkills, EachKindDoesItsThingAndLeavesNothingBehind) {
  for (auto& [id, distance, shows] : skillCases) {
    Casting field(id, distance);
    field.Cast(2.5);
    EXPECT_TRUE(shows(field)) << id << ": dealt " << field.Dealt() << ", went " << field.Gone() << ", health "
                              << field.HpRate();
    field.Play(25);
    EXPECT_EQ(field.Companions(), 0) << id;
    EXPECT_NEAR(field.Hero()->Status()->DamageReduceRate(), 0, 1e-5) << id;
    EXPECT_FALSE(field.Hero()->IsPlayingSkill() || field.Hero()->IsMoving()) << id;
  }
}

TEST(ActiveSkills, CalledAlliesHitWithTheShareThatTheirTextTells) {
  for (int32_t id : {81, 91, 171}) {
    Casting field(id);
    int64_t lightest = INT64_MAX;
    field->EnemyManager()->OnEnemyDamage().Subscribe(&field.Battle(), [&](const DamageInfo& hit) {
      if (!hit.DamageTypes.Contains(E_DamageType::DotDamage_Fire)) lightest = std::min(lightest, hit.Damage);
    });
    field.Cast(8);
    EXPECT_NEAR(double(lightest), double(field.Hero()->StatusHero()->AtkSkill() * field.Skill->SkillValue()) / 1000, 1);
  }
}

TEST(ActiveSkills, EachThatHurtsHitsFromAsFarAsItMayBeCast) {
  std::vector<std::pair<int32_t, float>> reaches;
  {
    Player player;
    std::set<int32_t> seen;
    for (auto& row : HeroActiveSkillMaster::GetList()) {
      bool isFirstRank = seen.insert(row->id / 5).second;
      if (isFirstRank && row->CheckDistance < 9900) reaches.push_back({row->id, float(row->CheckDistance) * 0.01f});
    }
  }
  EXPECT_GT(reaches.size(), 10u);
  for (auto& [id, reach] : reaches) {
    Casting field(id, reach * 0.97f);
    field.Cast(2.5);
    EXPECT_GT(field.Dealt(), 0) << id;
  }
}

TEST(ActiveSkills, ACastEndsCleanlyAtDeathAtTheStagesEndAndWithItsScene) {
  enum Cut { Death, StageEnd, SceneMove };
  Sparring field;
  for (auto& [id, distance, shows] : skillCases) {
    for (Cut cut : {Death, StageEnd, SceneMove}) {
      field.Open({.Waves = false});
      field.Dummy({0, 0, distance});
      auto hero = field.Hero();
      auto status = hero->StatusHero();
      auto cast = hero->SkillAsync(New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(id), 1));
      field.Play(0.35);
      if (cut == Death) status->Damaged(status->Hp());
      if (cut == StageEnd) field->SendGameEnd();
      if (cut == SceneMove) field.Close();
      field.PlayUntil([&] { return cast.IsDone(); }, 6);
      if (id != 166) EXPECT_NEAR(status->DamageReduceRate(), 0, 1e-5) << id << " " << cut;
    }
  }
}

TEST(ActiveSkills, AHoldEndsByItselfWithTheMana) {
  Casting field(156);
  auto status = field.Hero()->StatusHero();
  status->UseMana(status->Mana() - 3 * field.Skill->Mana());
  double start = Time::Now();
  field.Run(field.Hero()->SkillAsync(field.Skill));
  EXPECT_LT(Time::Now() - start, 4);
}

TEST(ActiveSkills, ABlessingCheapensTheFirstPaymentEvenOfAHold) {
  for (int32_t id : {11, 31, 151, 156, 166}) {
    Casting field(id);
    auto status = field.Hero()->StatusHero();
    status->SetBlessSkill(field.Skill, 0.5f);
    int32_t mana = status->Mana();
    auto cast = field.Hero()->SkillAsync(field.Skill);
    field.PlayUntil([&] { return status->Mana() < mana; });
    EXPECT_NEAR(mana - status->Mana(), field.Skill->Mana() / 2, 1) << id;
    EXPECT_FALSE(status->IsBlessSkill(field.Skill)) << id;
    field.Hero()->ActiveSkillTouchUp(field.Skill);
    field.Run(cast);
  }
}

TEST(ActiveSkills, TheAutomaticCasterTakesTurnsAndHealsOnlyTheWounded) {
  Sparring field;
  auto hero = field.Hero();
  hero->SetTarget(
      field.Dummy({0, 0, 3}, [](auto& row) { row.HpMin = row.HpMax = 1'000'000, row.KnockbackResist = 1000; }));
  hero->DataHero()->ActiveSkills().Clear();
  for (int32_t id : {71, 31, 41})
    hero->DataHero()->ActiveSkills().Add(New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(id), 1));
  hero->UpdateActiveSkills();
  field->ActiveSkills()->UpdateViews();
  std::vector<int32_t> casts;
  hero->OnActiveSkillForHeroSkill().Subscribe(hero.get(), [&](auto skill) { casts.push_back(skill->Id()); });

  field->ActiveSkills()->AutoSkill(hero);
  field.Play(3);
  EXPECT_THAT(casts, testing::ElementsAre(31, 41));
  hero->StatusHero()->ResetMana();
  hero->Status()->SetHp(1);
  field.Play(1);
  EXPECT_THAT(casts, testing::ElementsAre(31, 41, 71));
}
}  // namespace
