/*
 * Plays the equipment windows over a running first-world battle and checks that their effects hold
 * when a restart, the next battle or a return to the title cuts in. Pieces come from SampleGear,
 * and named controls are then tapped as a player would. Results are read from the fighting hero,
 * the fusion count, the mission counters and the windows on show.
 */
#include "GearGame.h"
#include "app/flow/NextBattle.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/TestRows.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/mission/DataMission.h"
#include "domain/ports/IScenes.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/mission/UserMissionUseCase.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/net/Network.h"
#include "master/define/E_Mission.h"
#include "master/define/EquipEnums.h"
#include "tools/players/SampleGear.h"
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/equipment/upgrade/EquipGradeUpPopups.h"

namespace {
// Runs four fixed rounds of half a second, each dealing with one thing: a popup is sent back,
// otherwise story is skipped. The caller isn't told whether anything is left.
void ClearTheScreen(Driver& game) {
  for (int round = 0; round < 4; ++round) {
    game.Wait(0.5);
    App::Popup()->IsPopup() ? game.Back() : Starts::SkipStory(game);
  }
}

// Adds up the progress of all missions of the fusion kind, so one fusion may raise the sum by more
// than one. Callers therefore compare two readings by greater than.
int32_t FusionsThatMissionsHaveCounted() {
  int32_t count = 0;
  for (auto& mission : New<UserMissionUseCase>()->GetAll()) {
    if (mission->Data()->Mission() == E_Mission::FusionEquip) count += mission->Current();
  }
  return count;
}
}  // namespace

TEST(EquipInBattle, TheFightingHeroTakesANewWeaponAndTheFusionTabOpens) {
  TestGame game({.Start = Starts::FirstWorldBattle});
  ClearTheScreen(game);
  SampleGear::Give(SampleGear::EpicBow, 1);
  game.Open<EquipDetailPopup>(E_EquipSlot::Weapon);
  for (const char* control : {"list/cell[0]", "equip", "close"}) game.Tap(control);
  // The hero is taken from the battle and not from the user's data, so the check fails if the
  // weapon is stored but doesn't reach the fight in progress.
  const auto fighter = BattleManager::Instance()->PlayerManager()->ControlHero();
  EXPECT_EQ(fighter->DataHero()->DataEquipWeapon()->WeaponType(), E_WeaponType::Bow);

  const int64_t fusions = PlaySession::CurrentUser()->FusionCount();
  ClearTheScreen(game);
  game.Tap("fusionTab");
  game.Wait(1);
  Starts::SkipStory(game);
  game.Wait(1);
  for (const char* control : {"autoFill", "fuse"}) game.Tap(control);
  EXPECT_EQ(PlaySession::CurrentUser()->FusionCount(), fusions + 1);
  EXPECT_FALSE(game.Shows("fusionTab/new"));
}

TEST(EquipInBattle, AFusionCountsForMissionsAlsoWhereTheGameIsClosedWhileItsResultShows) {
  TestGame game({.Start = Starts::FirstWorldBattle});
  ClearTheScreen(game);
  SampleGear::Give(11101, 4);
  const int32_t before = FusionsThatMissionsHaveCounted();
  game.Tap("fusionTab");
  game.Wait(1);
  Starts::SkipStory(game);
  game.Wait(1);
  for (const char* control : {"autoFill", "fuse"}) game.Tap(control);
  // The result is awaited but not dismissed, so the restart comes while it is still open and the
  // count has to be saved by then.
  game.WaitUntil([&] { return game.Shows("dismiss"); }, 10, "the result");
  game.PutAway();
  game.Restart();
  EXPECT_GT(FusionsThatMissionsHaveCounted(), before);
}

TEST(EquipInBattle, AFusionShowsItsResultAlsoWhereTheNextBattleHasBegunBehindIt) {
  // The order matters: a comparison below sends MeltingBeforeTheTitle and what follows it to the
  // title, and the two before it into the next battle.
  enum class Moment { Question, Melting, MeltingBeforeTheTitle, SavingBeforeTheTitle };
  for (const auto moment :
       {Moment::Question, Moment::Melting, Moment::MeltingBeforeTheTitle, Moment::SavingBeforeTheTitle}) {
    SCOPED_TRACE(int(moment));
    TestGame game({.Start = Starts::FirstWorldBattle});
    SetConfig("SaveDbByFusionCount", 0);
    ClearTheScreen(game);
    SampleGear::Give(11101, 3);
    // Without raised pieces the fusion in the test above asks nothing. With these levels it needs
    // a yes, which the Question case holds back until the next battle has begun.
    for (auto& piece : New<UserEquipUseCase>()->GetAllByGrade(1)) {
      piece->OverLevelUp(5);
      New<UserEquipUseCase>()->Update(piece);
    }
    game.Tap("fusionTab");
    game.Wait(1);
    Starts::SkipStory(game);
    game.Wait(1);
    for (const char* control : {"autoFill", "fuse"}) game.Tap(control);
    if (moment != Moment::Question) game.TapAndGo("yes");
    if (moment >= Moment::MeltingBeforeTheTitle) {
      if (moment == Moment::SavingBeforeTheTitle) {
        Network::SetSignal(Network::Signal::Slow);
        game.Wait(1.4);
      }
      IScenes::Current().ToTitle();
      game.Wait(4);
      EXPECT_FALSE(game.Shows("dismiss"));
      continue;
    }
    GoToNextBattle(game);
    if (moment == Moment::Question) game.Tap("yes");
    game.WaitUntil([&] { return game.Shows("dismiss"); }, 10, "the result");
  }
}

TEST(EquipInBattle, WhoClosesAWindowEarlySeesAllTheSameWhatItHasMade) {
  constexpr int32_t renewalRune = 15;
  GearGame game(Starts::FirstWorldBattle);
  ClearTheScreen(game);
  game.Give(renewalRune, 1000);
  const auto target = SampleGear::Wear(SampleGear::EpicSword);
  // Starts a renewal with three fresh bows and returns half a second after the yes, while it is
  // still under way. The signal is set last, so it applies from the yes onwards.
  auto renew = [&](Network::Signal signal) {
    SampleGear::Give(SampleGear::EpicBow, 3);
    game.Open<EquipRenewalPopup>(target);
    if (game.Shows("ok")) game.Tap("ok");
    game.Pick({0, 1, 2});
    game.Tap("up");
    Network::SetSignal(signal);
    game.TapAndGo("yes");
    game.Wait(0.5);
  };
  for (const auto signal : {Network::Signal::Slow, Network::Signal::Good}) {  // while it saves, and while pieces melt
    SCOPED_TRACE(int(signal));
    renew(signal);
    game.TapAndGo("close");
    game.Wait(0.4);
    EXPECT_FALSE(game.Shows("anvil"));
    game.DismissResult();
    EXPECT_FALSE(App::Popup()->IsPopup());
  }

  renew(Network::Signal::Slow);
  GoToNextBattle(game);
  game.DismissResult();

  renew(Network::Signal::Slow);
  IScenes::Current().ToTitle();
  game.Wait(4);
  EXPECT_FALSE(game.Shows("shown"));
}

TEST(EquipInBattle, EachSaveKeepsWhatMissionsHaveCounted) {
  TestGame game({.Start = Starts::FirstWorldBattle});
  const int32_t before = FusionsThatMissionsHaveCounted();
  // Only the event is sent and no piece is fused, so the higher count after the restart has to
  // come from saved mission progress.
  EquipActions::Events().SendEquipFusion(1);
  New<RepositoryStoreLocal>()->UpdateWithSave();
  game.Restart();
  EXPECT_GT(FusionsThatMissionsHaveCounted(), before);
}
