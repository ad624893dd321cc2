/*
 * Fills the fusion panel by hand or automatically, runs fusions and checks which pieces are used
 * up and which are spared. Automatic filling has to pass over pieces worth wearing, judged by
 * strength with levels and effects included, as well as worn, locked and preset ones. The expected
 * counts follow from four pieces making one. The last tests cover the question before a costly
 * fusion, the early save and a lock set after the pick.
 */
#include "GearGame.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/preset/UserPresetRepository.h"
#include "master/define/E_Localize.h"
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/fusion/EquipFusionPanel.h"
#include "ui/main/PanelManager.h"

namespace {
void OpenFusionPanel(GearGame& game) { game.Await(PanelManager::Instance()->Show<EquipFusionPanel>(nullptr)); }
}  // namespace

TEST(EquipFusions, ManyAtOnceTakeFullGroupsOfFreePiecesOnly) {
  GearGame game;
  const auto worn = SampleGear::Wear(11201);
  // Of these eleven, the locked one and the one in the preset are not free, which leaves nine. Two
  // groups of four give two new pieces, so the total falls by six and the ninth stays.
  const auto swords = SampleGear::Give(11201, 11);
  game.Lock(swords.Last());
  auto preset = New<UserPresetEntity>();
  preset->Equips = {swords[5]->Uid()};
  App::Repository()->Preset()->Set(preset);
  const int32_t pieces = game.PieceCount();
  OpenFusionPanel(game);
  for (const char* control : {"multi", "grade2", "autoFill"}) game.Tap(control);
  EXPECT_EQ(game.TextOf("count"), "9/160");

  game.DoubleTap("fuse");
  game.DismissReward();
  EXPECT_EQ(game.PieceCount(), pieces - 8 + 2);
  EXPECT_EQ(game.User()->FusionCount(), 2);
  for (auto& spared : {worn, swords.Last(), swords[5], swords[0]}) EXPECT_TRUE(game.Stored(spared));
  EXPECT_EQ(game.TextOf("count"), "0/160");
}

TEST(EquipFusions, AutoLeavesTheBestOfEachKindThatBeatsTheWornPiece) {
  GearGame game;
  constexpr int32_t wornBow = 11105, sword = 11301, axe = 11303, bow = 11305;
  SampleGear::Wear(wornBow);
  const auto swords = SampleGear::Give(sword, 5);
  const auto onlyAxe = SampleGear::Give(axe, 1).First(), onlyBow = SampleGear::Give(bow, 1).First();
  for (int levels = 0; levels < 5; ++levels) swords[0]->LevelUp();
  New<UserEquipUseCase>()->Update(swords[0]);
  OpenFusionPanel(game);
  // Picks a cell by hand before autoFill, which mustn't change the outcome. Of seven pieces the
  // best sword, the only axe and the only bow beat the worn bow and are left out, so four remain.
  for (const char* control : {"multi", "grade3", "list/cell[0]", "autoFill"}) game.Tap(control);
  EXPECT_EQ(game.TextOf("count"), "4/160");
  game.DoubleTap("fuse");
  game.DismissReward();
  for (auto& best : {swords[0], onlyAxe, onlyBow}) EXPECT_TRUE(game.Stored(best));
  EXPECT_FALSE(game.Stored(swords[1]));
}

TEST(EquipFusions, AutoTakesTheWeakestAndLeavesTheStrongestToWear) {
  GearGame game;
  constexpr int32_t sword = 11301, hammer = 11304, vest = 13301;
  SampleGear::Wear(vest);
  const auto swords = SampleGear::Give(sword, 2), hammers = SampleGear::Give(hammer, 2),
             vests = SampleGear::Give(vest, 3);
  // The hammer stands here twice and so gets two levels, the sword one. Both raised pieces have to
  // stay, while their unraised twins go into the fusion.
  for (auto& raised : {swords[0], hammers[0], hammers[0]}) {
    raised->LevelUp();
    New<UserEquipUseCase>()->Update(raised);
  }
  OpenFusionPanel(game);
  for (const char* control : {"single", "grade3", "autoFill", "fuse"}) game.Tap(control);
  game.DismissReward();
  for (auto& strong : {swords[0], hammers[0]}) EXPECT_TRUE(game.Stored(strong));
  for (auto& weak : {swords[1], hammers[1]}) EXPECT_FALSE(game.Stored(weak));
}

TEST(EquipFusions, AutoLeavesWhatIsStrongerThanAWornPieceOfABetterGrade) {
  GearGame game;
  SampleGear::Wear(SampleGear::EpicSword);
  const auto swords = SampleGear::Give(11201, 4);
  // With thirty levels this sword beats the fresh epic one that is worn, although its grade is
  // lower. The other three don't, so three are filled in, short of a full group.
  for (int levels = 0; levels < 30; ++levels) swords[2]->LevelUp();
  New<UserEquipUseCase>()->Update(swords[2]);
  OpenFusionPanel(game);
  for (const char* control : {"multi", "grade2", "autoFill"}) game.Tap(control);
  EXPECT_EQ(game.TextOf("count"), "3/160");
}

TEST(EquipFusions, AutoSparesNoPieceThatTheGearWindowCallsWeaker) {
  GearGame game;
  const auto worn = SampleGear::Wear(SampleGear::CommonSword);
  // Twenty levels make the common sword stronger than fresh pieces of grade 3, so none of those
  // four is worth keeping and all are filled in.
  for (int levels = 0; levels < 20; ++levels) worn->LevelUp();
  New<UserEquipUseCase>()->Update(worn);
  New<UserCharacterUseCase>()->Update(game.Hero());
  for (int32_t better : {11301, 11302, 11303, 11305}) SampleGear::Give(better, 1);
  OpenFusionPanel(game);
  for (const char* control : {"multi", "grade3", "autoFill"}) game.Tap(control);
  EXPECT_EQ(game.TextOf("count"), "4/160");
}

TEST(EquipFusions, AutoLeavesWhatIsStrongerByItsEffects) {
  constexpr int32_t moreWeaponLevels = 1503;
  GearGame game;
  const auto swords = SampleGear::Give(SampleGear::EpicSword, 6);
  const auto effect = New<UserEquipSkill>();
  effect->SkillId = moreWeaponLevels;
  for (auto& sword : swords) {
    sword->RerollSubSkill(sword == swords[3] ? List{effect} : List<Ref<UserEquipSkill>>());
    // The second sword also beats the worn first one, by a level, but the fourth gains more from
    // its effect. Only the best of a kind is returned, so the second isn't in the answer.
    if (sword == swords[1]) sword->LevelUp();
    New<UserEquipUseCase>()->Update(sword);
  }
  game.Hero()->SetEquip(E_EquipSlot::Weapon, swords.First());
  New<UserCharacterUseCase>()->Update(game.Hero());
  EXPECT_THAT(EquipActions::ToWear(swords), testing::ElementsAre(swords[3]->Uid()));
}

TEST(EquipFusions, AutoSaysWhyItFindsNothing) {
  GearGame game;
  // Four pieces would make a group, but each is the only one of its id and worth wearing, so all
  // are spared and the panel has to say so.
  for (int32_t piece : {11201, 12201, 13201, 14201}) SampleGear::Give(piece, 1);
  OpenFusionPanel(game);
  for (const char* control : {"grade2", "autoFill"}) game.Tap(control);
  EXPECT_TRUE(game.Shows(Localize::Get("FusionAutoSpares")));
}

TEST(EquipFusions, TheBestGradeIsFusedOnlyAfterAYesAsItGetsNoBetter) {
  GearGame game;
  SampleGear::Give(11401, 5);  // one of them is left to wear
  OpenFusionPanel(game);
  for (const char* control : {"grade4", "autoFill", "fuse", "no"}) game.Tap(control);
  EXPECT_EQ(New<UserEquipUseCase>()->GetAllByGrade(4).Count(), 5);
  for (const char* control : {"autoFill", "fuse", "yes"}) game.Tap(control);
  // Five less the four fused, plus the one result, which stays in grade 4, makes two. After the no
  // above, autoFill is needed again before the second try.
  EXPECT_EQ(New<UserEquipUseCase>()->GetAllByGrade(4).Count(), 2);
}

TEST(EquipFusions, TheSaveHoldsTheResultBeforeTheAnimationEnds) {
  GearGame game;
  // The worn piece has rubies in it too, but isn't fused. Only the five in the first picked sword
  // count, and three tenths of them, 1.5, round to 2; both together would give 3.
  game.SpendRubies(SampleGear::Wear(11301), 5);
  const auto swords = SampleGear::Give(11301, 4);
  game.SpendRubies(swords.First(), 5);
  const int32_t pieces = game.PieceCount(), rubies = game.User()->Ruby();
  OpenFusionPanel(game);
  game.Tap("grade3");
  game.Pick({0, 1, 2, 3});
  for (const char* control : {"fuse", "no"}) game.Tap(control);
  EXPECT_EQ(game.PieceCount(), pieces);

  game.Pick({0, 1, 2, 3});
  for (const char* control : {"fuse", "yes"}) game.Tap(control);
  ASSERT_FALSE(game.Shows("dismiss"));
  game.Restart();
  EXPECT_EQ(game.PieceCount(), pieces - 3);
  EXPECT_EQ(New<UserEquipUseCase>()->GetAllByGrade(4).Count(), 1);
  EXPECT_EQ(game.User()->Ruby(), rubies + 2);
}

TEST(EquipFusions, APieceThatWasLockedSinceItWasPickedStopsTheRun) {
  GearGame game;
  SampleGear::Wear(11301);
  const auto swords = SampleGear::Give(11301, 4);
  OpenFusionPanel(game);
  game.Tap("grade3");
  game.Pick({0, 1, 2, 3});
  // Locked behind the panel's back, after the pick was accepted. The fusion itself has to look
  // again, and one locked piece stops the whole group, so all four stay.
  game.Lock(swords[2]);
  game.Tap("fuse");
  game.Says(E_Localize::SYSTEM_ERROR_UNKNOWN);
  for (auto& sword : swords) EXPECT_TRUE(game.Stored(sword));
}
