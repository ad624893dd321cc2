/*
 * Plays the cards that stand in for a device's own screens: an advert, an account form and a
 * purchase. Each test starts a service's task, finds the card as the last child of the permanent
 * scene's top node, and acts on it by touch, by the back key or by destroying it. Then it checks
 * how the task ended and what the service kept. Errors are expected to stay empty throughout.
 */
#include <gmock/gmock.h>

#include "Folder.h"
#include "engine/ui/InterfaceFixture.h"
#include "engine/ui/input/BackKey.h"
#include "platform/Platform.h"
#include "platform/device/DeviceSheet.h"

using testing::ElementsAre;

namespace {
/// Cards of the device, from the game's own content.
struct SheetTest : InterfaceTest {
  Folder folder;

  SheetTest() { Platform::RegisterTypes(); }

  // Gives an empty handle when no card is open, which the tests use to see that one has closed.
  static Handle<Node> Sheet() {
    auto& top = Scenes::Permanent()->Top().Children();
    return top.empty() ? Handle<Node>() : Handle<Node>(top.back());
  }
  /// By a touch, so that it must lie above everything else.
  void Tap(const char* id) {
    // Frames run before the touch so that a card just opened has its place, and after it so that
    // the touch takes effect.
    Frames(2);
    auto corners = Sheet()->Find(id)->Get<Box>()->Corners();
    // Corners 0 and 2 lie opposite each other, so their mean is the middle, also for a turned box.
    Pointer::Tap(Vec2(corners[0] + corners[2]) / 2.0f);
    Frames(2);
  }
  template <class T>
  static T Result(const Task<T>& task) {
    T result{};
    // No frames are stepped here, so the caller must have let the task end before.
    EXPECT_TRUE(task.IsDone());
    ::Run([&]() -> Task<> { result = co_await task; }).Forget();
    return result;
  }
};
}  // namespace

TEST_F(SheetTest, AnAdvertIsEarnedByStayingAndLeftByItsButtonOrTheBackKey) {
  auto network = New<LocalAdverts>();
  struct Case {
    std::function<void()> act;
    AdvertEnd end;
  };
  // All four cases first stay for 40 frames, which isn't enough. The first then stays 60 more and
  // earns the reward after 100. A card destroyed from outside must still end the task, as Failed,
  // or whoever awaits it would wait for good.
  for (auto& [act, end] : {Case{[&] { Frames(60); }, AdvertEnd::Completed},
                           {[&] { Tap("skip"); }, AdvertEnd::Skipped},
                           {[&] { BackKey::Press(); }, AdvertEnd::Skipped},
                           {[&] { Sheet()->Destroy(); }, AdvertEnd::Failed}}) {
    auto advert = Result(network->LoadAsync("rewarded"));
    EXPECT_TRUE(advert->CanShow());
    // The advert completes although the scale is 0, so it can't depend on scaled time.
    Time::SetScale(0);  // the game stands still meanwhile
    auto showing = advert->ShowAsync();
    Frames(40);
    EXPECT_FALSE(showing.IsDone());
    act();
    EXPECT_EQ(Result(showing), end);
    EXPECT_FALSE(Sheet());
    // An advert can be shown once, which is why each round loads a new one.
    EXPECT_FALSE(advert->CanShow());
  }
  EXPECT_THAT(errors, ElementsAre());
}

TEST_F(SheetTest, AnAccountIsTypedOrDeclined) {
  auto account = New<DeviceAccount>(New<Keychain>(folder / "keys"), DeviceAccount::AskPlayerAsync);
  auto type = [&](const char* email, const char* password) {
    Sheet()->Find("email")->Get<InputField>()->SetText(email);
    Sheet()->Find("password")->Get<InputField>()->SetText(password);
  };
  for (auto& [email, button, isAccepted] : {std::tuple("ann@example.com", "cancel", false),
                                            {"", "signIn", false},
                                            {" ａnn＠example.com ", "signIn", true}}) {
    auto signIn = account->SignInAsync();
    type(email, "a long secret");
    const auto password = Sheet()->Find("password")->GetBelow<PlainText>();
    // The first tap on show reveals the password and the second hides it again, with 13 stars for
    // its 13 characters.
    for (auto shown : {"a long secret", "*************"}) {
      Tap("show");
      EXPECT_EQ(password->GetText(), shown);
    }
    Tap(button);
    EXPECT_EQ(Result(signIn), isAccepted);
    EXPECT_EQ(account->IsSignedIn(), isAccepted);
  }
  EXPECT_EQ(account->GetCredential()->Email, "ann@example.com");
  EXPECT_EQ(account->GetCredential()->Secret, "a long secret");

  account->SignOut();  // as after a wrong password
  auto again = account->SignInAsync();
  // Only the password is typed this time. The address has to be filled in from before, even though
  // the player has signed out.
  Sheet()->Find("password")->Get<InputField>()->SetText("her password");
  Tap("signIn");
  EXPECT_TRUE(Result(again));
  EXPECT_EQ(account->GetCredential()->Email, "ann@example.com");
  EXPECT_THAT(errors, ElementsAre());
}

TEST_F(SheetTest, APurchaseStaysUntilItIsConfirmed) {
  std::vector<std::string> heard;
  auto open = [&](const char* buyer) {
    // A price of 0 means that the store doesn't sell the product. Of the four ids one is a repeat
    // and one has no price, so gem and box remain.
    auto store = New<LocalStore>(folder / "receipts.json", [](auto& id) { return id == "none" ? 0 : 1200; });
    store->OnPurchase().Subscribe(store.get(), [&](const Ref<StoreProduct>& product) { heard.push_back(product->Id); });
    store->OnFailure().Subscribe(store.get(), [&](const PurchaseFailure& failure) {
      heard.push_back(failure.ProductId + " " + ToText(failure.Reason));
    });
    store->StartAsync({"gem", "gem", "none", "box"}, buyer).Forget();
    return store;
  };
  auto store = open("Ann");
  ASSERT_EQ(store->Products().size(), 2u);
  auto gem = store->Products()[0];
  EXPECT_EQ(gem->PriceText, "₩1,200");

  store->Purchase(gem);
  Tap("cancel");
  store->Purchase(gem);
  BackKey::SetCondition([] { return false; });  // the game keeps still while it waits for the store
  BackKey::Press();
  store->Purchase(gem);
  Tap("buy");
  store->Purchase(gem);
  // The cancel button and the back key both count as UserCancelled. The third try is bought, and
  // the fourth is turned down because the third hasn't been confirmed yet.
  EXPECT_THAT(heard, ElementsAre("gem UserCancelled", "gem UserCancelled", "gem", "gem ExistingPurchasePending"));
  std::string transaction = gem->TransactionId;

  // Receipts belong to a buyer: Bo sees none in the same file in which Ann finds hers again, with
  // the same transaction.
  EXPECT_FALSE(open("Bo")->Products()[0]->HasReceipt);
  store = open("Ann");
  gem = store->Products()[0];
  EXPECT_TRUE(gem->HasReceipt);
  EXPECT_EQ(gem->TransactionId, transaction);
  EXPECT_FALSE(store->Products()[1]->HasReceipt);
  store->Confirm(gem);
  EXPECT_EQ(gem->TransactionId, transaction);  // for the purchase log
  // Only a store opened anew shows that the confirmation has reached the file.
  EXPECT_FALSE(open("Ann")->Products()[0]->HasReceipt);
  EXPECT_THAT(errors, ElementsAre());
}
