#include <filesystem>

#include "BattleGame.h"
#include "app/title/ScTitlePresenter.h"
#include "master/define/E_Localize.h"
#include "master/text/LocalizeMaster.h"
#include "platform/Platform.h"
#include "services/Client.h"

/// As docs/server.md tells operators to do it.
TEST(Operator, RepairsTheSaveOfSomebodyWhoPlaysAndWhoeverIsBannedReadsIt) {
  BattleGame game(Starts::LateBattle);
  const std::string uid = App::Platform().Account->CurrentUser()->Id, account = "account/" + uid;
  auto write = [&](const std::string& path, const char* json) {
    const std::string key = "Authorization: Bearer " + std::string(Driver::OperatorKey) + "\r\n";
    EXPECT_EQ(Client(game.Server()).Ask("PUT", "/db/" + path + ".json", json, key).Status, 200) << path;
  };
  auto read = [&](const std::string& text) {
    game.WaitUntil([&] { return game.Shows(text); }, 30, text);
    game.TapAndGo("ok");
  };
  write(account + "/login_code/1", "1060");
  write(account + "/server_status/1", "1");
  read(Localize::Get(E_Localize::MoveTitleByAdmin));
  game.WaitUntil([&] { return game.IsUp<ScTitlePresenter>() && game.Shows("start"); });
  write("1/userinfo/" + uid + "/UserData/FreeGem", "54321");
  write(account + "/login_code/1", "2");
  game.Tap("start");
  read(Localize::Get(E_Localize::RepairUserData));
  Starts::WaitForBattle(game);
  EXPECT_EQ(game.User().FreeGem(), 54321);

  write(account + "/login_code/1", "99");
  game.Restart({}, Starts::Title);
  std::filesystem::remove(MasterLoader::PathOf(TypeName<LocalizeMaster>()));  // as on a disk without room for it
  MasterLoader::ClearCacheAll();
  game.TapAndGo("start");
  read(Localize::Get("SYSTEM_ERROR_NETWORK_CODE_99"));
}
