/*
 * Compares heroes with one another, and kinds of weapon too, by the time that each needs to kill
 * the same pack. PlayHeroes reads the names and ids from the tables, then Try builds a fresh Trial
 * for each candidate and averages several rounds on it. All heroes carry the same weapon and all
 * weapons go to the same hero, with experience, levels and seed unchanged, so that one thing
 * varies at a time. Print lists each group by speed and returns its widest gap.
 */
#include <cstdio>

#include "app/GameTypes.h"
#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/session/AppDomain.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/data/Files.h"
#include "engine/runtime/Engine.h"
#include "framework/save/TemporaryHome.h"
#include "master/hero/HeroMaster.h"
#include "master/item/EquipWeaponMaster.h"
#include "services/Services.h"
#include "tools/driver/PlayerSetUp.h"
#include "tools/field/FieldRun.h"
#include "tools/playtest/Plan.h"

namespace {
constexpr int32_t firstHero = 11, fineSword = 11201, weaponLevel = 20, enemyLevel = 20, rounds = 6;
constexpr uint32_t heroExperience = 20'000;

/// One hero with one weapon on an open field, alone and unhurt.
class Trial {
public:
  Trial(int32_t hero, int32_t weapon, int32_t seed) : _engine(std::in_place, Options{.Headless = true, .Seed = seed}) {
    TemporaryHome::UseBuiltTables();
    for (auto opening = PlayerSetUp::OpenDomainAsync(_server->Address()); !opening.IsDone();) _engine->Step(false);
    // The save is finished before the field is set up from it. Only hero and weapon differ between
    // trials; experience and weapon level are constants.
    auto save = PlayerSetUp::StartingSave();
    save->Character.First()->HeroId = hero;
    save->Character.First()->Exp = heroExperience;
    save->Equip.First()->EquipId = weapon;
    save->Equip.First()->Level = weaponLevel;
    App::Repository()->Set(save);
    OptionSaveData::Instance()->AutoSkill = OptionSaveData::Instance()->AutoDash = true;
    _field.emplace(*_engine, FieldRun::Setup{.Waves = false, .Scenery = "OpenField"});
  }
  ~Trial() {
    // The order counts: the field goes before the server and the engine, and the domain is closed
    // last. The temporary home, as a member, outlives this body.
    _field.reset();
    _server.reset();
    _engine.reset();
    App::CloseDomain();
  }

  /// Until a leader and those around it are dead.
  double SecondsForAPack() {
    FieldRun& field = *_field;
    // The hero can't be hurt, so the result depends on damage and movement and not on survival.
    field.Hero()->SetInvincibilityMode(true);
    field->CheckAutoButton();
    const double start = Time::Now(Clock::Real);
    // The pack is placed relative to where the hero stands now, which after an earlier round
    // needn't be the starting point.
    const Vec3 from = field.Hero()->GetNode().Position();
    field.Spawn("GoblinBrute", from + Vec3(0, 0, 7), enemyLevel);
    for (Vec3 side : {Vec3(-6, 0, 0), {6, 0, 0}, {-5, 0, 5}, {5, 0, 5}, {-3, 0, 7}, {3, 0, 7}})
      field.Spawn("Goblin", from + side, enemyLevel);
    field.PlayUntil([&] { return !field->EnemyManager()->IsExistEnemy(); }, 600);
    return Time::Now(Clock::Real) - start;
  }

private:
  TemporaryHome _home;
  std::optional<Engine> _engine;
  // Reads the home folder while the members are initialized, so it has to stay below _home, which
  // sets up the temporary one.
  std::optional<Services> _server{Services::Options{.DataFolder = Files::HomeFolder() + "/server"}};
  std::optional<FieldRun> _field;
};

struct Result {
  std::string Name;
  // PlayHeroes keeps the id of a hero or weapon here until Try replaces it with the measured time.
  double Seconds = 0;
};

Result Try(const std::string& name, int32_t hero, int32_t weapon, int32_t seed) {
  Trial trial(hero, weapon, seed);
  Result result{name};
  // Adds up the mean directly: six rounds of 12 s add 2 s each. All rounds share one trial, so
  // they continue on the same field.
  for (int32_t round = 0; round < rounds; ++round) result.Seconds += trial.SecondsForAPack() / rounds;
  return result;
}

/// Gives by how much the fastest of two neighbours in speed is ahead, at the most.
double Print(std::vector<Result> results) {
  std::ranges::sort(results, {}, &Result::Seconds);
  double widest = 0;
  for (size_t i = 0; i < results.size(); ++i) {
    // Sorted times of 10, 12 and 12.6 s give gaps of 0.2 and 0.05, so 20 is returned. The first
    // has no one ahead of it and counts as 0.
    const double ahead = i == 0 ? 0 : results[i].Seconds / results[i - 1].Seconds - 1;
    widest = std::max(widest, ahead);
    std::printf("%-10s %6.1f s\n", results[i].Name.c_str(), results[i].Seconds);
  }
  return widest * 100;
}
}  // namespace

int PlayHeroes(const Plan& plan) {
  RegisterGameTypes();
  std::vector<Result> heroes, weapons;
  {
    // This home serves only to read the tables and ends with the block, before the trials set up
    // homes of their own.
    TemporaryHome home;
    TemporaryHome::UseBuiltTables();
    for (auto& row : HeroMaster::GetList()) heroes.push_back({row->Name, double(row->id)});
    // The six kinds of weapon have consecutive ids, from 11201 to 11206.
    for (int32_t kind = 0; kind < 6; ++kind)
      weapons.push_back({EquipWeaponMaster::Get(fineSword + kind)->WeaponType, double(fineSword + kind)});
  }
  for (auto& hero : heroes) hero = Try(hero.Name, int32_t(hero.Seconds), fineSword, plan.Seed);
  for (auto& weapon : weapons) weapon = Try(weapon.Name, firstHero, int32_t(weapon.Seconds), plan.Seed);
  const double betweenHeroes = Print(heroes), betweenWeapons = Print(weapons);
  std::printf("the next hero is at most %.0f %% slower, the next weapon %.0f %%\n", betweenHeroes, betweenWeapons);
  return 0;
}
