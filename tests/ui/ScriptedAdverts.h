/*
 * Plays the part of an advert network: each PlayAsync is counted, waits Seconds and then answers
 * with IsWatched, which a test may set.
 */
#pragma once
#include "base/App.h"
#include "domain/store/AdManager.h"
#include "domain/store/IAdBase.h"
#include "engine/core/Waits.h"

/// A network whose adverts are short.
struct ScriptedAdverts : IAdBase {
  void Initialize() override {}
  void Destroy() override {}
  bool IsReady() const override { return true; }
  bool IsInterstitialReady() const override { return false; }
  Task<bool> PlayAsync() override {
    ++Shown;
    co_await Delay(Seconds, Clock::Real);
    // Read after the delay, so a test can still change the answer while the advert runs.
    co_return IsWatched;
  }
  Task<> PlayInterstitialAd() override { co_return; }
  E_Ads GetAds() const override { return E_Ads::NetworkC; }  // which no setting turns off

  bool IsWatched = true;
  float Seconds = 0.5f;
  int32_t Shown = 0;
};

// Offers this network alone; the caller can read Shown from the result.
inline Ref<ScriptedAdverts> OfferAdverts(bool isWatched) {
  auto adverts = New<ScriptedAdverts>();
  adverts->IsWatched = isWatched;
  App::Ads()->Initialize({adverts});
  return adverts;
}
