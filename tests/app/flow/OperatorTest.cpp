/*
 * Changes accounts on the running server by HTTP, as an operator would, and checks what the player
 * then sees in the game. OperatedGame adds the requests and the messages to BattleGame. ChangeSave
 * is the core: it sends the player to the title, changes the data while no battle runs, and lets
 * them in again.
 */
#include <filesystem>

#include "BattleGame.h"
#include "app/title/ScTitlePresenter.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "master/define/E_Localize.h"
#include "master/text/LocalizeMaster.h"
#include "platform/Platform.h"
#include "services/Client.h"

namespace {
/// Does as docs/server.md tells operators.
struct OperatedGame : BattleGame {
  using BattleGame::BattleGame;

  // Sends the operator's key along. An answer other than 200 marks the test as failed but doesn't
  // stop it, and its body is still returned.
  std::string Ask(const char* method, const std::string& path, const std::string& json = "") {
    const std::string key = "Authorization: Bearer " + std::string(Driver::OperatorKey) + "\r\n";
    auto answer = Client(Server()).Ask(method, "/db/" + path + ".json", json, key);
    EXPECT_EQ(answer.Status, 200) << path;
    return answer.Body;
  }
  void Write(const std::string& path, const std::string& json) { Ask("PUT", path, json); }
  void Read(const std::string& text) {
    WaitUntil([&] { return Shows(text); }, 30, text);
    TapAndGo("ok");
  }
  /// While its owner plays.
  void ChangeSave(const std::string& uid, const std::function<void()>& change) {
    // The order protects the change: the codes drive the game out of the battle, and the change
    // waits until the title shows "start". Made earlier, it could be overwritten by a save of the
    // game that still runs. Code 2 then makes the next start report the repair.
    Write("account/" + uid + "/login_code/1", "1060");
    Write("account/" + uid + "/server_status/1", "1");
    Read(Localize::Get(E_Localize::MoveTitleByAdmin));
    WaitUntil([&] { return IsUp<ScTitlePresenter>() && Shows("start"); });
    change();
    Write("account/" + uid + "/login_code/1", "2");
    Tap("start");
    Read(Localize::Get(E_Localize::RepairUserData));
    Starts::WaitForBattle(*this);
  }
  static std::string Uid() { return App::Platform().Account->CurrentUser()->Id; }
};
}  // namespace

TEST(Operator, RepairsTheSaveOfSomebodyWhoPlaysAndWhoeverIsBannedReadsIt) {
  OperatedGame game(Starts::LateBattle);
  const std::string uid = game.Uid();
  game.ChangeSave(uid, [&] { game.Write("1/userinfo/" + uid + "/UserData/FreeGem", "54321"); });
  EXPECT_EQ(game.User().FreeGem(), 54321);

  game.Write("account/" + uid + "/login_code/1", "99");
  game.Restart({}, Starts::Title);
  std::filesystem::remove(MasterLoader::PathOf(TypeName<LocalizeMaster>()));  // as on a disk without room for it
  // Without this the texts could still come from the table in memory, and the missing file would
  // go unnoticed.
  MasterLoader::ClearCacheAll();
  game.TapAndGo("start");
  game.Read(Localize::Get("SYSTEM_ERROR_NETWORK_CODE_99"));
}

TEST(Operator, GivesWhoCannotGetAtTheirAccountTheOldSaveInANewOne) {
  OperatedGame game(Starts::LateBattle);
  // Read before the device changes, since afterwards the game knows the new account.
  const std::string old = game.Uid(), oldOpenId = game.User().Saved().OpenId;
  const int32_t gems = game.User().FreeGem(), stage = game.User().BestRecordStageTotal();
  game.PutAway();
  game.TakeDevice("new");
  game.Restart({}, [](Driver& title) {
    Starts::Title(title);
    Starts::SignUp(title, "Again");
    Starts::WaitForBattle(title);
  });
  const std::string uid = game.Uid();
  game.ChangeSave(uid, [&] { game.Write("1/userinfo/" + uid, game.Ask("GET", "1/userinfo/" + old)); });
  EXPECT_EQ(game.User().FreeGem(), gems);
  EXPECT_EQ(game.User().BestRecordStageTotal(), stage);
  // The copied save brings gems and stages, but the new account keeps its own name and does not
  // take over the old OpenId.
  EXPECT_EQ(game.User().NickName(), "Again");
  EXPECT_NE(game.User().Saved().OpenId, oldOpenId);
}
