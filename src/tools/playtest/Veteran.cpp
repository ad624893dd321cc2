/*
 * Sets up a well-equipped hero in a home of its own, with engine and local server, and searches
 * for the highest enemy level it can beat. The constructor builds the player's state once; `Learn`
 * swaps the hero's ability between measurements. The public `Reach` overloads only differ in how
 * they choose the battle, then share one search, repeated and averaged.
 */
#include "tools/playtest/Veteran.h"

#include <cmath>

#include "app/GameTypes.h"
#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/AppDomain.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/data/Files.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/mode/DungeonBattleMaster.h"
#include "master/stage/WorldMaster.h"
#include "tools/driver/PlayerSetUp.h"
#include "tools/players/Career.h"

Veteran::Veteran(int32_t seed) : _engine({.Headless = true, .Seed = seed}) {
  RegisterGameTypes();
  TemporaryHome::UseBuiltTables();
  _server.emplace(Services::Options{.DataFolder = Files::HomeFolder() + "/server"});
  // Opening the domain needs the server's address, and it only gets on while the engine is
  // stepped, so this loop drives it to its end before the save is set.
  for (auto opening = PlayerSetUp::OpenDomainAsync(_server->Address()); !opening.IsDone();) _engine.Step(false);
  App::Repository()->Set(PlayerSetUp::StartingSave());
  OptionSaveData::Instance()->AutoSkill = OptionSaveData::Instance()->AutoDash = true;
  Career career;
  career.CollectEquipment(60, 3);
  career.CollectSkills(3, 60, 10);
  career.ClearStagesThrough(7);
  career.BuyUpgrades(15);
  career.WearBestEquipment(65);
  career.Fight(80, 0);
  _field.emplace(_engine, FieldRun::Setup{});
}

Veteran::~Veteran() {
  // The field goes before the domain it plays in. The server and the engine are members and
  // outlast both.
  _field.reset();
  App::CloseDomain();
}

void Veteran::Learn(const EquipSkillMaster* ability) {
  _field->Close();
  auto heroes = New<UserCharacterUseCase>();
  List<Ref<UserCharacterRandomAbility>> picks;
  // One pick of the same ability for each level: a `MaxLevel` of 5 gives five picks, 0 still gives
  // one, and a null ability leaves the list empty.
  for (int32_t level = 0; ability && level < std::max(ability->MaxLevel, 1); ++level) {
    auto pick = New<UserCharacterRandomAbility>();
    pick->Ability = New<UserEquipSkill>();
    pick->Ability->SkillId = ability->id;
    pick->List = {ability->id};
    picks.Add(pick);
  }
  auto hero = heroes->GetCurrent();
  hero->InitializeSelectRandomAbility(picks);
  heroes->Update(hero);
  heroes->Renew(hero);
}

double Veteran::Reach(int32_t world, int32_t stage, int32_t tries, int32_t difficulty) {
  auto enter = [=](SceneParam& param) {
    param.DataWorld = New<DataWorld>(world, stage, difficulty, false);
    param.DataWorld->SetBossStage();
  };
  return Reach({.StepsPerSecond = 30, .Prepare = enter}, tries);
}

double Veteran::Reach(const Ref<WorldMaster>& mode, int32_t tries) {
  auto enter = [&mode](SceneParam& param) {
    // A mode with a row in the dungeon battle table also gets that row's data; others start from
    // the mode alone.
    auto level = DungeonBattleMaster::GetList().Find([&](auto& row) { return row->WorldKey == mode->World; });
    param.DataWorld = level ? New<DataWorld>(mode, 1, 1, New<DataDungeonBattle>(level)) : New<DataWorld>(mode, 1, 1);
  };
  return Reach({.StepsPerSecond = 30, .Prepare = enter}, tries);
}

double Veteran::Reach(const FieldRun::Setup& setup, int32_t tries) {
  double sum = 0;
  for (int32_t round = 0; round < tries; ++round) sum += Reach(setup);
  // `tries` has to be at least 1, as it is the divisor.
  return sum / tries;
}

/// Give or take one in fifty.
double Veteran::Reach(const FieldRun::Setup& setup) {
  // Neither bound is fought first, so the result lies between 50 and 399, and 50 may also mean
  // that every fight was lost.
  int32_t beaten = 50, tooStrong = 400;
  while (tooStrong - beaten > beaten / 50) {
    // The geometric mean splits the range by ratio, in line with a tolerance that is relative.
    // From 50 and 400 it tries 141; a win leads to 237, a loss to 83.
    const auto level = int32_t(std::sqrt(double(beaten) * tooStrong));
    // Pins every row of both tables to this level before the field opens, whichever mode is
    // played. The rows are changed in place and keep the last level tried.
    for (auto& row : WorldMaster::GetList()) row->LevelMin = row->LevelMax = level;
    for (auto& row : DungeonBattleMaster::GetList()) row->LevelMin = row->LevelMax = level;
    _field->Open(setup);
    (*_field)->CheckAutoButton();
    // A fight that is neither won nor lost by the limit counts as too strong.
    _field->PlayUntil([&] { return _field->IsComplete() || _field->IsLost(); }, 600);
    (_field->IsComplete() ? beaten : tooStrong) = level;
  }
  return beaten;
}
