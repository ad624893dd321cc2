/*
 * Plays on while the disk has no room and checks that the player hears of it, can go on, and keeps
 * what was gained. Two gains of 1000 gems fall into the scope of FullDisk, and a save after that
 * scope has to hold both.
 */
#include "FullDisk.h"

#include "Folder.h"
#include "app/flow/BattleGame.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "services/ServerProgram.h"

TEST(FullDisk, ThePlayerIsToldPlaysOnAndTheNextSaveWithRoomHoldsEverything) {
  Folder folder;
  ServerProgram server(folder / "data");
  BattleGame game(Starts::FirstWorldBattle, server.Address());
  Starts::SkipStory(game);
  const int32_t saved = RepositoryStoreLocal::Load()->UserData->FreeGem;
  const std::string told = Localize::Get("SYSTEM_ERROR_DEVICE_FULL");
  {
    FullDisk full(0);
    game.User().AddGem(1000, false);
    game.Await(game.Battle().SaveInPassing());
    game.WaitUntil([&] { return game.Shows(told); }, 10, "the message");
    // The message stays open for these 130 seconds, so had one been queued for each minute, the
    // next would show after the tap.
    game.Wait(130);
    game.Tap("ok");
    game.Wait(1);
    EXPECT_FALSE(game.Shows(told)) << "one for each minute";
    Starts::SkipStory(game);  // one may have waited for the message to go
    game.Tap("shopTab");
    game.Tap("gearCard[0]");
    game.WaitUntil([&] { return game.Shows("rewardPanel"); }, 10, "the chest");
    game.DismissUntilIdle();
    EXPECT_FALSE(game.Shows(told));
    // The title meets the full disk too, so its message has to be tapped away before start can be
    // reached.
    game.Restart({}, [&](Driver& title) {
      Starts::Title(title);
      title.WaitUntil([&] { return title.Shows(told); }, 10, "the message");
      title.Tap("ok");
      title.WaitUntil([&] { return title.Shows("start"); }, 10, "the title");
      title.TapAndGo("start");
      Starts::WaitForBattle(title);
    });
    EXPECT_EQ(game.User().FreeGem(), saved + 1000);  // from the cloud
    game.User().AddGem(1000, false);
    game.Wait(61);
    game.Await(game.Battle().SaveInPassing());
    game.WaitUntil([&] { return game.Shows(told); }, 10, "the message");
  }
  game.Await(game.Battle().SaveInPassing());
  game.Wait(130);
  EXPECT_FALSE(game.Shows(told));
  game.Restart({}, Starts::FirstWorldBattle);
  EXPECT_EQ(game.User().FreeGem(), saved + 2000);
  // Without its first letter the pattern fits both "Can't" and "can't"; an error of another kind
  // fails.
  for (auto& error : game.TakeErrors()) EXPECT_TRUE(error.contains("an't")) << error;
}
