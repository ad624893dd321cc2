/*
 * Follows a purchase from payment to delivery and interrupts it where it could be lost or given
 * twice. The store keeps a receipt, the server checks it, the goods go into the save, the save
 * goes to the cloud, and then the receipt is closed. The receipts file is the store's memory;
 * OpenIAP in the save lists what is still owed. Start puts a new IAPManager on that file, as a
 * restart would, and CheckPendingProductAsync takes up what was left open. A first purchase brings
 * more than later ones, so the gem count tells which was given.
 */
#include <gmock/gmock.h>

#include "base/device/UserAccount.h"
#include "domain/OnlinePlayer.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/DeviceManager.h"
#include "domain/store/IAPManager.h"
#include "domain/store/PurchaseDelivery.h"
#include "domain/store/ReceiptCheck.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/data/Files.h"
#include "engine/scene/Scenes.h"
#include "framework/config/Config.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/network/Request.h"
#include "framework/popup/PopupManager.h"
#include "master/define/E_Localize.h"
#include "master/shop/ShopMaster.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "platform/device/DeviceSheet.h"
#include "platform/store/LocalStore.h"

namespace {
struct Purchases : testing::Test {
  OnlinePlayer player;
  Ref<DataShop> gems = New<DataShop>(3001);
  std::string key = gems->PurchaseKey(), receipts = Files::HomeFolder() + "/receipts.json";
  // Both amounts come from the shop's own tables, so the tests hold for other numbers too, as long
  // as first is the larger.
  int64_t usual = GemsOf(gems->TargetId()), first = GemsOf(gems->FirstRewardForPurchase());

  static int64_t GemsOf(int32_t group) { return New<DataRewardGroup>(group)->Rewards()[0]->ItemValue(); }

  /// As at a start of the game: the store knows only what it has kept, and is asked for what the shop sells.
  void Start() {
    // Read from the row and not from key, because some tests change the row in between.
    const std::string sold = ShopMaster::Get(gems->ShopId())->GetPurchaseKey();
    // Captures by copy, as the store still uses the function after Start has returned. Other ids
    // get the price 0.
    auto price = [=](auto& id) { return id == sold ? 1000 : 0; };
    App::Services().IAP = New<IAPManager>(New<LocalStore>(receipts, price));
    ASSERT_TRUE(player.Run(App::IAP()->InitializeAsync({sold, ""})));
  }
  void LeavePaid(const std::string& transaction) {
    // Replaces the whole file, so earlier receipts are gone. A store learns of it when it starts,
    // so call this before Start.
    ASSERT_TRUE(Files::Write(receipts, JsonValue(JsonValue::Members{{key, transaction}}).Write()));
  }
  void AnswerStore(const char* button) {
    player.PlayUntil([] { return !Scenes::FindAll<DeviceSheet>().empty(); });
    Scenes::FindAll<DeviceSheet>()[0]->GetNode().Find(button)->Get<Button>()->Click();
  }
  std::pair<bool, std::string> Buy(const char* button = "buy") {
    // The purchase is begun but not yet awaited: it waits for the sheet, which has to be answered
    // from here first.
    auto purchase = PayUseCase::PurchaseAsync(key);
    AnswerStore(button);
    return player.Run(purchase);
  }
  // This is also false for a receipt that belongs to another game server; a test of that case has
  // to look into the file.
  bool IsOpenAtStore() const { return App::IAP()->GetProduct(key)->HasReceipt; }
  // Reads what the cloud holds for game server 1, past the live models.
  int64_t GemsInCloud() const { return player.Get("1/userinfo/" + player.Uid() + "/UserData/PayGem").ToInteger(); }
};

/// A device's store that answers when the test lets it.
struct SlowStore : LocalStore {
  using LocalStore::LocalStore;
  // The parameters are values because the coroutine is suspended before it uses them; what a
  // reference points to could be gone by then.
  Task<> StartAsync(std::vector<std::string> productIds, std::string buyer) override {
    co_await Answer;
    co_await LocalStore::StartAsync(productIds, buyer);
  }
  Completion<> Answer;
};
}  // namespace

TEST_F(Purchases, AreGivenAndSavedThenConfirmed) {
  player.OpenSession();
  Start();
  EXPECT_EQ(gems->LocalizePrice(), "₩1,000");
  EXPECT_FALSE(Buy("cancel").first);
  EXPECT_FALSE(player.Run(PayUseCase::PurchaseAsync("not sold")).first);
  EXPECT_EQ(player.Gems(), 0);

  auto purchase = PayUseCase::PurchaseAsync(key);
  AnswerStore("buy");
  // Stops when the receipt is closed and not at the end of the purchase. The cloud must have the
  // goods by that moment, since a stop of the game right after it would leave no other trace of
  // the payment.
  player.PlayUntil([this] { return !IsOpenAtStore(); });
  EXPECT_EQ(GemsInCloud(), first);
  auto [isBought, transaction] = player.Run(purchase);
  EXPECT_TRUE(isBought);
  EXPECT_EQ(App::IAP()->RewardsOf(transaction).size(), 2u);  // with the mileage

  EXPECT_TRUE(Buy().first);
  EXPECT_GT(first, usual);
  EXPECT_EQ(player.User()->PayGem(), first + usual);
  EXPECT_EQ(player.User()->Mileage(), 2 * gems->Mileage());
  // The timeout and the count of open connections must be back at their usual values once the
  // purchases are over.
  EXPECT_EQ(Config::Instance()->Network->Timeout, 30);
  EXPECT_EQ(ConnectingCounter::ConnectCount().Get(), 0);
}

TEST_F(Purchases, AreGivenOnceWhereverTheGameHasStopped) {
  enum Stop { Paid, Checked, SavedOnDevice, SavedInCloud };
  int64_t owned = 0;
  for (Stop stop : {Paid, Checked, SavedOnDevice, SavedInCloud}) {
    std::string transaction = Format("paid-{0}", int32_t(stop));
    LeavePaid(transaction);
    // Each stop includes the steps of those before it: SavedOnDevice has had its receipt checked
    // and its goods given, but not saved to the cloud.
    if (stop >= Checked) player.Run(ReceiptCheck::SendAsync(key, transaction));
    if (stop >= SavedOnDevice) PurchaseDelivery::Give(key, transaction, true);
    if (stop >= SavedInCloud) player.Run(PurchaseDelivery::SaveAsync());
    player.Reload();

    Start();
    const size_t told = player.Dialogs.size();
    player.Run(App::IAP()->CheckPendingProductAsync());
    // The player is told where the goods arrive only now. Where the save had them already, the
    // rest is done silently.
    EXPECT_EQ(player.Dialogs.size() > told, stop < SavedOnDevice) << stop;
    // The first round brings first and the three others usual, so the count ends at first + 3 ×
    // usual.
    owned += stop == Paid ? first : usual;
    EXPECT_EQ(player.User()->PayGem(), owned) << stop;
    EXPECT_EQ(GemsInCloud(), owned) << stop;
    EXPECT_FALSE(IsOpenAtStore()) << stop;
  }
}

TEST_F(Purchases, OneThatAnotherSaveOwesCountsForTheDayOnWhichItWasPaid) {
  auto owed = New<PurchaseLog>();
  // Goods names the usual reward, and that is what is given, though it is the first purchase of
  // this player.
  owed->Key = key, owed->Tid = "paid", owed->ShopId = gems->ShopId(), owed->Goods = gems->TargetId();
  owed->Ts = 1'700'000'000'000;
  PurchaseDelivery::Owe(player.User()->Saved(), {owed});
  PurchaseDelivery::GiveOwed();
  player.Reload();
  EXPECT_EQ(player.User()->PayGem(), usual);
  ASSERT_EQ(player.User()->IAP().Count(), 1);
  EXPECT_EQ(player.User()->IAP()[0]->Ts, owed->Ts) << "a pack of this month would be sold out";
}

TEST_F(Purchases, OneThatAnotherSaveOwesBringsWhatTheShopSellsNowWhereItsOwnGoodsAreGone) {
  for (int32_t goods : {0, 999'999}) {
    auto owed = New<PurchaseLog>();
    // Neither 0 nor 999'999 leads to goods, so the shop's present ones are given: first for one,
    // usual for the other. The transactions differ, so they count as two purchases.
    owed->Key = key, owed->Tid = std::to_string(goods), owed->ShopId = gems->ShopId(), owed->Goods = goods;
    PurchaseDelivery::Owe(player.User()->Saved(), {owed});
  }
  PurchaseDelivery::GiveOwed();
  EXPECT_EQ(player.User()->PayGem(), first + usual);
}

TEST_F(Purchases, OneThatTheServerMissedIsFinishedBeforeTheNext) {
  Start();
  player.StopServer();
  EXPECT_FALSE(Buy().first);
  EXPECT_TRUE(IsOpenAtStore());
  EXPECT_EQ(player.Gems(), 0);
  EXPECT_EQ(Config::Instance()->Network->Timeout, 30);

  player.StartServer();
  // The old purchase is completed before the new sheet is answered. The cancel ends the new one
  // alone, so the gems arrive although the answer is false.
  EXPECT_FALSE(Buy("cancel").first) << "the end of the old purchase was taken for that of the new one";
  EXPECT_EQ(player.Gems(), first);
  EXPECT_FALSE(IsOpenAtStore());
}

TEST_F(Purchases, OneThatIsLeftOpenComesBeforeAnotherProductIsBought) {
  const Ref<DataShop> more = New<DataShop>(3002);
  // The foreign receipt comes first and is checked by the server for its payer before Bo takes
  // over. It brings Bo nothing and doesn't use up the first reward of this product, which the
  // second round still gets.
  for (bool isOurs : {false, true}) {
    LeavePaid(isOurs ? "ours" : "theirs");
    if (!isOurs) {
      player.Run(ReceiptCheck::SendAsync(key, "theirs"));
      player.BecomeAnother("Bo");
    }
    // Start gives a price to one product, but here both are for sale.
    App::Services().IAP = New<IAPManager>(New<LocalStore>(receipts, [](auto&) { return 1000; }));
    ASSERT_TRUE(player.Run(App::IAP()->InitializeAsync({key, more->PurchaseKey()})));
    auto purchase = PayUseCase::PurchaseAsync(more->PurchaseKey());
    AnswerStore("buy");
    EXPECT_TRUE(player.Run(purchase).first);
    EXPECT_FALSE(IsOpenAtStore());
    // After the first round this is the first reward of more. The second adds its usual reward,
    // and first for the receipt that was left open.
    EXPECT_EQ(player.User()->PayGem(),
              GemsOf(more->FirstRewardForPurchase()) + (isOurs ? GemsOf(more->TargetId()) + first : 0));
  }
}

TEST_F(Purchases, OneThatTheServerMissedIsGivenOnceAlsoWhereThePlayerGoesOnElsewhere) {
  Start();
  player.StopServer();
  EXPECT_FALSE(Buy().first);
  player.StartServer();
  const std::string here = receipts;
  // The tablet has no receipt and goes by what the save owes. The first device follows with the
  // receipt still in its file and may only close it, not give the goods again.
  for (auto& device : {here + ".tablet", here}) {
    receipts = device;
    player.Reload();
    Start();
    player.Run(App::IAP()->CheckPendingProductAsync());
    EXPECT_EQ(player.User()->PayGem(), first) << device;
    EXPECT_FALSE(IsOpenAtStore()) << device;
  }
}

TEST_F(Purchases, OneThatIsPaidAfterALoginElsewhereIsGivenAtTheNextLogin) {
  Start();
  App::Device()->Initialize(player.Db());
  auto purchase = PayUseCase::PurchaseAsync(key);
  // Puts the login elsewhere between the start of the purchase and the payment.
  App::Device()->ReleaseEvent();
  AnswerStore("buy");
  EXPECT_FALSE(player.Run(purchase).first) << "the shop would tell of goods that the other device doesn't have";
  EXPECT_EQ(player.User()->PayGem(), 0);

  App::Device()->Initialize(player.Db());
  player.Run(App::IAP()->CheckPendingProductAsync());
  EXPECT_EQ(player.User()->PayGem(), first);
  EXPECT_FALSE(IsOpenAtStore());
}

TEST_F(Purchases, OneThatTheShopNoLongerKnowsLeadsToSupportAndComesOnceItIsBack) {
  LeavePaid("paid");
  auto row = ShopMaster::Get(gems->ShopId());
  row->purchase_key_and = "another";
  // The first round runs with the row under another key, the second with the key restored at the
  // end of the first. The check for 0 gems at the top of the second shows that nothing was given
  // too early.
  for (const char* end : {"PurchaseUndelivered", "PurchasePendingComplete"}) {
    EXPECT_EQ(player.Gems(), 0);
    Start();
    EXPECT_TRUE(IsOpenAtStore());
    player.Run(App::IAP()->CheckPendingProductAsync());
    // Passes over the dialog that comes before the result.
    player.NextDialog();
    EXPECT_THAT(player.NextDialog(), testing::HasSubstr(Localize::Get(end)));
    row->purchase_key_and = key;
  }
  EXPECT_EQ(player.Gems(), first);
  EXPECT_FALSE(IsOpenAtStore());
}

TEST_F(Purchases, OneThatCannotBeGivenHereIsStillOwedElsewhere) {
  LeavePaid("paid");
  Start();
  auto row = ShopMaster::Get(gems->ShopId());
  row->purchase_key_and = "another";
  player.Run(App::IAP()->CheckPendingProductAsync());
  row->purchase_key_and = key;
  EXPECT_EQ(player.Gems(), 0);
  // The new file has no receipt, so what is given now comes from the debt that the first check
  // noted in the save.
  receipts += ".tablet";
  Start();
  player.Run(App::IAP()->CheckPendingProductAsync());
  EXPECT_EQ(player.Gems(), first);
}

TEST_F(Purchases, OneThatIsGivenIsNotPromisedAgainWhereTheServerDoesNotAnswer) {
  LeavePaid("paid");
  PurchaseDelivery::Give(key, "paid", true);
  Start();
  player.StopServer();
  player.Run(App::IAP()->CheckPendingProductAsync());
  // Dialogs may still follow the check; the list is complete once no popup is open.
  player.PlayUntil([] { return !App::Popup()->IsPopup(); });
  EXPECT_THAT(player.Dialogs, testing::Not(testing::Contains(testing::HasSubstr(Localize::Get("PurchaseDelayed")))));
  EXPECT_TRUE(player.User()->Saved().OpenIAP.empty());
  EXPECT_TRUE(IsOpenAtStore()) << "the cloud doesn't know of the goods";
}

TEST_F(Purchases, OneThatIsAnsweredAfterAnotherPlayerHasComeIsNotForThem) {
  Start();
  for (bool isServerThere : {true, false}) {
    if (!isServerThere) player.StopServer();
    auto purchase = PayUseCase::PurchaseAsync(key);
    AnswerStore("buy");
    player.PlayUntil([this] { return IsOpenAtStore(); });
    // The account changes while the purchase is paid but not yet given.
    const std::string payer = std::exchange(UserAccount::Instance()->Uid, "Bo");
    EXPECT_FALSE(player.Run(purchase).first);
    EXPECT_EQ(player.Gems(), 0);
    EXPECT_TRUE(player.User()->Saved().OpenIAP.empty());
    EXPECT_TRUE(IsOpenAtStore());
    UserAccount::Instance()->Uid = payer;
    if (isServerThere) {
      player.Run(App::IAP()->CheckPendingProductAsync());
      EXPECT_EQ(player.User()->PayGem(), first);
      // Lets the check for 0 gems hold in the second round too.
      player.User()->Saved().PayGem = 0;
    }
  }
}

TEST_F(Purchases, OneThatIsLeftOpenWaitsForWhoHasPaidAndKeepsNobodyElseFromBuying) {
  const Credential ann{.Email = "ann@example.org", .Secret = "her password"};
  enum Kind { Unseen, SeenByTheServer, OfAnOlderVersion };  // that one didn't note who has paid
  for (Kind kind : {Unseen, SeenByTheServer, OfAnOlderVersion}) {
    SCOPED_TRACE(int32_t(kind));
    Start();
    player.StopServer();
    EXPECT_FALSE(Buy().first);
    player.StartServer();
    const std::string transaction = App::IAP()->GetProduct(key)->TransactionId;
    // Tells the server who has paid, while that player is still signed in.
    if (kind != Unseen) player.Run(ReceiptCheck::SendAsync(key, transaction));
    // Overwrites the store's own entry with the bare transaction.
    if (kind == OfAnOlderVersion) LeavePaid(transaction);
    // The payer needs an account to come back to. Linked in the first round, it serves the later
    // ones as well.
    if (kind == Unseen) player.Run(App::Platform().Account->LinkAsync(ann));
    // Hides the fixture's member of the same name inside the loop; Start and Buy still use the
    // member. BecomeAnother keeps the gems of the save, so the count can be compared from one
    // player to the next.
    int64_t gems = player.User()->PayGem();

    player.BecomeAnother(Format("Bo{0}", int32_t(kind)));
    for (bool isFirst : {true, false}) {
      Start();
      player.Dialogs.clear();
      player.Run(App::IAP()->CheckPendingProductAsync());
      // A receipt that names no payer is reported at the first start and not again at the second;
      // the other kinds stay silent.
      EXPECT_EQ(player.Dialogs.empty(), kind != OfAnOlderVersion || !isFirst);
      EXPECT_EQ(player.User()->PayGem(), gems);
    }
    EXPECT_TRUE(Buy().first);
    gems = player.User()->PayGem();

    player.BecomeAnother("Ann", ann);
    Start();
    player.Run(App::IAP()->CheckPendingProductAsync());
    // Bo's purchase has already taken the first reward of this save, so the late one brings the
    // usual amount.
    EXPECT_EQ(player.User()->PayGem(), gems + usual);
    EXPECT_FALSE(IsOpenAtStore());
  }
}

TEST_F(Purchases, OneThatWasGivenOnAnotherGameServerIsOnlyClosed) {
  player.ChangeSettings([](JsonValue& settings) {
    settings.Ensure("ServerLive") = JsonValue::Read(R"({"Servers":[{"ServerIndex":1},{"ServerIndex":2}]})");
  });
  // A reference into the shared request: each assignment sends the calls after it to that game
  // server.
  int32_t& server = Request::GetCommonRequest()->Server;
  server = 2;
  EXPECT_EQ(player.Run(ReceiptCheck::SendAsync(key, "paid")), ReceiptCheck::Verdict::Accepted);
  server = 1;
  for (bool isGiven : {false, true}) {
    // Enters the transaction in the purchase log of server 2, where it was accepted. Only with
    // that proof may the receipt leave the file.
    if (isGiven) player.Put("2/userinfo/" + player.Uid() + "/UserData/IAP", JsonValue::Read(R"([{"Tid":"paid"}])"));
    LeavePaid("paid");
    Start();
    player.Run(App::IAP()->CheckPendingProductAsync());
    EXPECT_EQ(Files::Read(receipts)->contains("paid"), !isGiven) << "the other server's save lacks the goods";
    EXPECT_FALSE(IsOpenAtStore()) << "nothing can be bought here";
    EXPECT_EQ(player.Gems(), 0);
  }
}

TEST_F(Purchases, OneThatIsLeftOpenOnAnotherGameServerWaitsThere) {
  int32_t& server = Request::GetCommonRequest()->Server;
  server = 2;
  Start();
  player.StopServer();
  EXPECT_FALSE(Buy().first);
  player.StartServer();
  server = 1;
  player.User()->Saved().OpenIAP.Clear();  // each has a save of its own
  Start();
  EXPECT_TRUE(Buy().first);
  // Counts just the purchase made here; the one from server 2 must not be given on this server.
  EXPECT_EQ(player.Gems(), first);
  server = 2;
  Start();
  EXPECT_TRUE(IsOpenAtStore());
}

TEST_F(Purchases, AStoreThatAnswersTooLateServesAllTheSame) {
  // The save owes a purchase before the store has answered at all.
  PurchaseDelivery::NoteOpen(key, "paid elsewhere", true);
  auto store = New<SlowStore>(receipts, [](auto&) { return 1000; });
  App::Services().IAP = New<IAPManager>(store);
  // Answer isn't set yet, so InitializeAsync stops waiting and returns false, while the store's
  // start goes on and completes later.
  EXPECT_FALSE(player.Run(App::IAP()->InitializeAsync({key})));
  EXPECT_FALSE(App::IAP()->CheckInitialized());
  store->Answer.Set();
  player.PlayUntil([] { return App::IAP()->CheckInitialized(); });
  EXPECT_TRUE(App::IAP()->IsPendingProduct(App::IAP()->GetProduct(key))) << "a pack would be sold once more";
  EXPECT_TRUE(Buy().first);
  // first is for the purchase that was owed, usual for the new one.
  EXPECT_EQ(player.User()->PayGem(), first + usual);
}
