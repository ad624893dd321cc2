/*
 * Checks what each mission type counts, by tables of cases that pair a type with a play and the
 * count expected after it. CheckMissionCases takes a case through its life: Before sets up the
 * field, HandlerFor builds a handler, two starts and the play follow, then a release and the same
 * play again. Whatever Before does is already there when the handler starts, which is how the
 * tables test types that read existing progress. The last two tests cover a restart after growth
 * and a quest begun through the mission manager.
 */
#include <gtest/gtest.h>

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/time/NTP.h"
#include "battle/missions/MissionField.h"
#include "battle/missions/MissionHandler.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/ranking/RankManager.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/shop/DataShop.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/item/UserItemRepository.h"
#include "domain/userdata/mission/UserMissionEntity.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "engine/core/Calendar.h"
#include "engine/core/Format.h"
#include "engine/core/TimeSpan.h"
#include "master/companion/PetMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/EquipEnums.h"
#include "master/define/StageEnums.h"
#include "master/item/ChestLevelMaster.h"
#include "master/item/EquipMaster.h"
#include "master/mission/MissionMaster.h"

namespace {
using MissionStep = std::function<void(MissionField&)>;

// Target matters to some types beyond completion, and the count may pass it: StageClearTargetCount
// expects 4 with a target of 3. An empty Before is skipped.
struct MissionCase {
  const char* Kind;
  int32_t Count;  // after the play
  MissionStep Play;
  int32_t Param = 0, Target = 1000;
  MissionStep Before;
};

// The row is made in memory and handed straight to the handler, so the mission table plays no
// part. The handler comes back unstarted, and the caller starts and releases it.
Ref<MissionHandler> HandlerFor(const MissionCase& wanted) {
  auto row = New<MissionMaster>();
  row->MissionId = 9000;
  row->Category = "Challenge";
  row->MissionType = wanted.Kind;
  row->TargetValue = wanted.Target;
  row->Param = wanted.Param;
  row->Param2 = 1;
  return MissionHandler::Get(New<UserMissionModel>(New<UserMissionEntity>(), New<DataMission>(row)));
}

// The lambda keeps the bare pointer, so the text must outlive it, as the string literals in the
// tables do.
MissionStep In(const char* worldType) {
  return [=](MissionField& field) { field.PretendWorld(worldType); };
}

// Sends both ends of a battle, so one play serves types that count starts and types that count
// clears.
void StartAndClear(MissionField& field) {
  field->SendGameStart();
  field->SendBattleClear();
}

/// Ten pieces of gear, thirty skills, a premium chest of each, two packs and a step-up pack.
void GoShopping(MissionField& field) {
  // PlayGacha expects 42 from this: 10 pieces, 30 skills and the two premium chests. The packs add
  // nothing there, but they make up the 3 of UseShopPurchase.
  for (int32_t id : {1002, 1103, 1201, 1301, 4001, 4002, 4101}) field->SendBuyShop(New<DataShop>(id));
}

// With Param 1 the two helmet calls count, so UpgradeEquip expects 2, while 99 takes all three.
// UpgradeEquipTarget expects 7 for the helmet: the later 4 doesn't lower it.
void LevelGear(MissionField& field) {
  field->SendUpgradeEquip(E_EquipSlot::Helmet, 7);
  field->SendUpgradeEquip(E_EquipSlot::Helmet, 4);
  field->SendUpgradeEquip(E_EquipSlot::Boots, 9);
}

// CharacterLevelUp counts 3 without a Param but only 1 with Param 3, so there the Param picks one
// of the levels. A second round after AscendCount has changed brings it to 2.
void LevelHeroThrice(MissionField&) {
  for (int32_t i = 0; i < 3; ++i) PlaySession::CurrentHero()->LevelUp();
}

/// One who isn't in the fight.
void GrowHero(MissionField& field, int32_t level) {
  // The hero goes into the store before the event is sent, so a handler that looks the heroes up
  // finds the new level. The Uid is fixed, so calls with levels 1 and 2 are about one hero.
  auto hero = New<UserCharacterEntity>();
  hero->Uid = 77;
  hero->HeroId = 77;
  hero->GrowLevel = level;
  App::Repository()->Character()->Set(hero);
  field->SendUpgradeCharacterGrowLevel(level);
}

template <class... Values>
void Raise(Observable<Values...>& stream) {
  // The cast isn't checked: the stream must really be a Subject, or the behaviour is undefined.
  // Send passes no value, so a stream that carries one, like OnStageRank, has to be cast and sent
  // by the case itself.
  static_cast<Subject<Values...>&>(stream).Send();
}

std::vector<MissionCase> FightCases() {
  auto killBoth = [](MissionField& f) { f.KillSlime(), f.KillBoss(); };
  // Switches off, then on. The count of 1 shows that only one of the two directions counts.
  auto toggle = [](MissionField& f) {
    for (bool on : {false, true}) f->SendAutoBattleToggle(on);
  };
  auto dashWithTwoHeroes = [](MissionField& f) {
    Raise(f.Hero()->OnDashStart());
    // The change gives the player a hero to control anew, and the second dash is raised on that
    // one. A handler that listened only to the hero present at its start would stop at 1.
    f.Run(f->PlayerManager()->ChangeHero(PlaySession::CurrentHero()->DataCharacter()));
    Raise(f->PlayerManager()->ControlHero()->OnDashStart());
  };
  // The start and the end on the first day count as one login together, and the end on the next
  // day makes it 2.
  auto logIn = [](MissionField& f) {
    f->SendGameStart(), f->SendGameEnd();
    Calendar::Skip(TimeSpan::FromDays(1));
    f->SendGameEnd();
  };
  auto stayOvernight = [](MissionField& f) {
    f->SendGameStart();
    Calendar::Skip(TimeSpan::FromDays(1));
    // Here the new day arrives through the user's StartDay, with no second game start or end.
    f.User()->StartDay();
  };
  auto comeBackNextMonth = [](MissionField& f) {
    f->SendGameStart();
    const DateTime today = App::Ntp()->UtcNow();
    // Looks for a later date with the same day of the month, so a handler that compared day
    // numbers alone would miss the login. From 15 January it tries 28, 29 and 30 days and stops at
    // 31, on 15 February. From the 31st it runs on past a shorter month.
    int32_t days = 28;
    while ((today + TimeSpan::FromDays(days)).Day() != today.Day()) ++days;
    Calendar::Skip(TimeSpan::FromDays(days));
    f->SendGameStart();
  };
  // A row with an empty play gets its count from the start alone: WorldClearCount for world 1
  // expects 1 once BestRecordWorld is 2. Rows that differ only in Param or Target show what is
  // left out, such as AscendTarget with 1 against 2.
  return {
      {"MonsterKill", 2, killBoth},
      {"BossKill", 1, killBoth},
      {"MonsterCombo", 2, killBoth},
      {"UseSkill", 1, [](auto& f) { Raise(f.Hero()->OnActiveSkill()); }},
      {"UseDash", 2, dashWithTwoHeroes},
      {"AutoBattle", 1, toggle},
      {"AutoBattle", 1, [=](auto& f) { toggle(f), toggle(f); }, 0, 1,
       [](auto&) { App::FlashMemory()->SetAutoBattle(true); }},
      {"AutoSkill", 1, [](auto& f) { f->SendAutoSkillToggle(true); }, 0, 1,
       [](auto& f) { f->ActiveSkills()->StopAutoSkill(); }},
      {"PlayNormal", 0, StartAndClear},
      {"PlayNormal", 1, StartAndClear, 0, 9, [](auto& f) { f->DataWorld()->SetBossStage(); }},
      {"StageClearCount", 1, StartAndClear},
      {"StageClearCount", 0, StartAndClear, 0, 9, In("Defence")},
      {"StageClearTarget", 1, StartAndClear},
      {"StageClearTargetCount", 4, StartAndClear, 0, 3,
       [](auto& f) { f.User()->Saved().BestRecordWorld = 1, f.User()->Saved().BestRecordStageIndex = 5; }},
      {"WorldClear", 1, StartAndClear, 5, 1},
      {"WorldClearCount", 1, StartAndClear, 1},
      {"WorldClearCount", 0, StartAndClear, 2},
      {"WorldClearCount", 1, [](auto&) {}, 1, 1, [](auto& f) { f.User()->Saved().BestRecordWorld = 2; }},
      {"Ascend", 1, [](auto& f) { f->SendAscend(10); }},
      {"AscendTarget", 1, [](auto& f) { f->SendAscend(10); }, 1},
      {"AscendTarget", 0, [](auto& f) { f->SendAscend(10); }, 2},
      {"LoginCount", 2, logIn},
      {"LoginCount", 2, stayOvernight},
      {"LoginCount", 2, comeBackNextMonth},
  };
}

std::vector<MissionCase> ModeCases() {
  // The world has to be set first, because the second call reads it back from the scene param.
  auto fastClear = [](MissionField& f) { f.PretendWorld("Defence"), f->SendFastClear(f->SceneParam()->DataWorld); };
  // Sends two modes, of which PlayLeague must count one.
  auto bothModes = [](MissionField& f) {
    f->SendPlaySpecialMode(E_SpecialGameMode::PVP), f->SendPlaySpecialMode(E_SpecialGameMode::Raid);
  };
  auto lookAround = [](MissionField& f) { f->SendLookAt(E_Contents::League), f->SendLookAt(E_Contents::Raid); };
  // For FarmingDungeonClear the Target decides whether the clear counts at all: the same play
  // gives 1 with a target of 1 and 0 with 4. RankStage takes over the rank it is sent, 17, as its
  // count.
  return {
      {"PlayDungeon", 1, StartAndClear, 0, 9, In("FarmingDungeon")},
      {"PlayDungeonGroup", 0, StartAndClear, 0, 9, In("FarmingDungeon")},
      {"PlayChallenge", 1, StartAndClear, 0, 9, In("Challenge")},
      {"PlayNoDieBoss", 1, StartAndClear, 0, 9, In("NoDieBoss")},
      {"PlayNoDieBoss", 0, fastClear},
      {"PlayDefence", 1, fastClear},
      {"PlayWorldType", 1, fastClear, int32_t(E_WorldType::Defence)},
      {"FarmingDungeonClear", 1, StartAndClear, 0, 1, In("FarmingDungeon")},
      {"FarmingDungeonClear", 0, StartAndClear, 0, 4, In("FarmingDungeon")},
      {"ChallengeTowerClear", 1, StartAndClear, 1, 3, In("Challenge")},
      {"ChallengeTowerClear", 0, StartAndClear, 2, 3, In("Challenge")},
      {"PlayLeague", 1, bothModes},
      {"LookAt", 1, lookAround, int32_t(E_Contents::League)},
      {"PlayRaid", 1, StartAndClear, 0, 9, In("Raid")},
      {"RaidCreate", 1, [](auto&) { Raise(App::Raid()->OnRaidCreate()); }},
      {"RaidJoin", 1, [](auto&) { Raise(App::Raid()->OnRaidJoin()); }},
      {"RankStage", 17, [](auto&) { static_cast<Subject<int32_t>&>(App::Rank()->OnStageRank()).Send(17); }},
  };
}

std::vector<MissionCase> GrowthCases() {
  // The Param must match the grade reached: the rise to 6 isn't counted again for 5, so Legend and
  // Mythic get 1 each, and Abyss with 7 gets none.
  auto gradeUp = [](MissionField& f) { f->SendGradeUpEquip(5), f->SendGradeUpEquip(6); };
  // The larger value comes first on purpose of the check: UpgradeAscend counts the 2 calls, while
  // UpgradeAscendTarget keeps the best, 6, not the last, 2, or the sum, 8. The skill play below
  // works alike.
  auto upgradeAscend = [](MissionField& f) { f->SendUpgradeAscend(6), f->SendUpgradeAscend(2); };
  auto upgradeSkill = [](MissionField& f) { f->SendSkillUpgrade(6), f->SendSkillUpgrade(2); };
  // Three calls on two lines expect 2, so LabAbility doesn't simply count calls.
  auto research = [](MissionField& f) {
    for (int32_t line : {1, 1, 2}) f.User()->LevelupLabAbility(line);
  };
  // Both kinds of patrol count without a Param, and only one of them with Param 1.
  auto patrol = [](MissionField& f) { f.User()->PatrolRewardStamp(1), f.User()->PatrolFastCountAdd(); };
  auto grow = [](MissionField& f) { GrowHero(f, 1), GrowHero(f, 2); };
  auto gainGear = [](MissionField&) {
    for (int32_t overGrade : {0, 1}) {
      auto piece = New<UserEquipEntity>();
      piece->EquipId = EquipMaster::By<&EquipMaster::Grade>(4).First()->id;
      // Grade 4 with an OverGrade of 1 makes 5, so of the two pieces only the second counts for
      // GetEquip with Param 5.
      piece->OverGrade = overGrade;
      App::Repository()->Equip()->Add(piece);
    }
  };
  auto rewear = [](MissionField&) {
    auto hero = PlaySession::CurrentHero();
    // The new model is made from the entity of the weapon already worn, so ChangeEquip counts the
    // act of setting a slot, even without a different item.
    hero->SetEquip(E_EquipSlot::Weapon, New<UserEquipModel>(hero->GetEquip(E_EquipSlot::Weapon)->ToEntity(), 0));
  };
  auto raisePet = [](MissionField&) {
    auto pets = New<UserPetUseCase>();
    const int32_t dog = PetMaster::GetList().First()->id;
    pets->Add(dog, 1000);
    auto model = pets->GetModel(dog);
    for (int32_t level = 0; level < 2; ++level) model->LevelUp();
    // The levels are raised on the model, and this hands them to the use case in one go, after
    // which PetUpgradeTarget reads 2.
    pets->Update(model);
  };
  // The second UserLevel row levels up before the start and still expects 2, so the type takes the
  // level itself and doesn't count the steps it has seen.
  return {
      {"UpgradeEquip", 2, LevelGear, 1},
      {"UpgradeEquip", 3, LevelGear, 99},
      {"UpgradeEquipTarget", 7, LevelGear, 1},
      {"UpgradeEquipTarget", 1, LevelGear, 0},
      {"ChangeEquip", 1, rewear},
      {"GetEquip", 1, gainGear, 5},
      {"UpgradeLegend", 1, gradeUp, 5},
      {"UpgradeMythic", 1, gradeUp, 6},
      {"UpgradeAbyss", 0, gradeUp, 7},
      {"UseEquipRenewal", 1, [](auto& f) { f->SendEquipRenewal(); }},
      {"FusionEquip", 4, [](auto& f) { f->SendEquipFusion(4); }},
      {"UpgradeEquipRubyLevel", 1, [](auto& f) { f->SendUpgradeEquipRubyLevel(4); }},
      {"UpgradeAscend", 2, upgradeAscend},
      {"UpgradeAscendTarget", 6, upgradeAscend},
      {"VarkelUpgrade", 1, [](auto& f) { f->SendVarkelUpgrade(3); }},
      {"CharacterGrowLevelUp", 2, grow},
      {"CharacterGrowLevelUp", 1, grow, 1},
      {"CharacterLevelUp", 3, LevelHeroThrice},
      {"CharacterLevelUp", 1, LevelHeroThrice, 3},
      {"CharacterLevelUp", 2,
       [](auto& f) { LevelHeroThrice(f), f.User()->Saved().AscendCount = 1, LevelHeroThrice(f); }, 3},
      {"UserLevel", 2, [](auto& f) { f.User()->LevelUp(); }},
      {"UserLevel", 2, [](auto&) {}, 0, 1, [](auto& f) { f.User()->LevelUp(); }},
      {"SkillUpgrade", 2, upgradeSkill},
      {"SkillUpgradeTarget", 6, upgradeSkill},
      {"PetUpgradeTarget", 2, raisePet},
      {"SkillAwaken", 1, [](auto& f) { f->SendSkillAwaken(nullptr); }},
      {"LabAbility", 2, research},
      {"LabAbility", 1, [](auto&) {}, 0, 1, [](auto& f) { f.User()->LevelupLabAbility(1); }},
      {"Patrol", 2, patrol},
      {"Patrol", 1, patrol, 1},
  };
}

std::vector<MissionCase> SpendingCases() {
  // Negative changes are uses and gains are ignored: item 20 gives 5 + 2 = 7. The 5 spent of item
  // 30 must stay out, as Param names item 20.
  auto useItems = [](MissionField&) {
    for (int64_t change : {20, -5, 3, -2}) App::Repository()->Item()->Add(20, change);
    for (int64_t change : {20, -5}) App::Repository()->Item()->Add(30, change);
  };
  // Pointing the premium group at another level key takes one pull off PlayGacha, 41 in place of
  // 42.
  auto sharePremiumLevel = [](MissionField&) {
    for (auto& row : ChestLevelMaster::By<&ChestLevelMaster::GroupKey>(3000)) row->ShareLevelKey = 1000;
  };
  auto spendFortunes = [](MissionField& f) {
    // Spends 4,000,000,000 in all, above the 2,147,483,647 an int32_t holds. The count must stop
    // at that maximum and not wrap around. Coins are added before each removal to cover it.
    for (int32_t i = 0; i < 2; ++i) f.User()->AddCoin(2'000'000'000), f.User()->RemoveCoin(2'000'000'000);
  };
  // Runs as Before, so the purchases are already waiting when the handler starts. Both count as
  // purchases, but only one as a package.
  auto getWhatWasLeftPending = [](MissionField& f) {
    for (int32_t id : {3001, 4002}) f.User()->AddIAP("left pending", New<DataShop>(id)->PurchaseKey(), id);
  };
  return {
      {"UseGem", 30, [](auto& f) { f.User()->AddGem(50, false), f.User()->RemoveGem(30); }},
      {"UseCoin", INT32_MAX, spendFortunes},
      {"UseEnergy", 5, [](auto& f) { f->SendUseEnergy(5); }},
      {"UseItem", 7, useItems, 20},
      {"UseShopEquip", 11, GoShopping},
      {"UseShopSkill", 30, GoShopping},
      {"UseShopPet", 30, GoShopping},
      {"UseShopPayGacha", 1, GoShopping, 3000},
      {"UseShopPackage", 2, GoShopping},
      {"UseShopPurchase", 3, GoShopping},
      {"UseShopPackage", 1, [](auto&) {}, 0, 1, getWhatWasLeftPending},
      {"UseShopPurchase", 2, [](auto&) {}, 0, 1, getWhatWasLeftPending},
      {"PlayGacha", 42, GoShopping},
      {"PlayGacha", 41, GoShopping, 0, 99, sharePremiumLevel},
  };
}

/// A second start neither doubles nor forgets, and a released handler is deaf.
void CheckMissionCases(const std::vector<MissionCase>& cases) {
  for (auto& wanted : cases) {
    SCOPED_TRACE(Format("{0} with {1}", wanted.Kind, wanted.Param));
    // A new field for each case, since plays move the clock, spend money and swap heroes.
    MissionField field;
    // Must come before the first start, or the rows with an empty play would have nothing to find.
    if (wanted.Before) wanted.Before(field);
    auto handler = HandlerFor(wanted);
    handler->Start();
    handler->Start();
    wanted.Play(field);
    EXPECT_EQ(handler->Model()->Current(), wanted.Count);
    handler->Release();
    // The same events once more, now without a listener: MonsterKill must stay at 2, where 4 would
    // mean that the release left a subscription behind.
    wanted.Play(field);
    EXPECT_EQ(handler->Model()->Current(), wanted.Count);
  }
}
}  // namespace

TEST(MissionKinds, OfTheField) { CheckMissionCases(FightCases()); }
TEST(MissionKinds, OfTheModes) { CheckMissionCases(ModeCases()); }
TEST(MissionKinds, OfGrowth) { CheckMissionCases(GrowthCases()); }
TEST(MissionKinds, OfSpending) { CheckMissionCases(SpendingCases()); }

TEST(MissionKinds, StepsOfGrowthOutlastTheNextBattle) {
  MissionField field;
  // Only the type is given. Param stays 0 and the play is empty, as the test acts by itself.
  auto handler = HandlerFor({"CharacterGrowLevelUp"});
  handler->Start();
  GrowHero(field, 1);
  // Starting the same handler again must keep the step already counted, not reset it or count it
  // twice.
  handler->Start();
  EXPECT_EQ(handler->Model()->Current(), 1);
}

TEST(MissionKinds, AQuestForGearThatCannotRiseIsDoneAtOnce) {
  MissionField field;
  ReplaceRows<MissionMaster>(
      &MissionMaster::MissionId,
      R"([{"MissionId":1,"Category":"Quest","index":1,"MissionType":"UpgradeEquip","TargetValue":5}])");
  field.BeginMissions();
  EXPECT_FALSE(field.Mission(1)->IsComplete());
  // Raises the worn weapon until it can go no further. The mission asks for 5 upgrades, and the
  // next BeginMissions has to complete it all the same, or the quest could never be finished.
  for (auto weapon = PlaySession::CurrentHero()->GetEquip(E_EquipSlot::Weapon); !weapon->IsMaxLevel();)
    weapon->LevelUp();
  field.BeginMissions();
  EXPECT_TRUE(field.Mission(1)->IsComplete());
}
