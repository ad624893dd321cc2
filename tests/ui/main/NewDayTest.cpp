/*
 * Runs the real game across midnight and checks that daily limits come back where the player is
 * looking: in a window already open, after an advert, at a price already asked for and on the side
 * buttons. The UseUp helpers spend an allowance in the models first and then open the window that
 * shows it, so its text can be compared before and after. The tests jump close to midnight with
 * Skip, cross it, and then Wait so that the game can act on the new day. Midnight is worked out
 * from App::Ntp, in UTC.
 */
#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/rules/BuffAdsManager.h"
#include "domain/data/shop/DataShop.h"
#include "domain/ports/IRuleWindows.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/buff/UserBuffAdsModel.h"
#include "domain/userdata/recovery/UserDailyTicketModel.h"
#include "domain/userdata/recovery/UserDailyTicketUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "engine/ui/widgets/Button.h"
#include "master/define/ShopEnums.h"
#include "master/shop/RecoveryMaster.h"
#include "master/shop/ShopMaster.h"
#include "ui/ScriptedAdverts.h"
#include "ui/main/MainScreen.h"
#include "ui/main/side/SideMenu.h"
#include "ui/mission/PatrolFastPopup.h"
#include "ui/shop/SpecialShopPopup.h"
#include "ui/shop/passes/BuffAdsPopup.h"

namespace {
void UseUpFastPatrols(Driver& game) {
  // The popup's own count is asked after each use, so the loop ends at zero whatever the day's
  // limit is.
  const auto user = PlaySession::CurrentUser();
  while (PatrolFastPopup::GetFastRemainCount() > 0) user->PatrolFastCountAdd();
  game.Open<PatrolFastPopup>();
}

void UseUpBuffs(Driver& game) {
  const auto tickets = New<UserDailyTicketUseCase>()->GetModel(1);
  while (tickets->Current() > 0) tickets->Use();
  // The loop has worked on the model in hand; it is given back here, before the popup opens.
  New<UserDailyTicketUseCase>()->Update(tickets);
  MainScreen::Battle().BuffManager()->Models()[0]->AddExp(1);  // or it would be free
  game.Open<BuffAdsPopup>(MainScreen::Battle().BuffManager());
}

void UseUpRefills(Driver& game) {
  // Each pass has to raise UseCountGem, or the loop would not end. With a limit of 3 and one
  // refill already used, it runs twice.
  const auto energy = PlaySession::CurrentEnergy();
  while (energy->UseCountGem() < energy->Master()->RecoveryGemLimit) energy->Recovery(0, E_PayType::Gem);
  IRuleWindows::Current().ShowRecoverySelectPopup(energy).Forget();
  game.Settle();
}

void UseUpTrades(Driver& game) {
  const auto row = New<DataShop>(ShopMaster::By<&ShopMaster::Type>("TradeShop").First());
  // Logs as many purchases as the row allows, without paying. The popup then gets the same row, so
  // what it shows as left belongs to it.
  for (int32_t bought = 0; bought < row->LimitCount(); ++bought) PlaySession::CurrentUser()->AddShopLog(row);
  game.Open<SpecialShopPopup>("Trade", "", "", List<Ref<DataShop>>{row}, 0);
}
}  // namespace

TEST(NewDay, AWindowThatIsOpenAtMidnightOffersWhatTheNewDayBrings) {
  MainScreen game;
  game.Wait(10);  // until the day of the start has begun
  struct Case {
    void (*useUp)(Driver&);
    const char* left;
  };
  for (auto [useUp, left] : {Case{UseUpFastPatrols, "fastLeft"},
                             {UseUpBuffs, "buff[0]/tickets"},
                             {UseUpRefills, "forGems/left"},
                             {UseUpTrades, "rows/row/left"}}) {
    // Worked out anew in each pass, as the four cases share one game and each uses up a midnight.
    // From day 5 at 10:00 this gives day 6 at 00:00, and the skip below lands on day 5 at 23:59.
    const DateTime midnight = App::Ntp()->UtcNow().Date().AddDays(1);
    game.Skip(midnight - App::Ntp()->UtcNow() - TimeSpan::FromMinutes(1));
    useUp(game);
    game.Wait(1);
    const std::string before = game.TextOf(left);
    // The rest is measured again, since opening the window has taken some of the minute.
    game.Skip(midnight - App::Ntp()->UtcNow());
    game.Wait(10);
    EXPECT_NE(game.TextOf(left), before) << left;
    game.Back();
    game.Wait(1);
  }
}

TEST(NewDay, ShowsAlsoWhereAnAdvertThatRanAtMidnightWasClosedEarly) {
  MainScreen game;
  const DateTime midnight = App::Ntp()->UtcNow().Date().AddDays(1);
  game.Skip(midnight - App::Ntp()->UtcNow() - TimeSpan::FromMinutes(1));
  UseUpFastPatrols(game);
  // The advert lasts 10 seconds and starts about 5 before midnight, so the day changes while it
  // runs. The wait of 15 outlasts it.
  game.Skip(midnight - App::Ntp()->UtcNow() - TimeSpan::FromSeconds(5));
  const auto adverts = OfferAdverts(false);
  adverts->Seconds = 10;
  game.TapAndGo("advert");
  game.Wait(15);
  EXPECT_EQ(adverts->Shown, 1);
  EXPECT_TRUE(game.Find("buy")->Get<Button>()->IsInteractable());
}

TEST(NewDay, AFastPatrolIsFreeAgainWhileItsPriceIsStillAskedFor) {
  MainScreen game;
  const auto user = PlaySession::CurrentUser();
  const DateTime midnight = App::Ntp()->UtcNow().Date().AddDays(1);
  game.Skip(midnight - App::Ntp()->UtcNow() - TimeSpan::FromMinutes(1));
  game.Wait(10);  // the day before has its own turn
  // One use makes the next patrol cost something, so that buy asks for a price.
  user->PatrolFastCountAdd();
  game.Open<PatrolFastPopup>();
  game.Tap("buy");
  game.Skip(midnight - App::Ntp()->UtcNow());
  game.Wait(10);
  // Read after midnight, so that only the payment itself could change it.
  const int32_t gems = user->Gem();
  game.Tap("pay");
  EXPECT_EQ(user->Gem(), gems);
  EXPECT_TRUE(game.Shows("free"));
}

TEST(NewDay, MarksWhatItHasBroughtOnTheIdleStage) {
  MainScreen game;
  const DateTime midnight = App::Ntp()->UtcNow().Date().AddDays(1);
  game.Skip(midnight - App::Ntp()->UtcNow() - TimeSpan::FromMinutes(1));
  game.Wait(10);  // the day before has its own turn
  const std::string entries[] = {"dungeon", "buffs", "events"};
  // Cleared in the last minute of the old day, so a mark found later was set after this.
  for (auto entry : entries) game.Ui().Side(entry).SetNew(false);
  game.Skip(midnight - App::Ntp()->UtcNow());
  game.Wait(10);
  for (auto entry : entries) EXPECT_TRUE(game.Ui().Side(entry).IsNew()) << entry;
}
