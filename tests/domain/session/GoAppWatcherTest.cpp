/*
 * Takes the watcher through idle time, a tap, a pause and the end of the app, and records its
 * events in one string, so that their order and number are checked together. Time passes in
 * player.Play, or in engine.Run in the last test, which sets up the engine and the services itself
 * instead of using a Player.
 */
#include <gmock/gmock.h>

#include "base/device/OptionSaveData.h"
#include "base/time/NTP.h"
#include "domain/Player.h"
#include "domain/session/GoAppWatcher.h"
#include "domain/userdata/log/RepositoryLogStore.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/runtime/Engine.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/input/Pointer.h"
#include "framework/config/Config.h"
#include "framework/save/SaveDataManager.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

struct GoAppWatcherTest : testing::Test {
  Player player;
  Handle<GoAppWatcher> watcher = App::Watcher();
  std::string events;
  const double limit = GlobalConfigMaster::GetInt(E_GlobalConfig::ScreenSaverTime);

  GoAppWatcherTest() {
    _listening.Add(watcher->OnRestMode().Subscribe([this] { events += "rest "; }));
    _listening.Add(watcher->OnTouch().Subscribe([this] { events += "touch "; }));
    _listening.Add(watcher->OnAppPause().Subscribe([this] { events += "pause "; }));
    _listening.Add(watcher->OnAppResume().Subscribe([this] { events += "resume "; }));
  }

private:
  // Declared last and therefore destroyed first: the callbacks write to events and must end before
  // it does.
  Subscriptions _listening;
};

TEST_F(GoAppWatcherTest, RestsOnceUntilATouchAndNeverAgainstTheOption) {
  // Exactly the limit isn't enough; the rest begins after it.
  player.Play(limit);
  EXPECT_EQ(events, "");
  player.Play(10);
  EXPECT_TRUE(watcher->IsRestMode());
  Pointer::Tap({10, 10});
  // The tap takes effect in the frames that follow it.
  player.Play(0.1);
  EXPECT_FALSE(watcher->IsRestMode());

  OptionSaveData::Instance()->IsIgnoreSleep = true;
  player.Play(limit + 10);
  EXPECT_EQ(events, "rest touch ");
}

TEST_F(GoAppWatcherTest, APauseEndsTheRestAndWritesTheLogAndAReturnAsksForTheTime) {
  player.Play(limit + 2);
  New<UserLogUseCase>()->Log(E_LogEvent::SaveByManual);
  Scenes::Pause(true);
  EXPECT_EQ(RepositoryLogStore::Load()->Simple.Count(), 1);
  // Idle time doesn't count during a pause, or a second rest would stand among the events.
  player.Play(limit + 2);
  EXPECT_FALSE(watcher->IsRestMode());

  Scenes::Pause(false);
  EXPECT_EQ(events, "rest pause resume ");
  // From the return on, the time is invalid until a new one has been fetched, here within a
  // second.
  EXPECT_FALSE(App::Ntp()->IsValid());
  player.Play(1);
  EXPECT_TRUE(App::Ntp()->IsValid());
}

TEST(GoAppWatcher, TheEndOfTheAppIsAPauseFirst) {
  std::string events;
  // events is declared before the engine because the callbacks hold a reference to it until the
  // end.
  Engine engine(Options{.Headless = true, .Seconds = 0.1});
  // A pause writes the log, so the crypto settings and the log repository have to be in place
  // before the engine runs.
  SaveDataManager::SetCrypto(Config::Instance()->SaveDataCryptoKeyLive, Config::Instance()->DefaultCryptoOption);
  App::Services().Ntp = New<NTP>();
  App::Services().LogRepository = New<UserLogRepository>();
  auto watcher = Node::Create("GoAppWatcher")->Add<GoAppWatcher>();
  watcher->OnAppPause().Subscribe(watcher.get(), [&] { events += "pause "; });
  watcher->OnAppQuit().Subscribe(watcher.get(), [&] { events += "quit"; });
  EXPECT_TRUE(engine.Run());
  EXPECT_EQ(events, "pause quit");
  App::Close();
}
