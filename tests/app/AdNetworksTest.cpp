/*
 * Plays adverts against a scripted network, so that the outcome of loading and showing is set by
 * two fields. The tests drive the game's clock through the driver and check who earns a reward and
 * who asks again after an empty answer.
 */
#include "TestGame.h"
#include "app/adverts/AdNetworks.h"
#include "engine/net/Network.h"
#include "engine/ui/layout/Stack.h"
#include "platform/adverts/AdvertNetwork.h"

namespace {
/// A network whose loads and showings end as the test says.
struct ScriptedNetwork : AdvertNetwork {
  struct Showing : Advert {
    explicit Showing(Handle<ScriptedNetwork> network) : Network(network) {}
    bool CanShow() const override { return true; }
    // `End` is read when the advert is shown, not when it was loaded.
    Task<AdvertEnd> ShowAsync() override { co_return Network->End; }
    Handle<ScriptedNetwork> Network;
  };

  Task<bool> StartAsync() override { co_return true; }
  Task<Ref<Advert>> LoadAsync(std::string) override {
    if (IsEmpty) co_return nullptr;
    co_return New<Showing>(this);
  }

  bool IsEmpty = false;
  AdvertEnd End = AdvertEnd::Completed;
};
}  // namespace

TEST(AdNetworks, OnlyAnAdvertSeenToItsEndEarnsAndTheNextIsLoaded) {
  struct Row {
    AdvertEnd end;
    bool earns;
  };
  TestGame game;
  for (Row row : {Row{AdvertEnd::Completed, true}, {AdvertEnd::Skipped, false}, {AdvertEnd::Failed, false}}) {
    auto network = New<ScriptedNetwork>();
    network->End = row.end;
    // A new network and player for each row, so no loaded advert is carried over from the row
    // before.
    auto adverts = New<AdNetworkA>(network);
    EXPECT_FALSE(game.Await(adverts->PlayAsync())) << "before it has started";
    adverts->Initialize();
    game.WaitUntil([&] { return adverts->IsReady(); });

    // With the network empty, the player can be ready after the failed row just because it kept
    // the old advert.
    network->IsEmpty = row.end == AdvertEnd::Failed;  // an advert that didn't show is kept for the next try
    // Left running without a wait, so that the next call meets a showing in progress. That call
    // must give false and leave the first one's result alone.
    auto showing = adverts->PlayAsync();
    EXPECT_FALSE(game.Await(adverts->PlayAsync())) << "a second tap";
    EXPECT_EQ(game.Await(showing), row.earns);
    EXPECT_TRUE(adverts->IsReady());
    EXPECT_TRUE(adverts->IsInterstitialReady());
  }
}

TEST(AdNetworks, OneOfThemAsksAgainAtLeastEveryMinuteOrSo) {
  TestGame game;
  auto network = New<ScriptedNetwork>();
  network->IsEmpty = true;
  auto once = New<AdNetworkB>(network);
  auto insisting = New<AdNetworkC>(network);
  once->Initialize();
  insisting->Initialize();
  // Both have met empty answers for 300 seconds. Adverts are then available, and 65 seconds must
  // be enough for one to ask again, while the other stays unready.
  game.Wait(300);

  network->IsEmpty = false;
  game.Wait(65);
  EXPECT_FALSE(once->IsReady());
  EXPECT_TRUE(insisting->IsReady());
}
