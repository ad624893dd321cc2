/*
 * Tries the small reusable views one by one: the recovery timer, the currency bar, price and
 * material rows, icon cells, panels and effects. A test usually copies a prefab under the panel
 * manager's node, feeds it, lets time run with Wait and reads text or state back by node name.
 * Several views follow the player's data in PlaySession by themselves, so the test changes the
 * data and then only waits. Where a view must also move in a paused game, the time scale is set to
 * 0 first.
 */
#include "TestGame.h"
#include "base/App.h"
#include "base/screen/LookTables.h"
#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataTreasure.h"
#include "domain/rules/growth/UpgradeTable.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/CoinCap.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "engine/core/Color.h"
#include "engine/core/Time.h"
#include "engine/render/gpu/RenderTarget.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/RawImage.h"
#include "engine/ui/widgets/Slider.h"
#include "framework/time/UnixTime.h"
#include "master/PopupExtension.h"
#include "master/companion/PetMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/Const.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/ShopEnums.h"
#include "ui/hero/select/CharacterSelectPopup.h"
#include "ui/kit/BattlePanelBase.h"
#include "ui/kit/dialogs/BuyConfirmPopup.h"
#include "ui/kit/effects/GaussianBlur.h"
#include "ui/kit/effects/SimplePerlinNoiseAnimator.h"
#include "ui/kit/effects/SlideToUnlockRx.h"
#include "ui/kit/icons/EquipIconView.h"
#include "ui/kit/icons/ItemIconView.h"
#include "ui/kit/icons/StatusTextWithIconView.h"
#include "ui/kit/icons/UICharacter3DView.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/kit/price/CurrencyViewItem.h"
#include "ui/kit/price/PayNeedCountView.h"
#include "ui/kit/price/UpgradeMaterialView.h"
#include "ui/kit/recovery/PointRecoveryTimer.h"
#include "ui/main/PanelManager.h"

namespace {
// Needs a running game, since the copy is hung under the PanelManager's node. The driver can then
// find its parts by name.
Handle<Node> PutOnScreen(const std::string& prefab) {
  return Prefab::Load("Prefab/" + prefab)->CopyTo(PanelManager::Instance()->GetNode());
}
}  // namespace

TEST(KitViews, TheRecoveryTimerCountsFromThePoolsStamp) {
  struct Case {
    int32_t Stored, SecondsAgo, Point, Remain;
  };
  TestGame game;
  // The pool holds 10 and regains one point in 60 s. 3 points stamped 125 s ago have gained two,
  // which makes 5, with 5 s of the next one gone and 55 left. A full pool has nothing to wait for,
  // and 12 points above the cap are not cut down. A stamp 130 s ahead adds nothing and leaves 130
  // + 60 = 190 s.
  for (auto [stored, ago, point, remain] : {Case{3, 125, 5, 55}, {10, 0, 10, 0}, {12, 500, 12, 0}, {3, -130, 3, 190}}) {
    auto timer = New<PointRecoveryTimer>(10, 60);
    // No remainder is negative, so a timer that never reports fails even where 0 is expected.
    int32_t told = -1;
    Subscription listening = timer->OnRemainTimeBySec().Subscribe([&](int32_t seconds) { told = seconds; });
    timer->UpdatePoint(stored, UnixTime::Now() - ago);
    game.Wait(0.5);
    EXPECT_EQ(timer->CurrentPoint().Get(), point);
    EXPECT_NEAR(told, remain, ago < 0 ? 1 : 0);
    // Together with the half second before, this passes the 55 s of the first case, which gains
    // its sixth point. The case with 190 s left must not gain one yet.
    game.Wait(56);
    EXPECT_EQ(timer->CurrentPoint().Get(), ago == 125 ? 6 : point);
  }
}

TEST(KitViews, TheCurrencyBarFollowsThePlayerAndTheLatestCallWins) {
  TestGame game;
  auto bar = CurrencyView::Instance();
  game.Await(bar->ShowAsync());
  EXPECT_FALSE(game.Shows("ruby"));
  PlaySession::CurrentUser()->UpdateCoin(4321);
  game.Wait(0.5);
  EXPECT_EQ(game.TextOf("coin"), "4321");

  // Neither call is awaited: the bar is told to show again while it is still hiding. The later
  // call has to decide, with its own set of items.
  bar->HideAsync().Forget();
  game.Wait(0.1);
  bar->ShowAsync(New<DataItem>(20, 77)).Forget();
  game.Wait(0.5);
  // The 77 of the passed item is not shown. The item only tells the bar what to list, and the
  // number is what the player holds, here none.
  EXPECT_EQ(game.TextOf("item1"), "0");
  EXPECT_FALSE(game.Shows("coin"));

  New<UserItemUseCase>()->Add(20, 5);
  game.Wait(0.5);
  EXPECT_EQ(game.TextOf("item1"), "5");

  // Energy is not counted in the bag. Its number comes from the recovery pool, including the
  // points that have come back with time.
  bar->ShowAsync(New<DataItem>(Const::ITEM_ID_ENERGY, 0)).Forget();
  game.Wait(0.5);
  EXPECT_EQ(game.TextOf("item1"), std::to_string(PlaySession::CurrentEnergy()->GetPointByTimeElapsed()));
}

TEST(KitViews, APriceIsRedOnlyUntilThePlayerHasIt) {
  TestGame game;
  PlaySession::CurrentUser()->UpdateCoin(99);
  auto price = PutOnScreen("Piece/PriceRow");
  price->Get<PayNeedCountView>()->Show(Const::ITEM_ID_COIN, 100);
  // A price that can't be paid carries its colour in the text itself, so the bare number appears
  // only once the player has enough.
  EXPECT_NE(price->GetBelow<Text>()->GetText(), "100");
  PlaySession::CurrentUser()->UpdateCoin(100);
  game.Wait(1.5);
  EXPECT_EQ(price->GetBelow<Text>()->GetText(), "100");
}

TEST(KitViews, TheCurrencyBarGoesFromWindowToWindowAndBack) {
  TestGame game;
  const auto read = [&](const std::string& text) {
    // The answer is not awaited, because the window stays open until close() presses the back key.
    PopupExtension::ShowOkText(App::Popup(), text).Forget();
    game.Wait(1);
  };
  const auto close = [&] {
    game.Back();
    game.Wait(1.5);
  };
  game.Open<CharacterSelectPopup>();
  read("Above a window that has the bar");
  game.Open<BuyConfirmPopup>("", "", New<DataTreasure>(1), Const::ITEM_ID_RUBY, 300, false);
  read("Above the question for a price");
  // Four windows are stacked now: the selection, a text, the price question and another text. Each
  // close() takes off the top one. The first uncovers the question, whose bar lists no coins. The
  // second and third uncover the lower text and the selection, where the coins are back, and the
  // fourth leaves no window and no bar.
  close();
  EXPECT_FALSE(game.Shows("coin")) << "while the question for a price is open";
  close();
  PlaySession::CurrentUser()->UpdateCoin(4321);
  game.Wait(1);
  EXPECT_EQ(game.TextOf("coin"), "4321");
  close();
  EXPECT_TRUE(game.Shows("coin"));
  close();
  EXPECT_FALSE(game.Shows("coin"));
}

TEST(KitViews, TheCurrencyBarStandsStillWhenItGoesToAnotherWindow) {
  TestGame game;
  game.Open<CharacterSelectPopup>();
  game.Wait(1);
  Node& bar = *CurrencyView::Instance()->GetNode().Find("slide");
  const float place = bar.Position().y;
  auto question = game.Open<BuyConfirmPopup>("", "", New<DataTreasure>(1), Const::ITEM_ID_RUBY, 300, false);
  question->HideAsync().Forget();  // a tap would wait until all has come to rest
  // Ten looks 0.03 s apart follow the bar through the first 0.3 s of the change. A single look at
  // the end would miss a bar that slid out and in again.
  for (int32_t look = 0; look < 10; ++look) {
    game.Wait(0.03);
    ASSERT_FLOAT_EQ(bar.Position().y, place);
  }
}

TEST(KitViews, ACurrencyAtItsCapHasAnotherColourAndAThousandMillionIsShort) {
  TestGame game;
  auto pill = PutOnScreen("Piece/CurrencyPill")->Get<CurrencyViewItem>();
  auto number = pill->GetNode().GetBelow<EaseText>();
  const Color plain = number->GetColor();
  const int64_t cap = CoinCap();
  // Only coins have the cap: the same amount as gems keeps the plain colour, and one coin less
  // does too.
  for (auto [currency, amount, isCapped] :
       {std::tuple{E_PayType::Gem, cap, false}, {E_PayType::Coin, cap - 1, false}, {E_PayType::Coin, cap, true}}) {
    pill->Initialize(currency, amount);
    EXPECT_EQ(number->GetColor() != plain, isCapped);
  }
  // The pill still stands for coins from the last round above, so the colour rule applies here as
  // well. Shortening cuts and doesn't round, so cap - 1 and cap both read 999B, and only the
  // colour tells them apart.
  for (auto [amount, text] :
       {std::pair<int64_t, const char*>{123456789, "123456789"}, {cap - 1, "999B"}, {cap, "999B"}}) {
    pill->SetCount(amount);
    game.Wait(0.5);
    EXPECT_EQ(number->GetColor() != plain, amount == cap);
    EXPECT_EQ(game.TextOf("amount"), text);
  }
}

TEST(KitViews, APursesIconJumpsAlsoWhileCoinsComeInAtEachFrame) {
  TestGame game;
  auto pill = PutOnScreen("Piece/CurrencyPill")->Get<CurrencyViewItem>();
  pill->Initialize(E_PayType::Coin, 0);
  float largest = 0;
  // The count changes at each of 19 frames. If every change started the jump over, the icon would
  // hardly leave its first size and never pass 1.2.
  for (int32_t coins = 1; coins < 20; ++coins) {
    pill->SetCount(coins);
    game.Wait(1 / 60.0);
    largest = std::max(largest, pill->GetNode().Find("icon")->LocalScale().x);
  }
  EXPECT_GT(largest, 1.2f);
}

TEST(KitViews, AReusedCellKeepsNothingOfWhatItShowedBefore) {
  TestGame game;
  auto cell = PutOnScreen("Piece/EquipCell")->Get<EquipIconView>();
  cell->Initialize(DataEquip::Create(11401, 5, 0, 0, 2, 0), true, true);
  EXPECT_EQ(game.TextOf("level"), "+5");
  EXPECT_EQ(game.TextOf("over"), "+2");
  EXPECT_TRUE(game.Shows("lock") && game.Shows("kind"));
  // Emptying must hide every part, the icon too, because the same cell is filled again right after
  // with a piece that doesn't set all of them.
  cell->SetEmpty();
  for (auto part : {"level", "over", "lock", "kind", "icon"}) EXPECT_FALSE(game.Shows(part)) << part;
  // This piece is created with 5 as well, which the first one showed as +5. Level and kind must
  // stay hidden although there is a value to show.
  cell->Initialize(DataEquip::Create(17102, 5), false);
  EXPECT_EQ(cell->Get<Image>()->GetSprite(), EquipRuneFrameTable::Get()[2]);
  EXPECT_TRUE(game.Shows("icon") && !game.Shows("level") && !game.Shows("kind"));

  auto item = PutOnScreen("Piece/ItemCell")->Get<ItemIconView>();
  game.Await(item->InitializeAsync(New<DataItem>(20, 1)));
  // A single item has no number on its cell; only from two on would "x" and the count say
  // something.
  EXPECT_FALSE(game.Shows("count"));
  game.Await(item->InitializeAsync(New<DataItem>(20, 12)));
  EXPECT_EQ(game.TextOf("count"), "x12");
}

TEST(KitViews, ALongPressIsAClickUntilSomebodyListensToIt) {
  TestGame game;
  auto cell = PutOnScreen("Piece/EquipCell")->Get<EquipIconView>();
  std::string heard;
  cell->OnClick().Subscribe(cell.get(), [&] { heard += "click "; });
  // Nobody listens for a hold yet, so a press of one second counts as a click. Once there is a
  // listener, the same press is a hold and must not be heard as a click besides, which the exact
  // string proves.
  game.Hold("cell", 1);
  cell->OnHold().Subscribe(cell.get(), [&] { heard += "hold "; });
  game.Hold("cell", 1);
  EXPECT_EQ(heard, "click hold ");
}

TEST(KitViews, AStatCountsUpToItsNextValueWhileTheGameStandsStill) {
  TestGame game;
  // Whatever ran on scaled time would stand still now, and the awaited animation would not get to
  // its end.
  Time::SetScale(0);
  auto row = PutOnScreen("Piece/StatRow")->Get<StatusTextWithIconView>();
  auto attack = [](int64_t value) { return New<CharacterStatusEntity>(E_CharacterStatus::Attack, value); };
  row->Initiailze(attack(1000), attack(1007));
  EXPECT_TRUE(game.TextOf("value").contains("+7"));
  game.Await(row->LevelUpAnimation());
  game.Wait(0.3);
  EXPECT_EQ(game.TextOf("value"), "1,007");
  auto evasion = [](int32_t thousandths) {
    return New<CharacterStatusEntity>(E_CharacterStatus::Evasion, thousandths);
  };
  // Evasion is given in thousandths and has its own way of being written, so the expected text
  // comes from the entity and not from a literal.
  row->Initiailze(evasion(50), evasion(55));
  game.Await(row->LevelUpAnimation());
  game.Wait(0.3);
  EXPECT_EQ(game.TextOf("value"), evasion(55)->GetString());

  game.Await(row->LevelUpAnimation());
  // Here the second value is lower than the first. The animation must leave the row at 2,000 and
  // not count down to 1,500.
  row->Initiailze(attack(2000), attack(1500), false);
  game.Await(row->LevelUpAnimation());
  game.Wait(0.3);
  EXPECT_EQ(game.TextOf("value"), "2,000");
}

TEST(KitViews, APanelFadesWhileTheGameStandsStillAndHasTheBackKeyOnlyWhileItShows) {
  TestGame game;
  Time::SetScale(0);
  auto panel = PutOnScreen("Gallery/Kit")->Get<BattlePanelBase>();
  std::string heard;
  panel->OnShow().Subscribe(panel.get(), [&] { heard += "shown "; });
  panel->OnHide().Subscribe(panel.get(), [&] { heard += "hiding "; });
  BattlePanelBase::OnBack().Subscribe(panel.get(), [&] { heard += "back "; });

  // The second call finds the panel shown already and must not report it again, hence a single
  // "shown".
  for (int twice = 0; twice < 2; ++twice) game.Await(panel->ShowAsync());
  game.Back();
  auto hiding = panel->HideAsync();
  // Pressed while the panel is still fading out. It must go unheard, so the panel has to give up
  // the back key when hiding starts and not when it ends.
  game.Back();
  game.Await(hiding);
  // Hiding a hidden panel has to finish as well, and without a second "hiding".
  game.Await(panel->HideAsync());
  EXPECT_EQ(heard, "shown back hiding ");
  EXPECT_FALSE(panel->GetNode().IsSelfActive());
}

TEST(KitViews, ASlideUnlocksOnlyByADragToNearItsEnd) {
  TestGame game;
  auto bar = PutOnScreen("Piece/SlideBar");
  bar->SetName("slide");
  // The component is added by hand, so the field that names its slider is still empty and gets
  // filled by its name below. The cast there relies on the field being a Handle<Slider>.
  auto lock = bar->Add<SlideToUnlockRx>();
  *static_cast<Handle<Slider>*>(FindField(*lock, "_slider").Value) = bar->Get<Slider>();
  int unlocks = 0;
  lock->OnUnlocked().Subscribe(lock.get(), [&] { ++unlocks; });
  game.Wait(0.1);

  // A tap moves nothing, and a drag of 200 falls back to 0. A drag of 500 unlocks, but the next
  // one counts only after ResetImmediately(), which makes two unlocks out of three long drags.
  game.Tap("slide");
  EXPECT_EQ(bar->Get<Slider>()->Value(), 0);
  game.Drag("slide", {200, 0});
  EXPECT_EQ(bar->Get<Slider>()->Value(), 0);
  game.Drag("slide", {500, 0});
  game.Drag("slide", {500, 0});
  EXPECT_EQ(unlocks, 1);
  lock->ResetImmediately();
  game.Drag("slide", {500, 0});
  EXPECT_EQ(unlocks, 2);
}

TEST(KitViews, AWobbleEndsWhereItBegan) {
  TestGame game;
  auto node = Node::Create("wobbler");
  node->SetLocalPosition({1, 2, 3});
  node->Add<SimplePerlinNoiseAnimator>();
  game.Wait(1.33);
  EXPECT_NE(node->LocalPosition().x, 1);
  EXPECT_EQ(node->LocalPosition().z, 3);
  // Switching the node off in the middle of the wobble must put back the exact position, or each
  // round of off and on would shift it a little.
  node->SetActive(false);
  EXPECT_EQ(node->LocalPosition(), Vec3(1, 2, 3));
}

TEST(KitViews, ABlurShowsACopyOfHalfTheSize) {
  // The blur works on a real picture, so this game has to draw.
  TestGame game({.Pictures = true});
  auto image = Node::Create("picture")->Add<RawImage>();
  image->SetTexture(New<RenderTarget>(Int2(1025, 513))->SharedPicture());
  image->GetNode().SetActive(false);
  auto blur = image->GetNode().Add<GaussianBlur>();
  *static_cast<Handle<RawImage>*>(FindField(*blur, "_renderer").Value) = image;
  // 1025 x 513 halves to 512 x 256, rounded down. If the second call took the copy made by the
  // first as its source, the result would be 256 x 128.
  for (int twice = 0; twice < 2; ++twice) blur->Blur();
  EXPECT_EQ(image->GetTexture()->Size(), Int2(512, 256));
}

TEST(KitViews, AFigureIsTurnedByADragAndGoesWithItsImage) {
  TestGame game;
  auto image = Node::Create("figure", PanelManager::Instance()->GetNode())->Add<RawImage>();
  image->GetBox().SetSize({600, 600});
  const auto hero = PlaySession::CurrentHero()->DataCharacter();
  auto view = game.Await(UIExtension::Create3dViewAsync(image, hero));
  const Handle<Node> figure = view->Character();
  // Asking for the same character again must keep the figure; the handle taken before would be
  // empty if it had been built anew.
  game.Await(view->InitializeAsync(hero, image));
  EXPECT_TRUE(figure);
  game.Drag("figure", {90, 0});
  // For a rotation, w is the cosine of half the angle, so a value below 0.9 means a turn of more
  // than about 51 degrees.
  EXPECT_LT(figure->LocalRotation().w, 0.9f);

  game.Await(view->InitializeAsync(New<DataCharacterPet>(PetMaster::Get(1), 1), image));
  // Another character replaces the figure, so the old handle no longer points to a node.
  EXPECT_FALSE(figure);
  image->GetNode().SetActive(false);
  game.Wait(0.1);
  EXPECT_FALSE(view->IsActive());
  image->GetNode().Destroy();
  game.Wait(0.1);
  EXPECT_FALSE(view);
}

TEST(KitViews, MaterialsBeginWithTheCoinsAndSurplusRowsHide) {
  TestGame game;
  PlaySession::CurrentUser()->UpdateCoin(40);
  auto items = New<UserItemUseCase>();
  items->Add(20, 2);
  auto list = PutOnScreen("Piece/MaterialList")->Get<UpgradeMaterialView>();
  auto step = New<UnionLevelMaster>();
  step->NeedItem1 = 20;
  step->NeedItemCount1 = 3;
  // With a price of 100 coins the first row reads 40/100 and the item comes second. Without coins
  // the item moves up with 2/3, and the second row, filled in the round before, must be hidden.
  for (auto [coins, first] : {std::pair{100, "40/100"}, {0, "2/3"}}) {
    step->NeedCoin = coins;
    game.Await(list->InitializeAsync(PlaySession::CurrentUser(), items, New<UpgradeTable>(step)));
    EXPECT_EQ(game.TextOf("material[0]/count"), first);
    EXPECT_EQ(game.Shows("material[1]"), coins > 0);
  }
}
