/*
 * Plays thousands of adverts through the manager, with three counting networks in place of real
 * ones, and compares their shares with the weights from the remote settings. Weights, readiness
 * and counters are set anew for each case while the manager stays the same, so changed settings
 * have to take effect without another Initialize.
 */
#include "domain/store/AdManager.h"

#include <gtest/gtest.h>

#include "domain/OnlinePlayer.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scenes.h"

namespace {
struct CountingNetwork : IAdBase {
  explicit CountingNetwork(E_Ads kind) : Kind(kind) {}
  void Initialize() override { HasAdvert = true; }
  void Destroy() override { HasAdvert = false; }
  bool IsReady() const override { return HasAdvert; }
  bool IsInterstitialReady() const override { return HasAdvert; }
  // Interstitials come through here too, so Shown is the sum of both ways to play an advert.
  Task<bool> PlayAsync() override { co_return ++Shown > 0; }
  Task<> PlayInterstitialAd() override { co_await PlayAsync(); }
  E_Ads GetAds() const override { return Kind; }

  E_Ads Kind;
  bool HasAdvert = false;
  int32_t Shown = 0;
};
}  // namespace

TEST(AdManager, SharesAdvertsByTheRemoteWeightsAmongThoseThatAreReady) {
  OnlinePlayer player;
  auto b = New<CountingNetwork>(E_Ads::NetworkB), a = New<CountingNetwork>(E_Ads::NetworkA),
       c = New<CountingNetwork>(E_Ads::NetworkC);
  // The columns of the table below follow this order: b, a, c.
  std::array networks{b, a, c};
  auto ads = New<AdManager>();
  ads->Initialize({b, a, c});
  EXPECT_EQ(ads->Choice(), b.get());

  struct Case {
    std::array<int32_t, 3> weights, ready, percent;
  };
  // A network that isn't ready drops out with its weight: 30 to 70 becomes 100 for the first where
  // the third has no advert. If no weight is left, the third network stands in even at 0; the
  // first doesn't, as the last case shows. A negative weight counts as none.
  for (auto [weights, ready, percent] : {Case{{30, 0, 70}, {1, 1, 1}, {30, 0, 70}},
                                         {{30, 0, 70}, {1, 1, 0}, {100, 0, 0}},
                                         {{0, 50, 0}, {1, 1, 1}, {0, 100, 0}},
                                         {{0, 50, 0}, {1, 0, 1}, {0, 0, 100}},
                                         {{0, 0, 0}, {1, 1, 1}, {0, 0, 100}},
                                         {{-50, 0, 10}, {1, 1, 1}, {0, 0, 100}},
                                         {{0, 10, 10}, {1, 0, 0}, {0, 0, 0}}}) {
    player.ChangeSettings([&](JsonValue& settings) {
      auto& single = settings.Ensure("single");
      single.Ensure("ads_admob") = weights[0];
      single.Ensure("ads_unity") = weights[1];
      single.Ensure("ads_lovin") = weights[2];
    });
    for (size_t i = 0; i < 3; ++i) networks[i]->HasAdvert = ready[i], networks[i]->Shown = 0;
    bool isAnyShown = percent != std::array{0, 0, 0};
    EXPECT_EQ(ads->IsReady(), isAnyShown);
    for (int32_t round = 0; round < 2500; ++round) {
      ASSERT_EQ(player.Run(ads->PlayAsync()), isAnyShown);
      player.Run(ads->PlayInterstitialAd());
    }
    // 2500 rounds with two adverts each make 5000, so Shown / 50 is a percentage. At a share of 30
    // % the standard deviation is about 0.65 points, which leaves chance little room to reach 4.
    for (size_t i = 0; i < 3; ++i) EXPECT_NEAR(networks[i]->Shown / 50.0, percent[i], 4) << weights[0] << " " << i;
  }

  for (auto kind : {E_Ads::NetworkA, E_Ads::NetworkC}) ads->DisableAd(kind);
  EXPECT_EQ(ads->AdList().size(), 1u);
  // The last case left b with an advert, so its loss shows that the end of the node reaches
  // Destroy.
  Scenes::Permanent()->Top().Find("AdManager")->Destroy();
  EXPECT_FALSE(b->HasAdvert);
  EXPECT_FALSE(player.Run(ads->PlayAsync()));
}
