#include <algorithm>
#include <chrono>
#include <cstdio>
#include <vector>

#include "base/App.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/ui/Interface.h"
#include "framework/popup/PopupManager.h"
#include "framework/ui/TabButtonController.h"
#include "master/define/ItemEnums.h"
#include "tools/driver/Driver.h"
#include "tools/players/SampleGear.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/equipment/fusion/EquipFusion.h"

namespace {
constexpr int32_t fullInventory = 999;

/// The late player, with common swords up to the limit of the inventory.
struct Hoarder : Driver {
  Hoarder() : Driver({.Start = Starts::LatePlayer}) { FillUp(); }
  static void FillUp() {
    SampleGear::Give(SampleGear::CommonSword, fullInventory - App::Repository()->Equip()->Count());
  }
  static Ref<UserEquipModel> Weapon() { return PlaySession::CurrentHero()->GetEquip(E_EquipSlot::Weapon); }
  void OpenWeapons() {
    Open<EquipDetailPopup>(PlaySession::CurrentUser(), PlaySession::CurrentHero(), Weapon(), E_EquipSlot::Weapon);
  }
};

template <class Work>
double MillisecondsFor(Work work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

/// `round` answers its own time.
template <class Round>
void PrintMedianOfRounds(Round round) {
  std::vector<double> times(11);
  std::ranges::generate(times, round);
  std::ranges::sort(times);
  std::printf("ms: %.2f\n", times[times.size() / 2]);
}
}  // namespace

void BenchEquipmentOpen() {
  Hoarder game;
  PrintMedianOfRounds([&] {
    const double time = MillisecondsFor([&] {
      auto window = game.Await(App::Popup()->CreateAsync<EquipDetailPopup>());
      window->ShowAsync(PlaySession::CurrentUser(), PlaySession::CurrentHero(), game.Weapon(), E_EquipSlot::Weapon)
          .Forget();
      game.Wait(0.001);
    });
    game.Back();
    return time;
  });
}

void BenchEquipmentTab() {
  Hoarder game;
  game.OpenWeapons();
  const Handle<TabButtonController> tabs = game.Find("tabs")->Get<TabButtonController>();
  PrintMedianOfRounds([&] {
    game.Tap("boots");
    return MillisecondsFor([&] {
      tabs->Toggle(int32_t(E_EquipSlot::Weapon));
      game.Wait(0.001);
    });
  });
}

void BenchEquipmentFusion() {
  Hoarder game;
  PrintMedianOfRounds([&] {
    const auto materials = SampleGear::Give(SampleGear::CommonSword, EquipFusion::MultiMaxCount());
    return MillisecondsFor([&] {
      auto fusion = New<EquipFusion>(PlaySession::CurrentUser(), PlaySession::CurrentHero(), 1, materials);
      if (fusion->Check()) fusion->Fuse();
    });
  });
}

void BenchEquipmentLevels() {
  Hoarder game;
  const auto sword = SampleGear::Wear(SampleGear::EpicSword);
  PlaySession::CurrentUser()->UpdateCoin(50'000'000);
  game.OpenWeapons();
  const double time = MillisecondsFor([&] { game.Hold("up", 1.5); });
  std::printf("ms: %.2f, over %d levels, each with its frame\n", time / (sword->Level() - 1), sword->Level() - 1);
}
