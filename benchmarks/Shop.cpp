/*
 * Times how long the shop, a long event pass and the largest gacha draw take to their first frame.
 * Each benchmark starts a game for a late player, prepares its data outside the clock and gives
 * TimeFirstFrames two callables: one starts the work as a task, the other finishes it untimed
 * before the next round. All rounds of a benchmark share one game, so what the first round loads
 * can still be there for the later ones.
 */
#include <cstdio>
#include <optional>

#include "Timing.h"
#include "domain/data/mission/DataEventPass.h"
#include "domain/data/shop/DataShop.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "domain/userdata/mission/UserEventPassUseCase.h"
#include "engine/runtime/Engine.h"
#include "master/mission/EventPassRewardMaster.h"
#include "master/shop/ShopMaster.h"
#include "tools/driver/Driver.h"
#include "ui/main/PanelManager.h"
#include "ui/shop/ShopPanel.h"
#include "ui/shop/ShopProcess.h"
#include "ui/shop/passes/EventPassPanel.h"

namespace {

/// Prints the middle of several rounds, and the first, which loads prefabs and fonts. Each round is timed to the end of
/// the frame that follows `begin`, without drawing.
template <class Begin, class End>
void TimeFirstFrames(Driver& game, Begin begin, End end) {
  Timings times;
  for (int round = 0; round < 11; ++round) {
    // Declared outside the timed lambda, because the task may still be running after one frame and
    // has to live until end has awaited it.
    std::optional<Task<>> work;
    times.Time([&] {
      work = begin();
      game.Wait(Engine::StepSeconds);
    });
    end(*work);
  }
  std::printf("ms: %.2f, the very first time: %.2f\n", times.Median(), times.First());
}

Task<> OpenShopTab(Handle<ShopPanel> shop) {
  if (!shop->IsInitialized()) co_await shop->InitializeAsync();
  co_await shop->ShowAsync();
}

Task<> DrawAndShow(Ref<DataShop> row) {
  const auto result = co_await ShopProcessBase::Create(row)->ProcessAsync(true);
  // Throws so that a round without a show can't count as a fast one.
  if (!result.Success) throw std::runtime_error("the draw was refused");
  co_await PanelManager::Instance()->ShowRewardMultiForGacha(row, nullptr, result.RewardItems, "", false);
}

}  // namespace

void BenchShopOpening() {
  Driver game({.Start = Starts::LatePlayer});
  const auto shop = PanelManager::Instance()->GetPanel<ShopPanel>();
  TimeFirstFrames(
      game, [&] { return OpenShopTab(shop); },
      [&](const Task<>& opening) {
        game.Await(opening);
        game.Await(shop->HideAsync());
      });
}

void BenchEventPassOpening() {
  Driver game({.Start = Starts::LatePlayer});
  const auto pass = New<UserEventPassUseCase>()->GetAll()[0];
  List<Ref<EventPassRewardMaster>> steps = pass->Data()->RewardMasters();  // shared with the pass
  while (steps.size() < 100) {
    // Repeats the last three steps in turn, so at least three must exist. With 30 steps the copy
    // comes from index 27 and gets Index 31 and NeedPoint 3100; Count() is read before Add and
    // therefore gives the new step's place.
    auto step = New<EventPassRewardMaster>(*steps[steps.size() - 3]);
    step->Index = steps.Count() + 1;
    step->NeedPoint = 100 * step->Index;
    steps.Add(step);
  }
  pass->Set(5000);
  TimeFirstFrames(
      game, [&] { return EventPassPanel::Open(pass); },
      [&](const Task<>& opening) {
        game.Await(opening);
        game.Await(PanelManager::Instance()->GetPanel<EventPassPanel>()->HideAsync());
      });
}

void BenchLargestDraw() {
  Driver game({.Start = Starts::LatePlayer});
  Ref<DataShop> largest;
  for (auto& master : ShopMaster::GetList()) {
    const auto row = New<DataShop>(master);
    // On a tie the earlier row stays, since only a greater CustomValue replaces it.
    if (row->IsGacha() && row->IsShow() && (!largest || row->CustomValue() > largest->CustomValue())) largest = row;
  }
  // Paid in before the rounds, because a refused draw would throw in DrawAndShow.
  PlaySession::CurrentUser()->AddGem(1'000'000, true);
  TimeFirstFrames(
      game, [&] { return DrawAndShow(largest); },
      [&](const Task<>& showing) {
        // Goes back once for each second of game time until the show's task is done, at most 30
        // times, and then simply awaits it.
        for (int tries = 0; !showing.IsDone() && tries < 30; ++tries) {
          game.Wait(1);
          game.Back();
        }
        game.Await(showing);
      });
}
