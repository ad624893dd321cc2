#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Task.h"

ENUM(E_Ads, NetworkA, NetworkB, NetworkC)

/// One advert network as the game sees it. It keeps a rewarded and an interstitial advert loaded, and shows one at a
/// time.
class IAdBase : public Object {
public:
  virtual void Initialize() = 0;
  virtual bool IsReady() const = 0;
  virtual bool IsInterstitialReady() const = 0;
  /// True where the reward was earned.
  virtual Task<bool> PlayAsync() = 0;
  virtual Task<> PlayInterstitialAd() = 0;
  virtual E_Ads GetAds() const = 0;
  virtual void Destroy() = 0;

  /// Its share of the adverts, against the weights of the others.
  int32_t Weight() const { return _weight; }
  void SetWeight(int32_t weight) { _weight = weight; }

private:
  int32_t _weight = 100;
};
