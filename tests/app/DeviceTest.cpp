/*
 * Checks what the game does with its device: preferences on the disk, fonts, a scrolling input
 * field, and the lock that keeps two games from sharing one home folder. Tests that move the home
 * folder or change the farewell time put the old value back at the end, as these settings are
 * shared by the whole process.
 */
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <chrono>
#include <thread>
#include <utility>

#include "Folder.h"
#include "TestGame.h"
#include "app/start/Game.h"
#include "base/App.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/runtime/Engine.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/Text.h"
#include "framework/assets/FontAsset.h"
#include "framework/assets/IAssetLoader.h"
#include "framework/config/Config.h"
#include "framework/save/SaveDataManager.h"
#include "ui/settings/account/UserNameChangePopup.h"

TEST(OnTheDevice, APausePutsThePreferencesOnTheDisk) {
  TestGame game;
  // Opens the file anew on each call, so it sees what is stored and not what the running game has
  // in memory. A missing entry reads as 0.
  auto onDisk = [] { return Preferences(Files::HomeFolder() + "/preferences").GetInt("mark"); };
  SaveDataManager::Store().SetInt("mark", 7);
  EXPECT_EQ(onDisk(), 0);
  Scenes::Pause(true);
  EXPECT_EQ(onDisk(), 7);
}

TEST(OnTheDevice, FontsComeThroughTheLoader) {
  TestGame game;
  EXPECT_TRUE(game.Await(App::Loader()->LoadAsync<FontAsset>("Font/Kor")));
  EXPECT_FALSE(game.Await(App::Loader()->LoadAsync<FontAsset>("Font/None")));
}

TEST(OnTheDevice, ALongLineScrollsToItsCaretAndBack) {
  TestGame game;
  game.Open<UserNameChangePopup>("", true);
  // The limit is set to 0 so that the 60 letters typed below fit in.
  game.Find("nickname")->Get<InputField>()->SetLimit(0);
  auto left = [&] { return game.Find("nickname")->Child("text")->Position().x; };
  const float start = left();

  // A short name fits and must not move the text; the long one has to shift it left by more than
  // 500.
  game.Type("nickname", "Wanda");
  EXPECT_EQ(left(), start);
  game.Type("nickname", std::string(60, 'W'));
  EXPECT_LT(left(), start - 500);
  game.Press("Home");
  game.Wait(0.1);
  EXPECT_NEAR(left(), start, 0.1f);
}

TEST(OnTheDevice, ASecondGameOnTheSameServerDoesNotStart) {
  Folder folder;
  const std::string before = Files::HomeFolder();
  auto start = [&](const char* server) {
    // Set again before each start, so all of them begin from the same folder.
    Files::SetHomeFolder(folder / "home");
    Game::KeepApart(server);
  };
  // A start waits for an earlier game to end, as the next test shows; the short time keeps the
  // refused ones quick.
  const double usual = std::exchange(Engine::FarewellSeconds, 0.1);
  start("http://One");
  EXPECT_THROW(start("http://One"), std::runtime_error);
  EXPECT_THROW(start("http://one/"), std::runtime_error) << "in another spelling, all would seem lost";
  EXPECT_NO_THROW(start("http://two"));
  Engine::FarewellSeconds = usual;
  Files::SetHomeFolder(before);
}

TEST(OnTheDevice, AGameThatIsOpenedAgainWaitsUntilTheClosedOneHasEnded) {
  Folder folder;
  const std::string before = Files::HomeFolder();
  Files::SetHomeFolder(folder / "home");
  std::filesystem::create_directory(Files::HomeFolder());
  // `flock` belongs to the opened file and not to the process, so this descriptor can stand for
  // another game. The folder has to exist already, because `O_CREAT` makes just the file.
  const int closing = open((folder / "home/lock").c_str(), O_WRONLY | O_CREAT, 0600);
  ASSERT_EQ(flock(closing, LOCK_EX), 0);
  // Closing the descriptor frees the lock after 300 milliseconds. The thread is joined when it
  // goes out of scope, before `folder` is removed.
  std::jthread farewell([=] {
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    close(closing);
  });
  EXPECT_NO_THROW(Game::KeepApart(""));
  Files::SetHomeFolder(before);
}

TEST(OnTheDevice, AGameWithDamagedKeysDoesNotStart) {
  Folder folder;
  const std::string before = Files::HomeFolder();
  Files::SetHomeFolder(folder / "home");
  Config::Reload();
  // The JSON breaks off inside its first key, so the file is there but can't be parsed.
  ASSERT_TRUE(Files::Write(folder / "home/keys.json", R"({"SaveDataCry)"));
  EXPECT_THROW(Game("http://127.0.0.1:1"), std::exception);
  Files::SetHomeFolder(before);
}
