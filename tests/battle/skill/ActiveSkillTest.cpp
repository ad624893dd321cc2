/*
 * Casts the active skills of the tables on a sparring field and checks damage, movement, healing,
 * summons, mana and targets. Casting holds one skill, a sturdy foe and a wounded hero, and drives
 * the cast by hand; Trial builds on it and leaves the cast to the automatic caster while it
 * records times and events. The later tests take single rules, such as interrupted casts, the
 * choice of a target or the order in which the caster picks. Where a test changes the hero's skill
 * list for the caster, UpdateViews has to follow before the caster or a press uses it.
 */
#include <gmock/gmock.h>
#include <set>

#include "battle/Battle.h"
#include "battle/character/CharacterWeaponAttacher.h"

#include "battle/character/Sparring.h"
#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/allies/GoCharacterSupporter.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/IBattleScreen.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/Player.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Time.h"
#include "engine/render/components/TrailRenderer.h"
#include "master/companion/PetMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TimeEffect.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroActiveSkillMaster.h"

namespace {
/// A wounded hero with full mana, a foe that outlasts it, and a skill of the tables.
struct Casting : Sparring {
  // Equal minimum and maximum fix the foe's health at FoeHp, the number from which Dealt
  // subtracts. Start is taken before anything moves, so Gone measures the whole way.
  explicit Casting(int32_t id, float distance = 3)
      : Skill(New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(id), 1)),
        Foe(Dummy({0, 0, distance}, [](auto& row) { row.HpMin = row.HpMax = FoeHp, row.KnockbackResist = 1000; })),
        Start(Hero()->Position()) {
    Skill->SetRandomAbilityGroupId(id);
    Hero()->CollisionActivate();
    // A tenth of the health leaves room for healing to show, and is the 0.1 from which the healing
    // check counts.
    Hero()->Status()->SetHp(Hero()->Status()->MaxHp() / 10);
  }
  // The release comes before the wait for the cast, since a held skill may go on until it is let
  // go. The last 1.5 seconds give missiles still in flight time to land.
  void Cast(double heldSeconds) {
    auto cast = Hero()->SkillAsync(Skill);
    Play(heldSeconds);
    Hero()->ActiveSkillTouchUp(Skill);
    Run(cast);
    Play(1.5);
  }
  int64_t Dealt() const { return FoeHp - Foe->CurrentHp(); }
  float HpRate() const { return Hero()->Status()->GetHpInfo().Rate; }
  // Signed along z, where the foe stands ahead: a charge gives a positive number, a jump back a
  // negative one.
  float Gone() const { return Hero()->Position().z - Start.z; }
  int32_t Companions() {
    return Battle().PlayerManager()->Pets().Count() + Battle().PlayerManager()->Supporters().Count();
  }

  static constexpr int64_t FoeHp = 1'000'000;
  Ref<DataHeroActiveSkill> Skill;
  Handle<GoCharacterEnemy> Foe;
  Vec3 Start;
};

/// The first rank of each skill of the tables.
std::vector<Ref<HeroActiveSkillMaster>> AllSkills() {
  Player player;
  std::set<int32_t> seen;
  std::vector<Ref<HeroActiveSkillMaster>> rows;
  for (auto& row : HeroActiveSkillMaster::GetList()) {
    // The second value of insert tells whether the quotient is new: 31 and 34 both give 6, so only
    // the first of them in table order is taken.
    if (seen.insert(row->id / 5).second) rows.push_back(row);
  }
  return rows;
}

/// The automatic caster uses the skill once, and would use another at any moment. A pet stands where the blows fall.
struct Trial : Casting {
  // A CheckDistance of 300 puts the foe at 2.7, and from 445 on the cap of 4 holds. Row is kept as
  // a reference, so the table row has to outlive the trial.
  explicit Trial(const HeroActiveSkillMaster& row)
      : Casting(row.id, std::min(4.0f, float(row.CheckDistance) * 0.009f)), Row(row) {
    auto hero = Hero();
    Pet = Run(Battle().PlayerManager()->CreatePetAsync(New<DataCharacterPet>(PetMaster::Get(2), 1), Foe->Position()));
    Pet->SetMaster(hero, 0);
    hero->SetTarget(Foe);
    // The alternative must differ from the skill on trial, so Fireball gets FrostNova beside it
    // and all others get Fireball.
    auto other = New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(row.id == Fireball ? FrostNova : Fireball), 1);
    hero->DataHero()->ActiveSkills().Clear();
    hero->DataHero()->ActiveSkills().AddRange({Skill, other});
    Battle().ActiveSkills()->UpdateViews();
    // Mana is refilled and the other skill's pause ended in every frame, so neither can hold the
    // caster back. The hero and the other skill are captured by copy, because these locals end
    // with the constructor while the subscription lives on.
    _richAndReady = EveryFrame().Subscribe([=, this] {
      hero->StatusHero()->ResetMana();
      if (auto pause = hero->Cootime()->Get(other->Id())) pause->Current = pause->Target;
      // Gathered over all frames, since a trail may be gone again when the cast is over.
      HasTrail |= bool(hero->GetNode().GetBelow<TrailRenderer>());
    });

    // Each event leaves its own address in the set, so a size of 3 means that all three have
    // fired, however often.
    for (auto* told : {&hero->OnActiveSkillForHeroSkill(), &hero->OnActiveSkillForMissileProb(),
                       &hero->OnActiveSkillForMissileByHoldRepeat()})
      told->Subscribe(hero.get(), [this, told](auto&&) { Told.insert(told); });

    auto caster = Battle().ActiveSkills();
    caster->AutoSkill(hero);
    if (row.Category == "Hold") hero->AutoDash();
    // The skill stops being ready when it is used, which marks the beginning of the cast for both
    // Lasted and the cooltime check.
    PlayUntil([&] { return !caster->IsSkillReady(row.id); }, 3);
    Began = Time::Now();
    PlayUntil([&] { return !hero->IsPlayingSkill(); }, 8);
    Lasted = Time::Now() - Began;
    // Stopped here, or the caster would go on casting while the test waits for the cooltime and
    // counts what is left.
    caster->StopAutoSkill();
    hero->StopAutoDash();
  }

  bool Is(std::initializer_list<const char*> types) const {
    return std::ranges::find(types, Row.SkillType) != types.end();
  }
  /// By the skill, with all that it has called or left on the field.
  int64_t DealtByIt() const {
    // Both sums are kept under the skill's own key, whereas Dealt counts the foe's whole loss
    // whoever caused it.
    return Hero()->GetActiveMissileShooter(Skill->Key())->DamageTotal() + Hero()->GetCustomDamageCollect(Skill->Key());
  }

  static constexpr int32_t Fireball = 31, FrostNova = 41;
  const HeroActiveSkillMaster& Row;
  Handle<GoCharacterPet> Pet;
  double Began = 0, Lasted = 0;
  bool HasTrail = false;
  /// Whoever waits for casts has heard of it.
  std::set<const void*> Told;

private:
  // Declared last and so destroyed first, before the members that its callback writes to.
  Subscription _richAndReady;
};

// Every skill gets a field of its own. The order of the checks matters: effects and summons are
// looked for right after the cast, damage and healing after the cooltime, and leftovers ten
// seconds later.
TEST(ActiveSkills, EachDoesWhatItsRowSaysAndLeavesNothingBehind) {
  constexpr double heldByTheCaster = 3;
  auto skills = AllSkills();
  EXPECT_GT(skills.size(), 20u);
  for (auto& row : skills) {
    SCOPED_TRACE(row->id);
    Trial field(*row);
    auto hero = field.Hero();
    if (row->Category == "Hold") EXPECT_NEAR(field.Lasted, heldByTheCaster, 0.6);
    EXPECT_EQ(field.Told.size(), 3u);

    if (!row->TimeEffect.empty())
      EXPECT_TRUE(
          hero->TimeEffect()->First(ParseEnum<E_TimeEffect>(TimeEffectMaster::Get(row->TimeEffect)->SkillType)));
    const bool summons = field.Is({"SummonPet", "SummonSupporter"});
    // The trial's own pet is the one that is always counted; a summoning skill adds a second.
    EXPECT_EQ(field.Companions(), summons ? 2 : 1);

    field.PlayUntil([&] { return field->ActiveSkills()->IsSkillReady(row->id); }, row->Cooltime + 1);
    // Measured from the start of the cast and not from its end, so a long hold does not lengthen
    // the pause.
    EXPECT_NEAR(Time::Now() - field.Began, row->Cooltime, 0.1);
    // SkillValue counts in thousandths: with 1500 and an attack of 100 the skill has to deal 150,
    // of which one point is allowed for rounding.
    const double share = row->SkillValue * 0.001;
    if (!row->MissileScript.empty() || summons || field.Is({"BlackHole"}))
      EXPECT_GE(field.DealtByIt(), int64_t(double(hero->StatusHero()->AtkSkill()) * share) - 1);
    if (field.Is({"JumpAttack", "RunToTarget"})) EXPECT_GT(field.Gone(), 2);
    if (field.Is({"BackJump"})) EXPECT_LT(field.Gone(), -1);
    if (field.Is({"Heal", "HoldHeal", "HealField"})) EXPECT_GT(field.HpRate(), 0.1 + share);
    EXPECT_EQ(field.HasTrail, field.Is({"RunToTarget"}));
    // The pet stood at the foe's place all the time, so a blow that strikes friends would show
    // here.
    EXPECT_EQ(field.Pet->CurrentHp(), field.Pet->Status()->MaxHp());

    field.Play(10);
    EXPECT_EQ(field.Companions(), 1);
    EXPECT_NEAR(hero->Status()->DamageReduceRate(), 0, 1e-5);
    EXPECT_FALSE(hero->IsPlayingSkill() || hero->IsMoving());
  }
}

TEST(ActiveSkills, CalledAlliesHitWithTheShareThatTheirTextTells) {
  for (int32_t id : {81, 91, 171}) {
    Casting field(id);
    // Starts at the largest number, so the comparison fails if no ally hits at all.
    int64_t lightest = INT64_MAX;
    field->EnemyManager()->OnEnemyDamage().Subscribe(&field.Battle(), [&](const DamageInfo& hit) {
      // Burning ticks are left out, as they would pass for the lightest blow. Taking the lightest
      // keeps heavier blows from disturbing the comparison.
      if (!hit.DamageTypes.Contains(E_DamageType::DotDamage_Fire)) lightest = std::min(lightest, hit.Damage);
    });
    field.Cast(8);
    EXPECT_NEAR(double(lightest), double(field.Hero()->StatusHero()->AtkSkill() * field.Skill->SkillValue()) / 1000, 1);
  }
}

TEST(ActiveSkills, TheClayGuardianRisesBesideItsTargetAndStandsUpAgain) {
  Casting field(201, 8);
  field.Hero()->SetTarget(field.Foe);
  field.Cast(0.5);
  auto guardian = field->PlayerManager()->Supporters().First();
  EXPECT_LT(DistanceXZ(guardian->Position(), field.Foe->Position()), 3);

  // Felled with exactly its remaining health, the guardian still lies after 4 seconds, stands
  // again by the tenth and has left by the twenty-second.
  guardian->ForceDamage(guardian->CurrentHp(), {}, false, false);
  field.Play(4);
  EXPECT_TRUE(guardian->IsDie());
  // Noted while the guardian is down, to be compared once it stands again.
  const int64_t dealt = field.Dealt();
  field.Play(6);
  EXPECT_FALSE(guardian->IsDie());
  EXPECT_GT(field.Dealt(), dealt);
  field.Play(12);
  EXPECT_EQ(field.Companions(), 0);
}

TEST(ActiveSkills, EachThatHurtsHitsFromAsFarAsItMayBeCast) {
  for (auto& row : AllSkills()) {
    // From 9900 on the foe would have to stand 96 or farther away, so these rows are passed over.
    if (row->CheckDistance >= 9900) continue;
    if (row->SkillType == "BackJump" && row->MissileScript.empty()) continue;  // only keeps its distance
    // Just inside the reach: a CheckDistance of 500 puts the foe at 4.85.
    Casting field(row->id, float(row->CheckDistance) * 0.0097f);
    field.Cast(2.5);
    EXPECT_GT(field.Dealt(), 0) << row->id;
  }
}

// Each skill is broken off in three ways, 0.35 seconds after its start, and its task must still
// come to an end within 6 seconds. The one field is opened anew for each case.
TEST(ActiveSkills, ACastEndsCleanlyAtDeathAtTheStagesEndAndWithItsScene) {
  enum Cut { Death, StageEnd, SceneMove };
  auto skills = AllSkills();
  Sparring field;
  for (auto& row : skills) {
    for (Cut cut : {Death, StageEnd, SceneMove}) {
      field.Open({.Waves = false});
      field.Dummy({0, 0, 3});
      auto hero = field.Hero();
      // Held from before the cut, because the damage reduction is read from it even after the
      // scene has closed.
      auto status = hero->StatusHero();
      auto cast = hero->SkillAsync(New<DataHeroActiveSkill>(row, 1));
      field.Play(0.35);
      if (cut == Death) status->Damaged(status->Hp());
      if (cut == StageEnd) field->SendGameEnd();
      if (cut == SceneMove) field.Close();
      field.PlayUntil([&] { return cast.IsDone(); }, 6);
      if (row->SkillType != "HealField") EXPECT_NEAR(status->DamageReduceRate(), 0, 1e-5) << row->id << " " << cut;
    }
  }
}

TEST(ActiveSkills, AHoldEndsByItselfWithTheMana) {
  Casting field(156);
  auto status = field.Hero()->StatusHero();
  // Leaves mana for three payments: with 100 in store and a price of 10, 70 are used up. Nobody
  // releases the skill below, so only the lack of mana can end it.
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
    // Stops at the first payment, before a hold can take a second one at the full price.
    field.PlayUntil([&] { return status->Mana() < mana; });
    // The blessing of 0.5 halves the price: for 15 the division gives 7, and the tolerance also
    // admits 8.
    EXPECT_NEAR(mana - status->Mana(), field.Skill->Mana() / 2, 1) << id;
    EXPECT_FALSE(status->IsBlessSkill(field.Skill)) << id;
    field.Hero()->ActiveSkillTouchUp(field.Skill);
    field.Run(cast);
  }
}

TEST(ActiveSkills, ADashLeadsOutOfACharge) {
  constexpr int32_t bullRush = 141;
  Casting field(bullRush, 9);
  // Not awaited, because the dash has to break into the charge while it runs.
  field.Hero()->SkillAsync(field.Skill).Forget();
  field.Play(0.3);
  const float charged = field.Gone();
  EXPECT_GT(charged, 1.5f);
  // The goal lies behind the starting point, so the hero must lose more than 1 of the way it has
  // charged.
  field.Run(field.Hero()->Dash(field.Start - Forward, 1));
  EXPECT_LT(field.Gone(), charged - 1);
}

TEST(ActiveSkills, AFallenTargetOutOfReachKeepsNoneFromTheNextOne) {
  constexpr int32_t frostNova = 41;
  for (bool isAutomatic : {false, true}) {
    Casting field(frostNova, 2);
    auto hero = field.Hero();
    hero->DataHero()->ActiveSkills().Clear();
    hero->DataHero()->ActiveSkills().Add(field.Skill);
    field->ActiveSkills()->UpdateViews();
    auto far = field.Dummy({0, 0, 9});
    hero->SetTarget(far);
    // The dead one at 9 remains the hero's target, while the living foe at 2 is within reach of
    // the skill.
    far->ForceDamage(far->CurrentHp(), {}, false, false);
    if (isAutomatic) field->ActiveSkills()->AutoSkill(hero);
    // The press happens only in the manual round; in the other the condition is already true and
    // the caster alone has to act.
    EXPECT_TRUE(isAutomatic || field->ActiveSkills()->Press(field.Skill));
    field.Play(1.5);
    EXPECT_GT(field.Dealt(), 0) << isAutomatic;
  }
}

TEST(ActiveSkills, ATargetThatHasGoneFarKeepsNoneFromThoseBesideTheHero) {
  struct Screen : IBattleScreen {
    std::set<E_Localize> Shown;
    // Finishes at once, but the text stays in Shown until HideText takes it out, so the set holds
    // what the player would see.
    Task<> ShowTextAsync(E_Localize text, float, E_FrameColor, bool) override {
      Shown.insert(text);
      co_return;
    }
    void HideText(E_Localize text) override { Shown.erase(text); }
  };
  constexpr int32_t frostNova = 41;
  Casting field(frostNova, 9);
  auto screen = New<Screen>();
  field->SetUI(screen);
  field.Hero()->SetTarget(field.Foe);
  // The only foe stands at 9, too far for the skill, so the press is refused and the hint appears.
  EXPECT_FALSE(field->ActiveSkills()->Press(field.Skill));
  EXPECT_THAT(screen->Shown, testing::ElementsAre(E_Localize::SkillDistanceOver));

  auto near = field.Dummy({0, 0, 2});
  field.Play(0.1);
  // The hint goes without another press, as soon as somebody stands within reach, though the
  // target remains the far one.
  EXPECT_THAT(screen->Shown, testing::IsEmpty()) << "it would stand beside them";
  EXPECT_EQ(field.Hero()->Target(), field.Foe);
  const int64_t before = near->CurrentHp();
  EXPECT_TRUE(field->ActiveSkills()->Press(field.Skill));
  field.Play(1.5);
  EXPECT_LT(near->CurrentHp(), before);
}

TEST(ActiveSkills, AfterACastAtSomebodyNearerTheHeroGoesOnWithItsTarget) {
  for (int32_t id : {31, 41, 61, 181, 186, 191, 196}) {
    SCOPED_TRACE(id);
    Casting field(id, 12);
    // As sturdy as the foe, so it survives the blow and its death cannot be what changes the
    // target.
    auto near = field.Dummy({0, 0, 2}, [](auto& row) { row.HpMin = row.HpMax = Casting::FoeHp; });
    field.Hero()->AttackMode(false);
    field.Hero()->SetTarget(field.Foe);  // as by a tap
    EXPECT_TRUE(field->ActiveSkills()->Press(field.Skill));
    // Waits for the blow to land on the near one, since the target could change at any time up to
    // then.
    field.PlayUntil([&] { return near->CurrentHp() < Casting::FoeHp; }, 3);
    EXPECT_EQ(field.Hero()->Target(), field.Foe);
  }
}

TEST(ActiveSkills, TheHerosOwnStandsBeforeThoseOfTheCards) {
  constexpr int32_t card = 301, other = 302;
  Sparring field;
  auto own = New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(11), 1);
  auto ofCard = New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(31), 1);
  ofCard->SetMainSkillId(card);
  field.Hero()->DataHero()->ActiveSkills().Clear();
  // The card's skill goes in first, so the hero's own can lead only if UpdateViews reorders them.
  field.Hero()->DataHero()->ActiveSkills().AddRange({ofCard, own});
  // The card stays in slot 0 in both rounds; slot 1 holds another card and then 0, and neither may
  // alter the order.
  for (int32_t secondSlot : {other, 0}) {
    auto user = field->SceneParam()->UserModel;
    user->SetMainSkill(E_MainSkillSlot::ActiveSkill, card, 0);
    user->SetMainSkill(E_MainSkillSlot::ActiveSkill, secondSlot, 1);
    field->ActiveSkills()->UpdateViews();
    EXPECT_EQ(field->ActiveSkills()->Skills().First(), own) << secondSlot;
  }
}

TEST(ActiveSkills, TheAutomaticCasterTakesTurnsAndHealsOnlyTheWounded) {
  Sparring field;
  auto hero = field.Hero();
  hero->SetTarget(
      field.Dummy({0, 0, 3}, [](auto& row) { row.HpMin = row.HpMax = 1'000'000, row.KnockbackResist = 1000; }));
  hero->DataHero()->ActiveSkills().Clear();
  for (int32_t id : {71, 146, 31, 41})
    hero->DataHero()->ActiveSkills().Add(New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(id), 1));
  hero->UpdateActiveSkills();
  field->ActiveSkills()->UpdateViews();
  std::vector<int32_t> casts;
  hero->OnActiveSkillForHeroSkill().Subscribe(hero.get(), [&](auto skill) { casts.push_back(skill->Id()); });

  field->ActiveSkills()->AutoSkill(hero);
  field.Play(3);
  // The hero is unhurt so far, so 71 is passed over although it comes first in the list.
  EXPECT_THAT(casts, testing::ElementsAre(31, 41));
  // Full mana and a health of 1 leave no reason to hold the healing skill back.
  hero->StatusHero()->ResetMana();
  hero->Status()->SetHp(1);
  field.Play(1);
  EXPECT_THAT(casts, testing::ElementsAre(31, 41, 71));
}

TEST(ActiveSkills, TheAutomaticCasterDoesNotWaitForWhatWillNotCome) {
  constexpr int32_t fireball = 31, frostNova = 41, blackHole = 111;
  for (int32_t first : {fireball, blackHole}) {
    Sparring field;
    auto hero = field.Hero();
    auto status = hero->StatusHero();
    auto row = field->ActiveSkills();
    hero->SetTarget(
        field.Dummy({0, 0, 3}, [](auto& row) { row.HpMin = row.HpMax = 1'000'000, row.KnockbackResist = 1000; }));
    hero->DataHero()->ActiveSkills().Clear();
    for (int32_t id : {first, frostNova})
      hero->DataHero()->ActiveSkills().Add(New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(id), 1));
    row->UpdateViews();
    std::vector<int32_t> casts;
    hero->OnActiveSkillForHeroSkill().Subscribe(hero.get(), [&](auto skill) { casts.push_back(skill->Id()); });

    // Without mana the caster can pay for nothing when it starts, so it comes to wait for its
    // first skill.
    status->UseMana(status->Mana());
    if (first == blackHole) status->ApplyManaSkillRate(E_ActiveSkillCategory::Special, 1000);  // beyond any hero's mana
    row->AutoSkill(hero);
    field.Play(0.6);
    status->ResetMana();
    // In one round the player uses up the awaited skill, in the other its price stays out of reach
    // even with full mana. Both times the caster must turn to the second skill.
    if (first == fireball) EXPECT_TRUE(row->Press(row->Skills().First()));  // by the player's finger
    field.Play(1.2);
    EXPECT_EQ(casts.back(), frostNova) << first;
  }
}

TEST(ActiveSkills, TheAutomaticCasterOfAnArcherLeavesOutWhatReachesOnlyTheNear) {
  constexpr int32_t frostNova = 41, bowOfGradeFour = 11405;
  for (auto foe : {"GoblinArcher", "BogWitch"}) {
    Field field{{.sample = E_SamplePlayer::FirstWorld, .stepsPerSecond = 30, .waves = false}};
    auto hero = field.Hero();
    auto data = hero->DataHero();
    data->ChangeEquip(DataEquip::Create(bowOfGradeFour, 1), data->Weapon());
    data->ActiveSkills().Clear();
    // The skill for short range comes first, where a caster that waited for it would never reach
    // the other two.
    for (int32_t id : {frostNova, 31, 21})
      data->ActiveSkills().Add(New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(id), 1));
    field->ActiveSkills()->UpdateViews();
    field->ActiveSkills()->AutoSkill(hero);
    // Neither fighter can die, so the duel from 8 apart lasts the full 30 seconds over which the
    // casts are counted.
    for (auto& fighter :
         {Handle<GoCharacterBase>(hero), Handle<GoCharacterBase>(field.Spawn(foe, hero->Position() + Forward * 8.0f))})
      fighter->Status()->SetNoDieMode();
    int32_t casts = 0;
    Subscription casting = hero->OnActiveSkill().Subscribe([&] { ++casts; });
    field.Play(30);
    EXPECT_GE(casts, 5) << foe;
  }
}
}  // namespace
