#pragma once
#include "domain/store/IAdBase.h"
#include "engine/core/List.h"
#include "framework/util/WeightedChoice.h"

/// Shows adverts. The network is drawn by the weights of the remote settings; where that one has none ready, the first
/// that has takes its turn.
class AdManager : public Object {
public:
  /// Starts the networks, whose order decides who is "first". They last as long as the scene object "AdManager".
  void Initialize(List<Ref<IAdBase>> adList);

  /// Those that aren't switched off.
  List<Ref<IAdBase>> AdList() const;
  /// Also one that is switched off; null where there is none.
  Ref<IAdBase> GetAd(E_Ads ads) const;
  /// The last one that is on stays on.
  void DisableAd(E_Ads ad);
  void ClearDisable() { _disableList.Clear(); }

  bool IsReady() const;
  bool IsInterstitialReady() const;
  /// Null where the draw names a network that is switched off.
  Ref<IAdBase> Choice() const;
  /// True where the reward was earned; false at once where no advert is ready.
  Task<bool> PlayAsync();
  Task<> PlayInterstitialAd();

  // Try one network, whatever the settings say.
  void PlayNetworkA();
  void PlayNetworkAInterstitial();
  void PlayNetworkC();
  void PlayNetworkCInterstitial();

private:
  using ReadyTest = bool (IAdBase::*)() const;

  Ref<IAdBase> FirstReady(ReadyTest isReady) const;
  Ref<IAdBase> ChooseReady(ReadyTest isReady) const;
  void ApplyRemoteSettings();
  void DestroyAds();

  List<Ref<IAdBase>> _adList;
  List<E_Ads> _disableList;
  WeightedChoice<E_Ads> _choice;
};
