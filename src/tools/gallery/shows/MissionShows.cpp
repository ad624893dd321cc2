/*
 * Registers pictures of the mission, patrol and recovery popups. Each show first writes the wanted
 * state into the user's data or into a mission manager and then opens the popup, so the popup
 * finds that state when it comes up. The missions need a battle object behind them, which is
 * opened without being played and kept until the show closes.
 */
#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleManager.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "master/define/MissionEnums.h"
#include "master/define/ShopEnums.h"
#include "master/shop/RecoveryMaster.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "ui/mission/MissionPopup.h"
#include "ui/mission/PatrolFastPopup.h"
#include "ui/mission/PatrolPopup.h"
#include "ui/mission/RecoveryPopups.h"

namespace {

/// One daily mission is claimed, one waits for it, one is half done. Of a newcomer's, those wait that pay two things.
Ref<MissionManager> MissionsUnderWay(Driver& game) {
  auto battle = New<BattleManager>();
  // Only the mission manager is returned, and it was given the battle as a bare pointer, so the
  // reference held by this empty function is what keeps that pointer valid.
  game.AtClose([battle] {});  // which owns it until then
  battle->Open(App::Session()->SceneParam());
  game.Await(battle->Mission()->InitializeAsync(battle.get(), PlaySession::CurrentUser()));
  auto daily = battle->Mission()->GetList(E_MissionCategory::Daily);
  // The division is in whole numbers: a target of 5 gives 2, and a target of 1 gives 0, which
  // would show no progress.
  daily[0]->Set(daily[0]->Data()->TargetValue() / 2);
  for (size_t done : {1, 2}) daily[done]->Set(daily[done]->Data()->TargetValue());
  // Entries 1 and 2 have both reached their target. Claiming the first leaves the second waiting,
  // so the daily list must hold at least three missions.
  daily[1]->Rewarded();
  for (auto& mission : battle->Mission()->GetList(E_MissionCategory::CreateTime)) {
    if (mission->Data()->RewardGroup()->Rewards().Count() > 1) mission->Set(mission->Data()->TargetValue());
  }
  return battle->Mission();
}

void ShowMissions(Driver& game, E_MissionCategory category) {
  game.Open<MissionPopup>(MissionsUnderWay(game))->SetTab(category);
  game.Wait(1);
}

void ShowPatrol(Driver& game, int32_t minutes) {
  // The start is set back from the present time, so 754 minutes appear as 12 hours and 34 minutes
  // of patrol. The 64-bit factor keeps the product from overflowing, which in 32 bits would happen
  // from 35,792 minutes on.
  PlaySession::CurrentUser()->Saved().PatrolTs = App::Ntp()->UnixTimeMs() - minutes * int64_t(60000);
  game.Open<PatrolPopup>();
}

void ShowFastPatrol(Driver& game, int32_t hadToday) {
  PlaySession::CurrentUser()->Saved().PatrolFastCount = hadToday;
  game.Open<PatrolFastPopup>();
}

}  // namespace

void AddMissionShows(Gallery& gallery) {
  gallery.Add("MissionPopup", [](Driver& game) { ShowMissions(game, E_MissionCategory::Daily); });
  gallery.Add(
      "MissionPopup-Newbie", [](Driver& game) { ShowMissions(game, E_MissionCategory::CreateTime); },
      Starts::NewPlayer);
  gallery.Add("MissionPopup-Special", [](Driver& game) { ShowMissions(game, E_MissionCategory::Period); });
  gallery.Add("PatrolPopup", [](Driver& game) { ShowPatrol(game, 754); });
  gallery.Add("PatrolPopup-Locked", [](Driver& game) { ShowPatrol(game, 0); });
  gallery.Add("PatrolFastPopup", [](Driver& game) { ShowFastPatrol(game, 1); });
  gallery.Add("PatrolFastPopup-Free", [](Driver& game) { ShowFastPatrol(game, 0); });
  // The limit is asked for when the show runs, so the picture of a used-up day stays right if the
  // limit changes.
  gallery.Add("PatrolFastPopup-Over", [](Driver& game) { ShowFastPatrol(game, PatrolFastPopup::GetFastLimitCount()); });
  gallery.Add("RecoverySelectPopup", [](Driver& game) {
    auto energy = PlaySession::CurrentEnergy();
    energy->Recovery(0, E_PayType::Gem);
    // The limit is lowered to one after a gem recovery has been made, and both come before the
    // popup opens, so it is drawn from the changed values.
    energy->Master()->RecoveryGemLimit = 1;
    game.Open<RecoverySelectPopup>(energy);
    game.Wait(0.5);
  });
  gallery.Add("RecoveryChargePopup", [](Driver& game) { game.Open<RecoveryChargePopup>(nullptr); });
}
