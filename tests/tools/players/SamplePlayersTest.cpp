/*
 * Checks the sample players made for other tests and that an old save still loads without loss. A
 * save goes from text into a RepositoryStoreLocal, from there into the app's repository, and is
 * gathered again from the live stores as JSON, so that both ends can be compared member by member.
 * The use cases and the battle power show whether the game can work with what was loaded.
 */
#include "tools/players/SamplePlayers.h"

#include "domain/Player.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/score/Formula.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/ascend/UserAscendCharacterUseCase.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/challenge/UserChallengeUseCase.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/mission/UserEventPassUseCase.h"
#include "domain/userdata/mission/UserMissionUseCase.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "domain/userdata/preset/UserPresetUseCase.h"
#include "domain/userdata/save/AllStores.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/JsonValue.h"
#include "master/hero/HeroMaster.h"

namespace {

/// A late player's save as an early version wrote it. It is never written anew: players' files aren't either.
std::string KeptSave() {
  // The save is read from the project's own tree, next to the package folder. Both canonical and
  // value() throw if something is missing, so a lost file can't pass for an empty save.
  auto project = std::filesystem::canonical(Files::PackageFolder()).parent_path();
  return Files::Read(project / "tests/tools/players/LatePlayer.json").value();
}

// Collects the live stores into a new save and takes it through text, so that it is compared in
// the form in which it would be written.
JsonValue SaveOfStores() {
  auto save = New<RepositoryStoreLocal>();
  save->UpdateWithSave();
  return JsonValue::Read(Json::Write(*save));
}

/// Later versions may add fields, but lose or change none.
void ExpectKept(const JsonValue& before, const JsonValue& now, const std::string& path) {
  // Walks by the members of the earlier save, so members that only the later one has are never
  // looked at.
  if (auto* members = before.As<JsonValue::Members>()) {
    for (auto& [name, value] : *members) {
      // SaveTs may differ, at whatever depth it stands. The path grows with each step, as in
      // /A/0/B, and names the place in a failure.
      if (name != "SaveTs") ExpectKept(value, now[name], path + "/" + name);
    }
  } else if (auto* items = before.As<JsonValue::List>();
             items && now.As<JsonValue::List>() && now.As<JsonValue::List>()->size() == items->size()) {
    // Only lists of equal length are compared item by item. With another length, or where now
    // holds no list, the last branch compares the whole and fails with the path of the list.
    for (size_t i = 0; i < items->size(); ++i) ExpectKept((*items)[i], now[i], path + "/" + std::to_string(i));
  } else {
    EXPECT_TRUE(before == now) << path;
  }
}

// One number that depends on the hero's data as a whole, used to notice when loading has changed
// something.
int64_t PowerOf(const Player& player) { return App::Formula()->GetBattleRate(player.Hero()->DataCharacter()); }

// The member pointer says which field is the id, so one function serves all kinds of rows.
template <class Entity>
void AddUnknownRow(const List<Ref<Entity>>& records, int32_t Entity::* id) {
  // A copy of the first row, so its other fields hold plausible values; the list must therefore
  // not be empty.
  auto record = New<Entity>(*records.First());
  *record.*id = 987654;
  // Decided at compile time for each kind of row. Where there is a Uid, the copy gets its own, so
  // it doesn't pass for the row it was made from.
  if constexpr (requires { record->Uid; }) record->Uid = 98765;
  records.Add(record);
}

}  // namespace

TEST(SamplePlayers, EachIsFurtherOnAndStaysSoAfterARestart) {
  Player player;
  int64_t powerBefore = 0;
  // The order matters: each player is compared with the one before.
  for (auto sample : {E_SamplePlayer::New, E_SamplePlayer::FirstWorld, E_SamplePlayer::Late}) {
    SCOPED_TRACE(ToText(sample));
    SamplePlayers::Make(sample);
    int64_t power = PowerOf(player);
    // exchange hands back the old power and stores the new one in the same step. The first player
    // is compared with 0.
    EXPECT_GT(power, std::exchange(powerBefore, power));
    // Compares two truths: the new player must not have reached the total of stages of world 1,
    // and both others must have.
    EXPECT_EQ(player.User()->BestRecordStageTotal() >= DataWorld::GetStageTotalCount(1), sample != E_SamplePlayer::New);

    // The power must come out the same after loading again, so nothing it depends on may live only
    // in memory.
    player.Reload();
    EXPECT_EQ(PowerOf(player), power);
    player.OpenSession();
    player.CloseSession();
  }

  // The loop ends with the late player, so all that follows is about that one.
  auto hero = player.Hero();
  EXPECT_EQ(player.User()->AscendCount(), SamplePlayers::LateAscensions);
  EXPECT_EQ(App::Repository()->Equip()->GetAll().Count(), SamplePlayers::LatePieces);
  EXPECT_EQ(App::Repository()->Character()->GetAll().Count(), HeroMaster::GetList().Count());
  EXPECT_THAT(hero->ToEntity()->Equips.Items(), testing::Each(testing::Gt(0u)));
  EXPECT_THAT(hero->ToEntity()->Runes.Items(), testing::Each(testing::Gt(0u)));
  EXPECT_THAT(hero->PetIds().Items(), testing::Each(testing::Gt(0)));
  EXPECT_GT(hero->SelectAbilitySkills().Count(), 10);
}

TEST(KeptSave, LoadsWithAllThatItHolds) {
  Player player;
  App::Repository()->Set(Json::Read<Ref<RepositoryStoreLocal>>(KeptSave()));
  // The repository is filled first; the player then takes its state from there.
  player.Reload();
  ExpectKept(JsonValue::Read(KeptSave()), SaveOfStores(), "");

  // These numbers belong to the kept file and not to SamplePlayers, whose late player may change
  // without them.
  EXPECT_EQ(player.User()->AscendCount(), 10);
  EXPECT_EQ(player.Hero()->DataCharacter()->Equips().Count(), 6);
  EXPECT_GT(PowerOf(player), 0);
}

TEST(KeptSave, RowsThatTheTablesHaveLostAreKeptAndDoNoHarm) {
  Player player;
  auto stores = App::Repository();
  // Counts through the use cases, made anew at each call, so it gives what the game sees and not
  // how many rows are stored.
  auto countOfAll = [&] {
    return std::array{New<UserCharacterUseCase>()->GetAll().Count(),
                      New<UserEquipUseCase>()->GetAll().Count(),
                      New<UserMainSkillUseCase>()->GetAll(true).Count(),
                      New<UserPetUseCase>()->GetAll().Count(),
                      New<UserMissionUseCase>()->GetAll().Count(),
                      New<UserEventPassUseCase>()->GetAll().Count(),
                      New<UserChallengeUseCase>(player.User())->GetAll(0).Count(),
                      New<UserVarkelUpgradeUseCase>()->GetAll().Count(),
                      New<UserAscendUpgradeUseCase>()->GetUpgradeModels().Count(),
                      New<UserAscendUpgradeUseCase>()->GetStatusModels().Count(),
                      New<UserAscendCharacterUseCase>()->GetAll().Count()};
  };
  stores->Set(Json::Read<Ref<RepositoryStoreLocal>>(KeptSave()));
  // Taken from the save as it is, before any unknown row is added; the end of the test compares
  // with these.
  auto counts = countOfAll();
  int64_t power = PowerOf(player);

  // Going through text gives a save of its own, so the rows added below don't reach the live
  // stores before Set.
  auto save = Json::Read<Ref<RepositoryStoreLocal>>(SaveOfStores().Write());
  AddUnknownRow(save->Character, &UserCharacterEntity::HeroId);
  AddUnknownRow(save->Equip, &UserEquipEntity::EquipId);
  AddUnknownRow(save->Rune, &UserEquipEntity::EquipId);
  AddUnknownRow(save->Skill, &UserMainSkillEntity::Id);
  AddUnknownRow(save->Pet, &UserPetEntity::PetId);
  AddUnknownRow(save->Mission, &UserMissionEntity::MissionId);
  AddUnknownRow(save->EventPass, &UserEventPassEntity::Key);
  AddUnknownRow(save->Challenge, &UserChallengeEntity::Key);
  AddUnknownRow(save->VarkelUpgrade, &UserVarkelUpgradeEntity::Id);
  AddUnknownRow(save->AscendUpgrade, &UserAscendUpgradeEntity::Id);
  AddUnknownRow(save->AscendStatus, &UserAscendStatusEntity::Id);
  // From here on the rows go into lists held by other records, not into the save's own.
  AddUnknownRow(save->UserData->LabAbilty, &UserLabAbility::Id);
  AddUnknownRow(save->VarkelAbility.First()->Abilities, &UserEquipSkill::SkillId);
  AddUnknownRow(save->AscendCharacter.Last()->Equips, &UserEquipEntity::EquipId);
  AddUnknownRow(save->AscendCharacter.Last()->Skills, &UserMainSkillEntity::Id);
  // Points to the Uid that AddUnknownRow gives, so the reference leads to an unknown row and not
  // just nowhere.
  save->UserData->AppearanceCharacterUid = 98765;
  save->UserData->SkillAttack.Add(987654);
  // Runs after the rows were added, so the unknown hero gets these pets and runes as well.
  for (auto& hero : save->Character) {
    hero->Pets.Add(987654);
    hero->Runes.Add(98765);
  }
  // Written down before Set hands the save over, so later changes by the stores can't slip into
  // what is expected.
  JsonValue written = JsonValue::Read(Json::Write(*save));
  stores->Set(save);

  // The unknown rows are left out of the counts and the power, yet the last line demands that they
  // are all written out again.
  EXPECT_EQ(countOfAll(), counts);
  EXPECT_EQ(PowerOf(player), power);
  ExpectKept(written, SaveOfStores(), "");
}
