#pragma once
#include "domain/store/IAdBase.h"
#include "platform/adverts/AdvertNetwork.h"

/// Keeps one rewarded and one interstitial advert of a network loaded, and shows them in place of the game's screen.
/// The three networks differ only in when they load again.
class AdNetworkAdapter : public IAdBase {
public:
  void Initialize() override { StartAsync().Forget(); }
  bool IsReady() const override { return CanShow(_rewarded); }
  bool IsInterstitialReady() const override { return CanShow(_interstitial); }
  Task<bool> PlayAsync() override { return ShowAsync(&_rewarded); }
  Task<> PlayInterstitialAd() override { co_await ShowAsync(&_interstitial); }
  E_Ads GetAds() const override { return _habits.Kind; }
  void Destroy() override { _rewarded.Loaded = _interstitial.Loaded = nullptr; }

protected:
  struct Habits {
    E_Ads Kind;
    bool LoadsUnstarted = false;  ///< Asks for the first adverts after a while even if the network hasn't started.
    bool Insists = false;         ///< Loads again after a load or a show has failed.
  };
  AdNetworkAdapter(Ref<AdvertNetwork> network, Habits habits);

private:
  struct Unit {
    std::string Id;
    Ref<Advert> Loaded;
  };
  bool CanShow(const Unit& unit) const { return _isInit && unit.Loaded && unit.Loaded->CanShow(); }
  Task<> StartAsync();
  Task<> StartNetworkAsync() { _isInit = co_await _network->StartAsync(); }
  Task<> LoadAsync(Unit* unit);
  Task<bool> ShowAsync(Unit* unit);

  Ref<AdvertNetwork> _network;
  Habits _habits;
  Unit _rewarded, _interstitial;
  bool _isInit = false;
};

struct AdNetworkA : AdNetworkAdapter {
  explicit AdNetworkA(Ref<AdvertNetwork> network) : AdNetworkAdapter(network, {E_Ads::NetworkA}) {}
};
struct AdNetworkB : AdNetworkAdapter {
  explicit AdNetworkB(Ref<AdvertNetwork> network)
      : AdNetworkAdapter(network, {.Kind = E_Ads::NetworkB, .LoadsUnstarted = true}) {}
};
struct AdNetworkC : AdNetworkAdapter {
  explicit AdNetworkC(Ref<AdvertNetwork> network)
      : AdNetworkAdapter(network, {.Kind = E_Ads::NetworkC, .LoadsUnstarted = true, .Insists = true}) {}
};
