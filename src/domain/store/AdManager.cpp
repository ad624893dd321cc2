/*
 * Keeps the list of advert networks, chooses one for an ordinary request and plays it.
 * `Initialize` must come first; remote settings then rebuild the switched-off list and the weights
 * whenever they arrive. A request goes through `ChooseReady`: `Choice` draws a network, and if
 * that is null or has nothing ready, `FirstReady` walks the enabled ones in list order. When the
 * anchor node is destroyed, the networks are shut down and the list is emptied.
 */
#include "domain/store/AdManager.h"

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

namespace {
/// Goes when the game ends, while the networks can still tidy up in the scene.
class AdAnchor : public Component {
public:
  Subject<> OnGone;

protected:
  void OnDestroy() override { OnGone.Send(); }
};

Ref<IAdBase> FirstOfKind(const List<Ref<IAdBase>>& networks, E_Ads kind) {
  return networks.Find([kind](auto& network) { return network->GetAds() == kind; });
}
}  // namespace

void AdManager::Initialize(List<Ref<IAdBase>> adList) {
  // The manager needs a list of its own, because `DestroyAds` empties it.
  _adList = adList.Copy();
  auto anchor = Node::Create("AdManager");
  anchor->KeepAcrossScenes();
  anchor->Add<AdAnchor>()->OnGone.SubscribeOnce(this, [this] { DestroyAds(); });
  for (auto& network : _adList) network->Initialize();
  if (App::Firebase()) App::Firebase()->Remote()->OnRemoteUpdate().Subscribe(this, [this] { ApplyRemoteSettings(); });
}

void AdManager::DestroyAds() {
  for (auto& network : _adList) network->Destroy();
  _adList.Clear();
}

void AdManager::ApplyRemoteSettings() {
  auto remote = App::Firebase()->Remote();
  // Settings can arrive more than once, so the switches start afresh; otherwise a network turned
  // on again would stay off.
  ClearDisable();
  if (!remote->IsAdsAdmob()) DisableAd(E_Ads::NetworkB);
  if (!remote->IsAdsUnity()) DisableAd(E_Ads::NetworkA);

  auto setWeight = [this](E_Ads kind, int64_t weight) {
    if (auto network = GetAd(kind)) network->SetWeight(int32_t(weight));
  };
  setWeight(E_Ads::NetworkB, remote->AdsAdmobWeight());
  setWeight(E_Ads::NetworkA, remote->AdsUnitWeight());
  setWeight(E_Ads::NetworkC, remote->AdsLovinWeight());

  _choice = WeightedChoice<E_Ads>();
  for (auto& network : _adList) {
    if (network->Weight() != 0) _choice.Add(network->GetAds(), network->Weight());
  }
  // With all weights at 0, this single entry keeps `_choice` below two, and `Choice` then takes
  // the first enabled network, whichever kind it is.
  if (!_choice.Any()) _choice.Add(E_Ads::NetworkB, 100);
}

List<Ref<IAdBase>> AdManager::AdList() const {
  return _adList.Where([this](auto& network) { return !_disableList.Contains(network->GetAds()); });
}

Ref<IAdBase> AdManager::GetAd(E_Ads ads) const { return FirstOfKind(_adList, ads); }

void AdManager::DisableAd(E_Ads ad) {
  // With three networks, two can be switched off (3 - 0 and 3 - 1 are at least 2); the third call
  // finds 3 - 2 = 1 and does nothing.
  if (!_disableList.Contains(ad) && _adList.Count() - _disableList.Count() >= 2) _disableList.Add(ad);
}

bool AdManager::IsReady() const { return bool(FirstReady(&IAdBase::IsReady)); }

bool AdManager::IsInterstitialReady() const { return bool(FirstReady(&IAdBase::IsInterstitialReady)); }

Ref<IAdBase> AdManager::Choice() const {
  auto enabled = AdList();
  // Fewer than two entries need no draw; that also covers the time before the first settings, when
  // `_choice` is empty.
  if (_choice.Count() < 2) return enabled.empty() ? nullptr : enabled.First();
  // Weights below 0 can outweigh the others, which leaves nothing to draw.
  return _choice.Sum() > 0 ? FirstOfKind(enabled, _choice.Choice().first) : nullptr;
}

Ref<IAdBase> AdManager::FirstReady(ReadyTest isReady) const {
  return AdList().Find([isReady](auto& network) { return (*network.*isReady)(); });
}

Ref<IAdBase> AdManager::ChooseReady(ReadyTest isReady) const {
  auto drawn = Choice();
  return drawn && (*drawn.*isReady)() ? drawn : FirstReady(isReady);
}

Task<bool> AdManager::PlayAsync() {
  if (auto network = ChooseReady(&IAdBase::IsReady)) co_return co_await network->PlayAsync();
  co_return false;
}

Task<> AdManager::PlayInterstitialAd() {
  if (auto network = ChooseReady(&IAdBase::IsInterstitialReady)) co_await network->PlayInterstitialAd();
}

void AdManager::PlayNetworkA() { GetAd(E_Ads::NetworkA)->PlayAsync().Forget(); }

void AdManager::PlayNetworkAInterstitial() { GetAd(E_Ads::NetworkA)->PlayInterstitialAd().Forget(); }

void AdManager::PlayNetworkC() { GetAd(E_Ads::NetworkC)->PlayAsync().Forget(); }

void AdManager::PlayNetworkCInterstitial() { GetAd(E_Ads::NetworkC)->PlayInterstitialAd().Forget(); }
