#include "base/App.h"
#include "base/device/UserAccount.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/data/Json.h"
#include "engine/net/HttpRequest.h"
#include "tools/playtest/monkey/Monkey.h"
#include "tools/testplayer/Hands.h"
#include "tools/testplayer/WayHome.h"
#include "ui/main/BattleUI.h"
#include "ui/main/side/SideMenu.h"

namespace {
constexpr const char *email = "monkey@example.org", *password = "seven bananas";
}  // namespace

/// With which the other device can go on.
void Monkey::LinkAccount() {
  GoHome(_game);
  BattleUI::Instance()->Side("settings").Click();
  _game.Wait(1);
  Starts::LinkAccount(_game, email, password);
  _game.Back();
  _uid = UserAccount::Load()->Uid;
}

/// Closes the game, and opens it at once on the player's other device. There the line may be lost on the way in.
void Monkey::ChangeDevice() {
  const bool isSent = App::Session() && _isLineGood;
  isSent ? void(_unsent.erase(_device)) : void(_unsent.insert(_device));
  Note(_device.empty() ? "went on on another device" : "came back to the first device");
  ++_habits[_actions.front()];
  _game.PutAway();
  _ledger.ExpectAfterClosing();
  _device = _device.empty() ? "tablet" : "";
  _game.TakeDevice(_device);
  StartAgain(TimeSpan::FromSeconds(_whim.Range(1.0f, 60.0f)));

  const auto url = _game.Server() + "/db/1/userinfo/" + _uid + ".json?auth=" + Driver::OperatorKey;
  const auto inCloud = Json::Read<Ref<RepositoryStoreLocal>>(_game.Await(HttpRequest{.Url = url}.SendAsync())->Body);
  if (isSent) _ledger.Compare("after a change of device, in the cloud,", *inCloud);
  const auto here = RepositoryStoreLocal::Load();
  const bool isHereLater = here->SaveTs > inCloud->SaveTs;  // what can't be sent waits on its device
  _ledger.Expect(isHereLater ? *here : *inCloud);
  // Nor does the cloud know of this device's latest play where the player has chosen the other one's save there.
  const bool haveParted = !inCloud->GoesOnFrom(*here) && !here->GoesOnFrom(*inCloud);
  if (here->UserData && (haveParted || _unsent.contains(_device))) _ledger.OrExpect(isHereLater ? *inCloud : *here);
  LogIn();
  _game.Wait(_whim.Range(0.0f, 5.0f));
  if (_whim.Range(0, 2) == 0) LoseTheLineFor(_whim.Range(1.0f, 60.0f));
}

/// At the title. A device that knows nobody is given the account.
void Monkey::LogIn() {
  const Hands hands(_game);
  if (hands.Tap("start") || !hands.Tap("google")) return;
  for (int32_t looks = 0; looks < 10 && !hands.Sees("password"); ++looks) _game.Wait(0.5);
  if (hands.Sees("password")) Starts::GiveAccount(_game, email, password);
}
