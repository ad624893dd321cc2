/*
 * Replays a kept morning against the levels of the "Defence" world, to see how far that player
 * gets. Defender sets up a temporary home with the copied save, the engine, a server and a field
 * once, and Defend then fights one level on it and returns a Fight. PlayGate takes the levels from
 * the asked one upwards, tries each with the three ways of taking part, and prints kills, reward
 * and health. It stops after the first level that no try has cleared.
 */
#include <cstdio>
#include <filesystem>

#include "app/GameTypes.h"
#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/UserAccount.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "domain/data/character/DataCharacter.h"
#include "domain/data/world/DataDefenceBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/AppDomain.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/data/Files.h"
#include "engine/runtime/Engine.h"
#include "framework/master/MasterLoader.h"
#include "framework/save/SaveDataManager.h"
#include "framework/save/TemporaryHome.h"
#include "master/mode/DefenceBattleMaster.h"
#include "master/stage/WorldMaster.h"
#include "services/Services.h"
#include "tools/driver/PlayerSetUp.h"
#include "tools/field/Dodger.h"
#include "tools/field/FieldRun.h"
#include "tools/playtest/Plan.h"

namespace {
/// How the player takes part.
enum class Part {
  None,      ///< Only looks on, and has switched nothing on.
  Switches,  ///< Lets skills and dashes come by themselves.
  Hands      ///< Also leads the hero out of what is marked in red, and fetches what helps.
};

struct Fight {
  int32_t Kills = 0;
  double LeastHealth = 1;   ///< Of the hero, as a share.
  double LeastAtFirst = 1;  ///< The same, in the first minute.
  double Lasted = 0;        ///< Seconds.
};

/// The player of a kept morning, with today's tables.
class Defender {
public:
  explicit Defender(const Plan& plan) {
    using enum std::filesystem::copy_options;
    std::filesystem::copy(plan.From, Files::HomeFolder(), recursive | copy_symlinks);
    // The copied home may bring its own tables along, so they are deleted before the built ones
    // are put to use.
    Files::Delete(Files::DataFolder() + "/" + MasterLoader::DirectoryName);
    TemporaryHome::UseBuiltTables();
    RegisterGameTypes();
    _engine.emplace(Options{.Headless = true, .Seed = plan.Seed, .Date = plan.DateOfMorning()});
    _server.emplace(Services::Options{.DataFolder = Files::HomeFolder() + "/server"});
    // Nothing else drives the engine at this point, so it is stepped until the opening is done.
    for (auto opening = PlayerSetUp::OpenDomainAsync(_server->Address()); !opening.IsDone();) _engine->Step(false);
    // The prefix depends on the account's server and has to be set before the save is loaded
    // below.
    SaveDataManager::SetSaveKeyPrefix(std::to_string(UserAccount::Load()->Server));
    App::Repository()->Set(RepositoryStoreLocal::Load());
    _field.emplace(*_engine, FieldRun::Setup{});
  }
  ~Defender() {
    // Members are destroyed only after this body, so the field is taken down by hand to be gone
    // before the domain closes.
    _field.reset();
    App::CloseDomain();
  }

  Fight Defend(const Ref<WorldMaster>& level, Part part) {
    // Both switches are written for each fight, because the settings outlast it and would carry
    // over from the part before.
    OptionSaveData::Instance()->AutoSkill = OptionSaveData::Instance()->AutoDash = part != Part::None;
    Dodger hands;
    hands.MindEverything();
    _field->Open({.StepsPerSecond = 30, .Prepare = [&](SceneParam& param) {
                    const UserDataModel& user = *param.UserModel;
                    // Only the level comes from the gate; world and stage index remain those the
                    // player was last at.
                    param.DataWorld = New<DataWorld>(level, user.LastWorld(), user.LastStageIndex());
                  }});
    auto& battle = _field->Battle();
    battle.CheckAutoButton();
    Fight fight;
    _field->PlayUntil(
        [&] {
          auto hero = _field->Hero();
          // A dead hero counts as exactly 0, which PlayGate later takes as the sign of a fall. 300
          // of 1200 health gives 0.25.
          const double health = hero->IsDie() ? 0 : double(hero->CurrentHp()) / double(hero->Status()->MaxHp());
          fight.LeastHealth = std::min(fight.LeastHealth, health);
          // Follows the running minimum for 60 seconds and then stands still. A low of 0.6 at 40 s
          // and of 0.2 at 90 s leave 0.6 here and 0.2 in LeastHealth.
          if (battle.PlayTime() < 60) fight.LeastAtFirst = fight.LeastHealth;
          if (part == Part::Hands) hands.Look();
          return _field->IsLost();
        },
        600);
    fight.Kills = battle.MonsterKill();
    fight.Lasted = battle.PlayTime();
    return fight;
  }

private:
  // Comes first so that the temporary home exists before the constructor copies the save into it,
  // and goes only after the engine and the server.
  TemporaryHome _home;
  std::optional<Engine> _engine;
  std::optional<Services> _server;
  std::optional<FieldRun> _field;
};
}  // namespace

int PlayGate(const Plan& plan) {
  if (plan.From.empty()) {
    std::printf("--gate needs the morning of a player: --from FOLDER/DAY\n");
    return 1;
  }
  constexpr int32_t tries = 3;
  Defender defender(plan);
  for (auto& level : WorldMaster::By<&WorldMaster::WorldType>("Defence")) {
    if (level->Index < plan.Gate) continue;
    const auto row = DefenceBattleMaster::Get(level->Index);
    std::printf("level %2d, %d kills to the next\n", level->Index, row->ClearKill);
    bool isCleared = false;
    // The first pair is spelled out because it alone gives the list its type; the braces after it
    // are converted to that.
    for (auto [part, name] :
         {std::pair(Part::None, "looks on"), {Part::Switches, "switches"}, {Part::Hands, "by hand"}}) {
      std::printf("  %s:", name);
      for (int32_t round = 0; round < tries; ++round) {
        const Fight fight = defender.Defend(level, part);
        // One good try is enough, whichever of the nine it is: three parts with three tries each.
        isCleared |= fight.Kills >= row->ClearKill;
        std::printf("  %3d kills for %d points, health %3.0f %%", fight.Kills,
                    New<DataDefenceBattle>(row)->GetReward(fight.Kills), fight.LeastAtFirst * 100);
        fight.LeastHealth > 0 ? std::printf(", then %3.0f %%;", fight.LeastHealth * 100)
                              : std::printf(", fell at %3.0f s;", fight.Lasted);
        std::fflush(stdout);
      }
      std::printf("\n");
    }
    if (!isCleared) break;
  }
  return 0;
}
