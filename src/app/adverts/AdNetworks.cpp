/*
 * Drives one advert network: starts it, keeps a rewarded and an interstitial advert loaded, and
 * shows them on request. LoadAsync fills a unit's Loaded, ShowAsync takes it out for the show and
 * then either loads anew or puts the same advert back. Loads run detached, so neither start nor
 * show waits for them.
 */
#include "app/adverts/AdNetworks.h"

#include "app/scene/ScenePresenterBase.h"
#include "engine/core/Waits.h"
#include "engine/ui/Canvas.h"
#include "framework/scene/SceneManager.h"

namespace {
constexpr float longestNetworkStart = 8;  // seconds
// After the first failure the wait is 2 seconds, then 4, 8 and so on; from the sixth on it stays
// at 64.
constexpr int32_t mostDoublings = 6;      // of the wait between two loads

/// The scene's canvases that were on are off for as long as it lives.
class HiddenScreen {
public:
  HiddenScreen() {
    auto* scene = dynamic_cast<ScenePresenterBase*>(SceneManager::CurrentScene().get());
    if (scene) _hidden = scene->CanvasesBehindAdverts();
    // Canvases that were off already are dropped, or the destructor would switch them on.
    std::erase_if(_hidden, [](auto& canvas) { return !canvas || !canvas->IsEnabled(); });
    for (auto& canvas : _hidden) canvas->SetEnabled(false);
  }
  ~HiddenScreen() {
    for (auto& canvas : _hidden) {
      if (canvas) canvas->SetEnabled(true);
    }
  }
  HiddenScreen(const HiddenScreen&) = delete;

private:
  std::vector<Handle<Canvas>> _hidden;
};
}  // namespace

AdNetworkAdapter::AdNetworkAdapter(Ref<AdvertNetwork> network, Habits habits)
    : _network(std::move(network)),
      _habits(habits),
      _rewarded{std::string(ToText(habits.Kind)) + "/rewarded"},
      _interstitial{std::string(ToText(habits.Kind)) + "/interstitial"} {}

Task<> AdNetworkAdapter::StartAsync() {
  auto starting = StartNetworkAsync();
  if (_habits.LoadsUnstarted) {
    // A start that fails leaves _isInit false, so this waits the full 8 seconds and then loads all
    // the same.
    co_await WhenAny(Until([this] { return _isInit; }), Delay(longestNetworkStart, Clock::Real));
  } else {
    co_await starting;
    if (!_isInit) co_return;
  }
  LoadAsync(&_rewarded).Forget();
  LoadAsync(&_interstitial).Forget();
}

Task<> AdNetworkAdapter::LoadAsync(Unit* unit) {
  unit->Loaded = nullptr;
  for (int32_t failures = 1;; ++failures) {
    unit->Loaded = co_await _network->LoadAsync(unit->Id);
    if (unit->Loaded || !_habits.Insists) co_return;
    co_await Delay(float(1 << std::min(failures, mostDoublings)));
  }
}

Task<bool> AdNetworkAdapter::ShowAsync(Unit* unit) {
  if (!CanShow(*unit)) co_return false;
  // Taken out before the first wait, so that a second call during the show finds nothing to show.
  auto advert = std::exchange(unit->Loaded, nullptr);
  HiddenScreen hidden;
  co_await EndOfFrame();
  const AdvertEnd end = co_await advert->ShowAsync();
  if (end != AdvertEnd::Failed || _habits.Insists) {
    LoadAsync(unit).Forget();
  } else {
    unit->Loaded = advert;  // it knows best whether it is good for another try
  }
  co_await EndOfFrame();
  co_await EndOfFrame();
  co_return end == AdvertEnd::Completed;
}
