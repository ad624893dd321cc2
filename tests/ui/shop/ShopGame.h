#pragma once
#include <gtest/gtest.h>

#include "TestGame.h"
#include "base/App.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Task.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/widgets/Button.h"
#include "platform/device/DeviceSheet.h"
#include "tools/driver/Screen.h"
#include "ui/Purse.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/shop/ShopPanel.h"

/// A player in front of the shop. With a start of `Starts::…Battle` the store and the adverts are there too.
class ShopGame : public TestGame, public Purse {
public:
  explicit ShopGame(Step start = Starts::NewPlayer) : TestGame({.Start = std::move(start)}) {
    if (BattleUI::Instance()) Starts::SkipStory(*this);
  }

  static UserDataModel& User() { return *PlaySession::CurrentUser(); }

  void OpenShop() {
    if (BattleUI::Instance()) {
      Tap("shopTab");
      return Wait(1);
    }
    const auto shop = PanelManager::Instance()->GetPanel<ShopPanel>();
    if (!shop->IsInitialized()) Await(shop->InitializeAsync());
    Await(shop->ShowAsync());
  }

  /// Taps the chests open and the rewards away.
  void TakeGoods() {
    WaitUntil([&] { return Shows("rewardPanel"); }, 20, "the goods");
    for (int taps = 0; taps < 30 && Shows("rewardPanel"); ++taps) {
      Wait(1.5);
      if (Shows("rewardPanel/treasure")) {
        Tap("rewardPanel/treasure");
      } else if (Shows("rewardPanel")) {
        Back();
      }
      Wait(0.5);
    }
    ASSERT_FALSE(Shows("rewardPanel"));
  }

  /// The store and the adverts lie over the game, which waits for them: it never settles meanwhile.
  void AnswerDevice(const std::string& button) {
    WaitUntil([] { return bool(Scenes::FindFirst<DeviceSheet>()); }, 20, "the device's question");
    Wait(0.5);
    const auto sheet = Scenes::FindFirst<DeviceSheet>();
    const Handle<Node> control = sheet->GetNode().Find(button);
    ASSERT_TRUE(Screen().TryReach(*control)) << button << " is covered";
    control->Get<Button>()->Click();
  }
};
