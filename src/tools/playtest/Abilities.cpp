#include <cmath>
#include <cstdio>

#include "app/GameTypes.h"
#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "domain/session/AppDomain.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/data/Files.h"
#include "engine/runtime/Engine.h"
#include "framework/save/TemporaryHome.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/stage/WorldMaster.h"
#include "services/Services.h"
#include "tools/driver/PlayerSetUp.h"
#include "tools/field/FieldRun.h"
#include "tools/players/Career.h"
#include "tools/playtest/Plan.h"

namespace {
constexpr int32_t firstPick = 10'000, familySize = 100, triesEach = 6;

/// A hero some weeks old with one ability alone, at its highest level.
void Give(const EquipSkillMaster* ability) {
  auto heroes = New<UserCharacterUseCase>();
  auto user = New<UserDataUseCase>()->GetModel();
  List<Ref<UserCharacterRandomAbility>> picks;
  for (int32_t level = 0; ability && level < std::max(ability->MaxLevel, 1); ++level) {
    auto pick = New<UserCharacterRandomAbility>();
    pick->Ability = New<UserEquipSkill>();
    pick->Ability->SkillId = ability->id;
    pick->List = {ability->id};
    picks.Add(pick);
  }
  auto hero = heroes->GetModel(user->CurrentCharacterUid());
  hero->InitializeSelectRandomAbility(picks);
  heroes->Update(hero);
}

/// The highest level of enemies at which it beats a boss in time, give or take one in fifty.
double Reach(FieldRun& field) {
  int32_t beaten = 50, tooStrong = 400;
  while (tooStrong - beaten > beaten / 50) {
    const auto level = int32_t(std::sqrt(double(beaten) * tooStrong));
    for (auto& world : WorldMaster::GetList()) world->LevelMin = world->LevelMax = level;
    field.Open({.World = 6, .Stage = 5, .Boss = true, .StepsPerSecond = 30});
    field->CheckAutoButton();
    field.PlayUntil([&] { return field.IsComplete() || field.IsLost(); }, 600);
    (field.IsComplete() ? beaten : tooStrong) = level;
  }
  return beaten;
}
}  // namespace

int PlayAbilities(const Plan& plan) {
  RegisterGameTypes();
  TemporaryHome home;
  Engine engine({.Headless = true, .Seed = plan.Seed});
  TemporaryHome::UseBuiltTables();
  Services server({.DataFolder = Files::HomeFolder() + "/server"});
  for (auto opening = PlayerSetUp::OpenDomainAsync(server.Address()); !opening.IsDone();) engine.Step(false);
  App::Repository()->Set(PlayerSetUp::StartingSave());
  OptionSaveData::Instance()->AutoSkill = OptionSaveData::Instance()->AutoDash = true;
  Career career;
  career.CollectEquipment(60, 3);
  career.CollectSkills(3, 60, 10);
  career.ClearStagesThrough(7);
  career.BuyUpgrades(15);
  career.WearBestEquipment(65);
  career.Fight(80, 0);

  FieldRun field(engine, {});
  auto measure = [&](const EquipSkillMaster* ability) {
    field.Close();
    Give(ability);
    double sum = 0;
    for (int32_t round = 0; round < triesEach; ++round) sum += Reach(field);
    return sum / triesEach;
  };
  const double without = measure(nullptr);
  for (auto& ability : EquipSkillMaster::GetList()) {
    if (ability->id < firstPick || ability->id % familySize != 0 || ability->RandomAbilityType == 0) continue;
    std::printf("%+4.0f %%  %s\n", (measure(&*ability) / without - 1) * 100, ability->Name.c_str());
    std::fflush(stdout);
  }
  field.Close();
  App::CloseDomain();
  return 0;
}
