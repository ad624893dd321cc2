/*
 * Measures the equipment window of a player whose inventory is full: opening it, changing its tab,
 * fusing swords and raising a level. Each function builds its own Hoarder, so none inherits the
 * state of another. The first three print the median of eleven rounds, in which the ways back and
 * the supplies are left out of the time; the last one holds a button and divides by the levels
 * gained.
 */
#include <cstdio>

#include "Timing.h"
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
#include "master/define/EquipEnums.h"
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
    // Gives just what is lacking: with 40 pieces already there, 959 swords.
    SampleGear::Give(SampleGear::CommonSword, fullInventory - App::Repository()->Equip()->Count());
  }
  static Ref<UserEquipModel> Weapon() { return PlaySession::CurrentHero()->GetEquip(E_EquipSlot::Weapon); }
  void OpenWeapons() { Open<EquipDetailPopup>(E_EquipSlot::Weapon); }
};

/// `round` times a part of what it does.
template <class Round>
void PrintMedianOfRounds(Round round) {
  // The round itself must add to the times, or the loop never ends.
  Timings times;
  while (times.Count() < 11) round(times);
  std::printf("ms: %.2f\n", times.Median());
}
}  // namespace

void BenchEquipmentOpen() {
  Hoarder game;
  PrintMedianOfRounds([&](Timings& times) {
    times.Time([&] {
      auto window = game.Await(App::Popup()->CreateAsync<EquipDetailPopup>());
      window->ShowAsync(E_EquipSlot::Weapon).Forget();
      game.Wait(0.001);
    });
    // Leaves the window outside the time, so that the next round opens it anew.
    game.Back();
  });
}

void BenchEquipmentTab() {
  Hoarder game;
  game.OpenWeapons();
  const Handle<TabButtonController> tabs = game.Find("tabs")->Get<TabButtonController>();
  PrintMedianOfRounds([&](Timings& times) {
    // Goes to another tab first, so that the timed Toggle has a change to make.
    game.Tap("boots");
    times.Time([&] {
      tabs->Toggle(int32_t(E_EquipSlot::Weapon));
      game.Wait(0.001);
    });
  });
}

void BenchEquipmentFusion() {
  Hoarder game;
  PrintMedianOfRounds([&](Timings& times) {
    // Fusion needs fresh materials in each round; they are given before the clock starts.
    const auto materials = SampleGear::Give(SampleGear::CommonSword, EquipFusion::MultiMaxCount());
    times.Time([&] {
      auto fusion = New<EquipFusion>(1, materials);
      if (fusion->Check()) fusion->Fuse();
    });
  });
}

void BenchEquipmentLevels() {
  Hoarder game;
  const auto sword = SampleGear::Wear(SampleGear::EpicSword);
  // Coins for the levels, so that money doesn't end the climb early.
  PlaySession::CurrentUser()->UpdateCoin(50'000'000);
  game.OpenWeapons();
  const double time = MillisecondsOf([&] { game.Hold("up", 1.5); });
  // Counts from level 1: a sword that reaches 31 has made 30 steps.
  std::printf("ms: %.2f, over %d levels, each with its frame\n", time / (sword->Level() - 1), sword->Level() - 1);
}
