/*
 * Checks fusion and the equipment list with sample gear, partly by direct calls and partly by taps
 * on the real scenes. A scene move is followed by a second of play, so that its controls are there
 * to be tapped.
 */
#include "TestGame.h"
#include "app/scene/SceneMove.h"
#include "app/side/ScFusion.h"
#include "app/side/ScItem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "master/define/EquipEnums.h"
#include "tools/players/SampleGear.h"

TEST(GearScenes, TheFusionMarkNeedsTwoMoreThatNobodyWears) {
  TestGame game;
  const auto bows = SampleGear::Give(SampleGear::EpicBow, 3);
  auto equips = New<UserEquipUseCase>();
  // The second argument lists what is worn. Of three bows, one worn leaves the two that are
  // needed; two worn leave a single one, which is too few.
  EXPECT_TRUE(ScItemPresenter::IsFusionAvailable(*equips, {bows[0]->Uid()}));
  EXPECT_FALSE(ScItemPresenter::IsFusionAvailable(*equips, {bows[0]->Uid(), bows[1]->Uid()}));
}

TEST(GearScenes, FusionNarrowsToTheMainPiecesKindAndTakesTwo) {
  TestGame game;
  const auto bows = SampleGear::Give(SampleGear::EpicBow, 4);
  SampleGear::Give(SampleGear::EpicSword, 2);
  SceneMove::ToFusion(bows.Last());
  game.Wait(1);
  for (const char* cell : {"list/cell[1]", "list/cell[2]", "list/cell[3]", "ok"}) game.Tap(cell);
  const auto rows = game.Find("list")->Get<ScFusionListView>()->DataList();
  // The main piece is selected from the start and the first two taps add one each, so the third
  // finds the fusion full and changes nothing. Four rows also mean that the two swords are not
  // listed.
  EXPECT_EQ(rows.Select([](auto& row) { return int32_t(row.IsSelected); }).Items(), std::vector({1, 1, 1, 0}));
}

TEST(GearScenes, TheListOfASlotPutsAPieceOnAndGoesBack) {
  TestGame game;
  const auto bow = SampleGear::Give(SampleGear::EpicBow, 1).First();
  SceneMove::ToItem();
  game.Wait(1);
  SceneMove::ToEquipList(PlaySession::CurrentHero(), E_EquipSlot::Weapon);
  game.Wait(1);
  for (const char* control : {"list/cell[0]", "ok", "list/cell[1]"}) game.Tap(control);
  // Compares by Uid, so it has to be the very bow that was given and not another of its kind.
  EXPECT_EQ(PlaySession::CurrentHero()->GetEquip(E_EquipSlot::Weapon)->Uid(), bow->Uid());
  EXPECT_TRUE(game.Shows("all"));
}
