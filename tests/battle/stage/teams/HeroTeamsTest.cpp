/*
 * Checks how the player's team and its opponent handle changes of hero, falls and revivals, and
 * how pets and supporters fight, follow and come back. The fields run without waves, so the
 * enemies are those a test spawns. AddPet and AddSupporter build companions from copied master
 * rows and bind them to the current hero, but they don't start the AI; a test does that with
 * StartAI or through the team's Start. Hurting goes two ways: Slay works on the status directly,
 * DamageByManual through the character, which also tells the listeners of a hit.
 */
#include <gtest/gtest.h>

#include "battle/Field.h"
#include "battle/character/CharacterLook.h"
#include "battle/character/Sparring.h"
#include "battle/character/allies/GoCharacterPet.h"
#include "battle/character/allies/GoCharacterSupporter.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/missile/GoCollisionAttacker.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleUtil.h"
#include "battle/rules/BattleClock.h"
#include "battle/stage/teams/NeutralManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/render/components/MeshRenderer.h"
#include "engine/trees/TreeRunner.h"
#include "master/define/CharacterEnums.h"

namespace {

// CreditKey is the key under which the hero collects the damage of its companions, read back with
// GetCustomDamageCollect.
constexpr int32_t Rowan = 11, Linnea = 21, Ember = 2, Thumper = 6, SpiritKnight = 1, ThornTurret = 2, CreditKey = 700;

Vec3 Beside(Field& field, Vec3 offset) { return field.Hero()->GetNode().Position() + offset; }

void Slay(Handle<GoCharacterBase> character) { character->Status()->Damaged(character->CurrentHp()); }

// Changes a copy of the row, so the master table stays as it is for other tests. The change is
// applied before the pet is created from the row.
Handle<GoCharacterPet> AddPet(Field& field, std::function<void(PetMaster&)> change = {}) {
  auto row = New<PetMaster>(*PetMaster::Get(Ember));
  if (change) change(*row);
  auto pet = field.Run(field->PlayerManager()->CreatePetAsync(New<DataCharacterPet>(row, 1), Beside(field, Right)));
  pet->SetMaster(field.Hero(), CreditKey);
  return pet;
}

Handle<GoCharacterSupporter> AddSupporter(Field& field, int32_t id, Vec3 position, int32_t reviveSeconds = 0) {
  auto row = New<SupporterMaster>(*SupporterMaster::Get(id));
  row->ReviveCooltime = reviveSeconds;
  auto data = New<DataCharacterSupporter>(row, 1);
  auto supporter = field.Run(field->PlayerManager()->CreateSupporterAsync(data, position));
  supporter->SetMaster(field.Hero(), CreditKey);
  return supporter;
}

/// Hurts whom it touches; a slime stands there for it.
struct SpikyPet {
  // The pet's AI is started and its logic then stopped, so that it stays where HitsWithin puts it
  // and hurts by touch alone. An interval of 0 keeps the one in the row.
  explicit SpikyPet(Field& on, int32_t intervalMs = 0) : On(on) {
    on.Hero()->ControlOff();
    Pet = AddPet(on, [=](PetMaster& row) {
      row.BodyAttackRate = 1000;
      if (intervalMs > 0) row.BodyAttackIntervalTime = intervalMs;
    });
    on.Run(Pet->StartAI());
    Pet->StopLogic();
    Slime = on.Spawn("Slime", Beside(on, Forward * 3.0f), 50);
    Slime->StopLogic();
  }

  // Puts the pet onto the slime before every frame, so they keep touching even if the slime is
  // pushed. The subscription ends with the call, so each call counts from zero.
  int32_t HitsWithin(int32_t frames) const {
    int32_t hits = 0;
    const Subscription counting = Slime->OnDamage().Subscribe([&](auto&&) { ++hits; });
    for (; frames > 0; --frames) {
      Pet->GetNode().SetPosition(Slime->Position());
      On.Step();
    }
    return hits;
  }

  // Only a reference, so the field must outlive this.
  Field& On;
  Handle<GoCharacterPet> Pet;
  Handle<GoCharacterEnemy> Slime;
};

TEST(PlayerTeam, TheClosestIsMeasuredInHundredthsAndIsNeverAPetOrDead) {
  Field field{{.waves = false}};
  auto team = field->PlayerManager();
  auto hero = field.Hero();
  auto supporter = AddSupporter(field, SpiritKnight, Beside(field, Right));
  // Right on the point that is asked about, so the pet would win if pets were counted.
  AddPet(field)->GetNode().SetPosition(Vec3(0));
  hero->GetNode().SetPosition({2.004f, 0, 0});

  // In hundredths, the hero's 2.004 is 2.00: a supporter at 2.00 ties and the hero is taken, while
  // one at 1.99 is closer and wins.
  for (auto [distance, heroWins] : {std::pair{2.0f, true}, {1.99f, false}}) {
    supporter->GetNode().SetPosition({-distance, 0, 0});
    EXPECT_EQ(team->GetClosestCharacter(Vec3(0)).get() == hero.get(), heroWins);
  }
  // The second argument is left out of the search; asking with a character instead of a point
  // leaves out that character itself.
  EXPECT_EQ(team->GetClosestCharacter(Vec3(0), supporter).get(), hero.get());
  EXPECT_EQ(team->GetClosestCharacter(hero).get(), supporter.get());
  Slay(supporter);
  // Besides the hero who asks, only a pet and a dead supporter are left, so there is nobody to
  // find.
  EXPECT_FALSE(team->GetClosestCharacter(hero));
}

TEST(PlayerTeam, TakingOffAPetLeavesTheOneThatASkillHasSummoned) {
  Field field{{.waves = false}};
  auto summoned = AddPet(field);
  // Both pets have the same id; having been sent to serve by a skill is what keeps this one from
  // being removed with the other.
  summoned->Serve(field.Hero(), CreditKey);
  auto own = AddPet(field);
  field->PlayerManager()->RemovePet(Ember);
  field.Play(0.1);
  EXPECT_TRUE(summoned);
  EXPECT_FALSE(own);
}

TEST(PlayerTeam, SkillsStayLockedUntilTheLastLockEnds) {
  Field field{{.waves = false}};
  auto team = field->PlayerManager();
  std::vector<bool> told;
  auto listening = team->OnSkillLock().Subscribe([&](bool isLocked) { told.push_back(isLocked); });
  team->TagSkillLock();
  team->TagSkillLock();
  team->TagSkillUnlock();
  team->TagSkillUnlock();
  // The locks are counted and each call tells the state: the first unlock still says locked, as
  // one lock remains, and the second says free.
  EXPECT_EQ(told, (std::vector{true, true, true, false}));
}

TEST(PlayerTeam, TheHealthOfAnInterruptedFightIsTakenOnce) {
  Field field{{.waves = false, .prepare = [](SceneParam& param) {
                 // Set before the field is built, since the hero takes the saved health when it is
                 // created.
                 param.CharacterModel->DataCharacter()->SetRemainHpForNextStage(3);
               }}};
  EXPECT_EQ(field.Hero()->CurrentHp(), 3);
  // The same hero is created anew, and now gets its full health, because the saved value was used
  // up by the first.
  field.Run(field->PlayerManager()->ChangeHero(field.Hero()->DataHero()));
  EXPECT_EQ(field.Hero()->CurrentHp(), field.Hero()->Status()->MaxHp());
}

TEST(PlayerTeam, AChangeOfHeroLeavesOneHeroWhomThePetsFollow) {
  Field field{{.waves = false}};
  auto team = field->PlayerManager();
  auto old = field.Hero();
  auto pet = AddPet(field);
  // The new hero must stand on the ground even though the old one hung at a height of 2 when it
  // was replaced.
  old->GetNode().SetPosition(Beside(field, Up * 2.0f));  // in the middle of a leap
  field.Run(team->ChangeHero(DataCharacterHero::CreateHeroForIcon(Linnea)));

  EXPECT_FALSE(old);
  EXPECT_EQ(field.Hero()->Position().y, 0);
  // The pet isn't among the team's characters, so one means the new hero alone.
  EXPECT_EQ(team->Characters().Count(), 1);
  EXPECT_EQ(field.Hero()->DataHero()->HeroId(), Linnea);
  EXPECT_EQ(pet->MasterHero(), field.Hero());
  auto slime = field.Spawn("Slime", Beside(field, Forward * 3.0f));
  // The new hero must also fight, not just stand there.
  field.PlayUntil([&] { return slime->IsDie(); }, 30);
}

TEST(PlayerTeam, SupportersServeTheNewHeroAlsoWhoWereDownAtTheChange) {
  Field field{{.waves = false}};
  // The second supporter gets up after 3 seconds, so it is down during the change and rises only
  // under the new hero.
  auto knight = AddSupporter(field, SpiritKnight, Beside(field, Right)),
       fallen = AddSupporter(field, SpiritKnight, Beside(field, -Right), 3);
  Slay(fallen);
  field.Run(field->PlayerManager()->ChangeHero(DataCharacterHero::CreateHeroForIcon(Linnea)));
  EXPECT_TRUE(fallen->IsDie());
  EXPECT_EQ(knight->MasterHero(), field.Hero());
  field.PlayUntil([&] { return !fallen->IsDie(); }, 5);
  EXPECT_EQ(fallen->MasterHero(), field.Hero());
}

TEST(PlayerTeam, CoolDownsOutlastAChangeOfHeroAndANewSkillHasItsOwn) {
  Field field{{.waves = false}};
  // Uses the first skill of whichever hero is there now, so the same call casts a different skill
  // after a change.
  auto cast = [&] {
    const int32_t own = field.Hero()->DataHero()->ActiveSkills().First()->Id();
    EXPECT_TRUE(field.Hero()->Cootime()->IsSkillReady(own));
    field.Hero()->Cootime()->Use(own);
    return own;
  };
  const int32_t first = cast();
  field.Run(field->PlayerManager()->ChangeHero(DataCharacterHero::CreateHeroForIcon(Linnea)));
  const int32_t second = cast();
  EXPECT_NE(first, second);
  // Takes one off the cooldown; at least one must remain, so the new skill started with its own
  // full time.
  field.Hero()->Cootime()->ReduceCoolTime(1);
  EXPECT_GE(field.Hero()->Cootime()->GetCurrent(second), 1);
  field.Run(field->PlayerManager()->ChangeHero(DataCharacterHero::CreateHeroForIcon(Rowan)));
  // Both cooldowns must still run after two changes, though each was started under a hero that is
  // gone by now.
  for (int32_t skill : {first, second}) EXPECT_FALSE(field.Hero()->Cootime()->IsSkillReady(skill)) << skill;
}

TEST(PlayerTeam, WhoTakesADyingHerosPlaceCanHurtTheEnemies) {
  Field field{{.waves = false}};
  auto slime = field.Spawn("Slime", Beside(field, Forward * 3.0f));
  Slay(field.Hero());
  // The hero's fall makes the enemies invincible; the change of hero has to lift that again, or
  // the slime couldn't die below.
  ASSERT_TRUE(slime->IsInvincibility());
  field.Run(field->PlayerManager()->ChangeHero(DataCharacterHero::CreateHeroForIcon(Linnea)));
  field.PlayUntil([&] { return slime->IsDie(); }, 30);
}

TEST(PlayerTeam, TheCompanionsOfADyingHeroFightOnForWhoeverTakesItsPlace) {
  Field field{{.waves = false}};
  auto pet = AddPet(field);
  auto knight = AddSupporter(field, SpiritKnight, Beside(field, Right));
  field->PlayerManager()->Start();
  auto areFighting = [&] {
    field.Play(0.1);
    // Read from the behaviour trees, after a short play that lets a start or a stop take effect.
    return std::pair(pet->GetNode().Get<TreeRunner>()->IsRunning(), knight->GetNode().Get<TreeRunner>()->IsRunning());
  };
  EXPECT_EQ(areFighting(), std::pair(true, true));
  // The hero's fall stops its companions too, and the change of hero must set them going without
  // another Start.
  Slay(field.Hero());
  EXPECT_EQ(areFighting(), std::pair(false, false));
  field.Run(field->PlayerManager()->ChangeHero(DataCharacterHero::CreateHeroForIcon(Linnea)));
  EXPECT_EQ(areFighting(), std::pair(true, true));
}

TEST(PlayerTeam, AfterADefeatAndAReviveHeroAndPetFightAgain) {
  Field field{{.waves = false}};
  auto team = field->PlayerManager();
  auto hero = field.Hero();
  field.Run(AddPet(field)->StartAI());
  std::string told;
  team->OnGameOverTimming().Subscribe(hero.get(), [&](auto) { told += "over "; });
  team->OnPlayerDie().Subscribe(hero.get(), [&] { told += "dead"; });

  Slay(hero);
  // Long enough for both messages: the game-over one goes out first, the death itself follows.
  field.Play(3.5);
  EXPECT_EQ(told, "over dead");

  // Raises the hero with half its health and, for the time being, invincible.
  field.Run(team->ReviveAsync(0.5f, true));
  EXPECT_NEAR(hero->StatusHero()->GetHpInfo().Rate, 0.5f, 0.01f);
  EXPECT_TRUE(hero->IsInvincibility());
  team->Start();  // as each stage does
  field.Spawn("Slime", Beside(field, Forward * 3.0f), 30)->StopLogic();
  field.Play(5);
  // The hero's own damage and the damage credited from the pet are checked apart, so one can't
  // stand in for the other.
  EXPECT_GT(hero->MissileShooter()->DamageTotal(), 0);
  EXPECT_GT(hero->GetCustomDamageCollect(CreditKey), 0);
}

TEST(NeutralTeam, TheOpponentFightsThePlayerAndStaysListedWhenDead) {
  Field field{{.waves = false}};
  auto team = field->NeutralManager();
  auto foes = field->Util()->GetTargetTeamManager(E_Team::Player);
  // An empty team has no closest character.
  EXPECT_FALSE(team->GetClosestCharacter(Vec3(0)));
  auto opponent =
      field.Run(team->CreateHeroAsync(DataCharacterHero::CreateHeroForIcon(Linnea), Beside(field, Forward * 4.0f)));
  std::string told;
  team->OnEnemyDieBefore().Subscribe(team.get(), [&](auto) { told += "dying "; });
  team->OnEnemyDie().Subscribe(team.get(), [&] { told += "dead "; });
  team->OnEnemyAllDie().Subscribe(team.get(), [&] { told += "all"; });
  // Seen from the player, the team to be fought is the one with this opponent as its main hero.
  EXPECT_EQ(foes->GetMainHero(), opponent);

  team->Start();
  // Both must have been hurt, which shows that each side really attacks the other.
  field.PlayUntil(
      [&] { return field.Hero()->Status()->GetHpInfo().Rate < 1 && opponent->Status()->GetHpInfo().Rate < 1; }, 15);
  Slay(opponent);
  field.Play(3.5);
  EXPECT_EQ(told, "dying dead all");
  // The opponent's own team still names the fallen one, while the view that the player's side uses
  // for its targets gives nobody.
  EXPECT_EQ(team->GetClosestCharacter(Vec3(0)).get(), opponent.get());
  EXPECT_FALSE(foes->GetClosestCharacter(Vec3(0)));
}

TEST(NeutralTeam, AnOpponentWhoHasGotUpIsHitAndFallsLikeBefore) {
  Field field{{.waves = false}};
  auto team = field->NeutralManager();
  auto opponent =
      field.Run(team->CreateHeroAsync(DataCharacterHero::CreateHeroForIcon(Linnea), Beside(field, Forward * 4.0f)));
  std::string told;
  auto foes = field->Util()->GetTargetTeamManager(E_Team::Player);
  foes->OnDamage().Subscribe(team.get(), [&](auto&) { told += "hit "; });
  team->OnEnemyAllDie().Subscribe(team.get(), [&] { told += "fallen "; });
  // Both lives go through the same steps, so a listener lost or doubled by the revival would show
  // in the words told.
  for (int32_t life = 1; life <= 2; ++life) {
    EXPECT_EQ(team->FieldEnemyCount(), 1);
    opponent->DamageByManual(New<DamageParameter>(E_DamageType::Missile, 10, nullptr));
    // Sends no hit of its own, so just the blow of 10 is heard, once in each life. The count drops
    // at once, before the fall is over.
    Slay(opponent);
    EXPECT_EQ(team->FieldEnemyCount(), 0);
    field.Play(3.5);
    field.Run(opponent->ReviveAsync(1, false));
  }
  EXPECT_EQ(told, "hit fallen hit fallen ");
}

TEST(NeutralTeam, NobodyScoresOnceTheTimeIsUp) {
  Field field{{.waves = false}};
  auto team = field->NeutralManager();
  auto opponent =
      field.Run(team->CreateHeroAsync(DataCharacterHero::CreateHeroForIcon(Linnea), Beside(field, Forward * 4.0f)));
  team->Start();
  field.Play(1);
  // From here on even a blow of a million must take nothing from either hero.
  field->Clock().FreezeForTimeout();
  auto late = New<DamageParameter>(E_DamageType::Missile, 1'000'000, nullptr);
  EXPECT_EQ(field.Hero()->DamageByManual(late), 0);
  EXPECT_EQ(opponent->DamageByManual(late), 0);

  // Lets attacks that had begun before the freeze run out; only new ones are counted below.
  field.Play(0.5);
  int32_t attacks = 0;
  for (auto& hero : {field.Hero(), opponent})
    hero->OnNormalAttackStart().Subscribe(hero.get(), [&](auto&&...) { ++attacks; });
  field.Play(3);
  EXPECT_EQ(attacks, 0);
}

TEST(FieldCompanion, AnOpponentsHasHisRedRim) {
  Field field{{.waves = false}};
  auto pet = AddPet(field);
  auto rim = [&] { return pet->CharacterRoot()->GetBelow<MeshRenderer>()->Values().GetColor("_RimColor"); };
  EXPECT_FALSE(rim() == CharacterLook::OpponentRimColor);
  // The same pet changes sides, so the colour must follow the team and not be settled when the pet
  // is created.
  pet->SetMyTeam(E_Team::Enemy);
  EXPECT_TRUE(rim() == CharacterLook::OpponentRimColor);
}

TEST(FieldCompanion, StaysDownWhenWhatHeldItEndsAfterItsFall) {
  for (auto kind : {"Stun", "Freeze"}) {
    Field field{{.waves = false}};
    auto supporter = AddSupporter(field, SpiritKnight, Beside(field, Right));
    field.Run(supporter->StartAI());
    // Lasts a second and is still on when the supporter is slain. The two seconds of play go past
    // its end, which must not set the AI going again.
    supporter->ApplyTimeEffect(Sparring::Effect(kind, 0, 1));
    Slay(supporter);
    field.Play(2);
    EXPECT_FALSE(supporter->GetNode().Get<TreeRunner>()->IsRunning()) << kind;
  }
}

TEST(FieldCompanion, GoesOnToWhoHasCalledItAfterAStun) {
  Field field{{.waves = false}};
  auto supporter = AddSupporter(field, SpiritKnight, Beside(field, Right * 8.0f));
  field.Run(supporter->StartAI());
  supporter->MoveTo(field.Hero());
  // The stun lasts 0.2 seconds and the play 0.5, so it is over when the lambda returns.
  auto stun = [&] {
    supporter->ApplyTimeEffect(Sparring::Effect("Stun", 0, 0.2f));
    field.Play(0.5);
    EXPECT_FALSE(supporter->IsStun());
  };
  stun();
  auto mind = supporter->GetNode().Get<TreeRunner>();
  // While it is still on its way to the hero, the end of the stun must not start the AI; that
  // waits until it has arrived.
  EXPECT_FALSE(mind->IsRunning());

  field.PlayUntil([&] { return mind->IsRunning(); }, 10);
  stun();
  // With the call done, the end of a stun does bring the AI back.
  EXPECT_TRUE(mind->IsRunning());
}

TEST(FieldCompanion, LeavesWhoIsStillToAppearAloneAlsoWhereNobodyElseIsThere) {
  Field field{{.waves = false}};
  auto pet = AddPet(field);
  auto slime = field.Spawn("Slime", Beside(field, Forward * 3.0f), 30);
  EXPECT_TRUE(pet->IsExistTarget());
  // An inactive enemy is one still to appear, and it is no target even if there is no other.
  slime->GetNode().SetActive(false);
  EXPECT_FALSE(pet->IsExistTarget());
}

TEST(FieldCompanion, HitsHarderWheneverItsMasterDoes) {
  Field field{{.waves = false}};
  auto pet = AddPet(field, [](PetMaster& row) { row.BodyAttackRate = 1000; });
  field.Run(pet->StartAI());
  // The damage data is fetched once and kept, so the checks below also show that this same object
  // follows each rise of the pet's attack.
  const auto touch = pet->GetNode().GetBelow<GoCollisionAttacker>()->DamageParam();
  // At a rate of 1000 the touch is as strong as the pet's attack, so the two can be compared
  // directly.
  EXPECT_EQ(touch->Attack(), pet->Data()->Atk());

  constexpr int32_t research = 4001;
  const auto moreAttack = DataCharacterAbility::Create(research);
  const AbilityList abilities = {moreAttack};
  DataCharacterHero& hero = *field.Hero()->DataHero();
  hero.UpdateLevel(100);  // or the shares would be lost in rounding
  const std::pair<const char*, std::function<void()>> sources[] = {
      {"a pick", [&] { hero.AddSelectRandomAbility(moreAttack); }},
      {"an advert", [&] { hero.UpdateBuffAbility(abilities); }},
      {"the laboratory", [&] { hero.UpdateLabAbility(abilities); }},
      {"the account", [&] { hero.UpdateAccountAbility(abilities); }},
      {"another hero", [&] { hero.UpdateAllCharacterAbility(abilities); }},
  };
  // The gains pile up from one source to the next, so each is measured against the attack just
  // before it.
  for (const auto& [source, grant] : sources) {
    const auto before = pet->Data()->Atk();
    grant();
    EXPECT_GT(pet->Data()->Atk(), before) << source;
    EXPECT_EQ(touch->Attack(), pet->Data()->Atk()) << source;
  }
}

TEST(FieldCompanion, TheFirstSpecialAttackWaitsForItsStartTime) {
  struct Case {
    int32_t start, cooltime;
    double readyAt;
  };
  // The row's times are in milliseconds, readyAt in seconds: a start of 3000 with a cooltime of
  // 4000 is ready after 3, a start of 0 at once. The same start with a cooltime of 1000 gives 5,
  // so the cooltime matters too.
  for (auto [start, cooltime, readyAt] : {Case{3000, 1000, 5}, {3000, 4000, 3}, {0, 4000, 0}}) {
    Field field{{.waves = false}};
    auto pet = AddPet(field, [&](PetMaster& row) {
      row.SpecialStartCooltime = start;
      row.SpecialCooltime = cooltime;
    });
    field.Run(pet->StartAI());
    double began = Time::Now();
    field.PlayUntil([&] { return pet->CanSpecialSkill(); }, 10);
    EXPECT_NEAR(Time::Now() - began, readyAt, 0.1);
  }
}

TEST(FieldCompanion, PetsUseTheirSpecialAttackAgainAndAgainButNotAlways) {
  for (int32_t id : {Ember, Thumper}) {
    Field field{{.waves = false}};
    field.Hero()->ControlOff();
    field.Hero()->StopLogic();
    auto pet = AddPet(field, [&](PetMaster& row) {
      // AddPet begins with Ember's row, so the whole row is replaced here; this must come before
      // the two times are set, or it would undo them.
      row = *PetMaster::Get(id);
      row.SpecialStartCooltime = 2000;
      row.SpecialCooltime = 4000;
    });
    auto slime = field.Spawn("Slime", Beside(field, Forward * 3.0f), 99);
    slime->StopLogic();
    pet->SetAiTarget(slime);
    field.Run(pet->StartAI());
    double last = Time::Now();
    // The first wait is the start time of 2 seconds, the others the cooltime of 4.
    for (double wait : {2, 4, 4}) {
      field.PlayUntil([&] { return pet->CanSpecialSkill(); }, 5);
      EXPECT_NEAR(Time::Now() - last, wait, 0.1);
      // Readiness ends when the attack is used, and the next wait is measured from there.
      field.PlayUntil([&] { return !pet->CanSpecialSkill(); }, 3);
      last = Time::Now();
    }
  }
}

TEST(FieldCompanion, APetWhoseFoeFallsBeforeItsBlowSpendsTheSpecialAttackOnTheNext) {
  Field field{{.waves = false}};
  field.Hero()->ControlOff();
  field.Hero()->StopLogic();
  auto pet = AddPet(field, [](PetMaster& row) { row.SpecialStartCooltime = 2000; });
  int64_t hit = 0;
  auto lure = [&] {
    auto slime = field.Spawn("Slime", Beside(field, Forward * 3.0f), 99);
    slime->StopLogic();
    // Keeps the damage of the latest hit, whichever of the slimes took it.
    slime->OnDamage().Subscribe(slime.get(), [&](const DamageInfo& info) { hit = info.Damage; });
    return slime;
  };
  auto first = lure();
  field.Run(pet->StartAI());
  field.PlayUntil([&] { return hit > 0; });
  // The first blow lands before the special attack is ready and serves as the measure of an
  // ordinary one.
  const int64_t usual = hit;
  field.PlayUntil([&] { return pet->CanSpecialSkill(); });
  // The special attack has been begun but its blow hasn't been seen yet; the target is slain in
  // between.
  field.PlayUntil([&] { return !pet->CanSpecialSkill(); });
  Slay(first);
  field.Step();
  hit = 0;
  lure();
  field.PlayUntil([&] { return hit > 0; });
  // More than twice the usual damage can't be an ordinary blow, so the special attack was kept for
  // the next target.
  EXPECT_GT(hit, 2 * usual);
}

TEST(FieldCompanion, APetWithABodyAttackHurtsWhomItTouchesAgainAndAgain) {
  Field field{{.waves = false}};
  field.Hero()->StopLogic();
  SpikyPet pet(field, 500);
  field.Run(pet.Pet->StartAI());  // a second time
  pet.Pet->StopLogic();
  // The first touch hurts and further hits follow at the interval of 500 milliseconds. Had the
  // second start added a second body attack, there would be more than four.
  EXPECT_EQ(pet.HitsWithin(108), 4);
}

TEST(FieldCompanion, ASpikyPetHurtsNobodyWhileItsMasterLiesFallen) {
  Field field{{.waves = false}};
  SpikyPet pet(field);
  auto touch = [&] {
    field.Play(0.1);
    return pet.HitsWithin(60) > 0;
  };
  EXPECT_TRUE(touch());
  Slay(field.Hero());
  // The hero's fall has made the slime invincible, so it would take no damage anyway and the next
  // check would prove nothing about the pet.
  pet.Slime->SetInvincibilityMode(false);  // as a league opponent is
  EXPECT_FALSE(touch());
  field.Run(field->PlayerManager()->ReviveAsync(1, false));
  EXPECT_TRUE(touch());
}

TEST(FieldCompanion, ThornsThrowAShareBackAndCountAfterARevive) {
  Field field{{.waves = false}};
  auto hero = field.Hero();
  hero->ControlOff();
  hero->StopLogic();
  // Has a revive time of 2, so the checks at 1.8 and 2.2 seconds lie on either side of it.
  auto turret = AddSupporter(field, ThornTurret, Beside(field, Forward * 5.0f), 2);
  Slay(turret);
  field.Play(1.8);
  EXPECT_TRUE(turret->IsDie());
  field.Play(0.4);
  EXPECT_EQ(turret->CurrentHp(), turret->Status()->MaxHp());

  turret->StopLogic();
  turret->SetThorns(300, 0, 0);
  int64_t taken = 0;
  // Keeps the damage of the last hit on the turret, which the thorns' share is compared with.
  turret->OnDamage().Subscribe(hero.get(), [&](const DamageInfo& hit) { taken = hit.Damage; });
  auto goblin = field.Spawn("Goblin", Beside(field, Forward * 6.5f), 3);
  field.PlayUntil([&] { return taken > 0; }, 15);
  auto credit = hero->GetCustomDamageCollect(CreditKey);
  // About half of what was taken must go to the hero's credit: for 100 taken, between 39 and 61.
  EXPECT_NEAR(double(credit), double(taken) * 0.5, double(taken) * 0.1 + 1);

  Slay(goblin);
  const std::pair<const char*, Handle<GoCharacterBase>> others[] = {{"its archer had fallen", goblin},
                                                                    {"a bomb has gone off on the hero", hero}};
  // In both cases the turret is hurt, but there is nobody to throw damage back at, so the credit
  // must stay as it was.
  for (auto& [what, executor] : others) {
    taken = 0;
    auto arrow = Node::Create("arrow")->Add<GoCollisionAttacker>();
    arrow->Initialize(New<DamageParameter>(E_DamageType::Missile, 10, &executor->GetNode()), 0,
                      [](auto) { return true; });
    // Hands the collision over directly, without an arrow having to fly.
    turret->CollisionEventHandler()->Receive(*arrow, *goblin->Collider());
    EXPECT_GT(taken, 0) << what;
    EXPECT_EQ(hero->GetCustomDamageCollect(CreditKey), credit) << what;
  }
}

TEST(FieldCompanion, WhoIsRaisedAsItFallsFliesAgainAndCanFallOnceMore) {
  Field field{{.waves = false}};
  auto row = New<SupporterMaster>(*SupporterMaster::Get(SpiritKnight));
  row->MoveType = "Flying";
  auto data = New<DataCharacterSupporter>(row, 1);
  auto knight = field.Run(field->PlayerManager()->CreateSupporterAsync(data, Beside(field, Right)));
  knight->SetMaster(field.Hero(), CreditKey);
  // The height at which it hovers, taken before the fall; the revival has to bring back exactly
  // this value.
  float height = knight->CharacterRoot()->LocalPosition().y;
  int32_t begun = 0, over = 0;
  knight->OnDieBefore().Subscribe(knight.get(), [&](auto&&) { ++begun; });
  knight->OnDie().Subscribe(knight.get(), [&](auto&&) { ++over; });

  Slay(knight);
  field.Play(0.1);
  // The team's revival reaches the knight only a moment after it was slain, while it is still
  // falling.
  field.Run(field->PlayerManager()->ReviveAsync(1, true));
  field.Play(0.3);
  EXPECT_EQ(knight->CharacterRoot()->LocalPosition().y, height);

  Slay(knight);
  // The second fall must begin like the first, with its collider switched off at once.
  EXPECT_EQ(begun, 2);
  EXPECT_FALSE(knight->Collider()->IsEnabled());
  field.Play(4);
  EXPECT_EQ(over, 1) << "the first fall was cut short";
}

TEST(FieldCompanion, ACalledSupporterComesToItsMaster) {
  Field field{{.waves = false}};
  auto knight = AddSupporter(field, SpiritKnight, Beside(field, Forward * 5.0f));
  knight->MoveTo(field.Hero());
  // It starts 5 away and must have come within 1.6 of its master by then.
  field.Play(1.7);
  EXPECT_LT(Distance(knight->GetNode().Position(), Beside(field, Vec3(0))), 1.6f);

  field->PlayerManager()->RemoveSuppoter(knight);
  field.Play(1);
  // Only the hero is left in the list once the supporter has been removed.
  EXPECT_EQ(field->PlayerManager()->Characters().Count(), 1);
}

}  // namespace
