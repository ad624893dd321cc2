/*
 * Plays the whole sample game on an engine, mostly without a display, and checks it as a player
 * would notice it. The fixture opens the world, Play lets game time pass, and Touch taps interface
 * nodes by name; windows get 0.4 seconds to open or close before the next step. Some tests open
 * the world again on the same home folder to see what was kept, or with a cloud whose server is
 * real or talks nonsense. Any warning left at the end fails a test.
 */
#include "sample/SampleWorld.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/MessagePack.h"
#include "engine/net/HttpRequest.h"
#include "engine/net/LocalServer.h"
#include "engine/runtime/Engine.h"
#include "engine/ui/input/Keys.h"
#include "engine/ui/input/Pointer.h"
#include "framework/GameServices.h"
#include "framework/master/MasterListEntry.h"
#include "framework/master/MasterLoader.h"
#include "framework/popup/PopupManager.h"
#include "framework/save/TemporaryHome.h"
#include "sample/SampleCloud.h"
#include "sample/battle/Arena.h"
#include "sample/battle/Campaign.h"
#include "sample/hud/SkillButton.h"
#include "sample/saves/Belongings.h"
#include "sample/saves/VolumeSaveData.h"
#include "services/Services.h"

/// The sample world without a display, from its start on.
struct SampleWorldTest : testing::Test {
  // Declared first so that it outlives the engine, which may still use its files while closing.
  TemporaryHome home;
  std::vector<std::string> complaints;
  LogListener listener{[this](LogLevel level, std::string_view text) {
    if (level >= LogLevel::Warning) complaints.emplace_back(text);
  }};
  std::optional<Engine> engine;

  SampleWorldTest() { Open({.Headless = true, .Seed = 1, .Size = {1080, 1920}}); }
  // The engine is closed before the complaints are compared, so warnings given while closing count
  // too.
  ~SampleWorldTest() override {
    engine.reset();
    GameServices::Set(nullptr);
    EXPECT_EQ(complaints, std::vector<std::string>{});
  }

  /// Starts the app, also anew.
  void Open(const Options& options) {
    engine.reset();
    engine.emplace(options);
    SampleWorld::Open();
    Play(0.5);
  }
  void Play(double seconds) { engine->Play(seconds); }
  /// Touches an interface node, in its middle or at another part of its height.
  static void Touch(const char* name, float height = 0.5f) {
    const Handle<Node> node = Scenes::Find(name);
    const Rect area = Box::Of(*node)->Area();
    Pointer::Tap(Vec2(node->ToWorld(Vec3(area.Min + area.Size * Vec2(0.5f, height), 0))));
  }
  static bool IsWindowOpen() { return SampleWorld::Popups().IsPopup(); }
};

TEST_F(SampleWorldTest, BothSidesLoseFiguresAndWavesComeAnew) {
  int fallen[2] = {0, 0};
  const auto count = [&](Handle<Fighter> fighter) {
    // The handle is captured by value, since the parameter is gone by the time the fighter falls.
    fighter->OnFall().Subscribe(fighter.get(), [&, fighter] { ++fallen[int(fighter->GetSide())]; });
  };
  for (auto& hero : Arena::Current().Fighters(Side::Heroes)) count(hero);
  // The loop above covers heroes already standing, and this covers whoever enters later. The event
  // for the first entry keeps a fighter from being counted twice when it comes back.
  Arena::Current().OnFirstEnter().Subscribe(&Arena::Current(), count);
  Play(60);
  EXPECT_GT(fallen[int(Side::Heroes)], 0);
  EXPECT_GT(fallen[int(Side::Monsters)], 45);  // more than one wave has
}

TEST_F(SampleWorldTest, TheSquadMovesOnOnlyWhenItsWaveHasFallen) {
  std::vector<size_t> standing;
  // Notes how many monsters stand at the moment the stage changes, which has to be none.
  auto watch = Campaign::Current().Stage().Subscribe(
      &Arena::Current(), [&](int32_t) { standing.push_back(Arena::Current().Fighters(Side::Monsters).size()); });
  standing.clear();  // the first wave is under way
  Play(600);
  // The lambda writes to a local list, while the stage lives on until the fixture closes the
  // engine.
  watch.Dispose();
  ASSERT_GE(standing.size(), 9u);  // no straggler holds it up
  EXPECT_EQ(standing, std::vector<size_t>(standing.size(), 0));
}

TEST_F(SampleWorldTest, TheWindowOpensAndClosesByTouches) {
  // Three ways to close: the window's own button, a touch beside the window, and Escape.
  const std::pair<const char*, std::function<void()>> ways[] = {{"quest", [] { Touch("close"); }},
                                                                {"shop", [] { Touch("outside", 0.98f); }},
                                                                {"heroes", [] { Keys::Down("Escape"); }}};
  for (auto& [button, close] : ways) {
    Touch(button);
    Play(0.4);
    EXPECT_TRUE(IsWindowOpen()) << button;
    close();
    Play(0.4);
    EXPECT_FALSE(IsWindowOpen()) << button;
  }
}

TEST_F(SampleWorldTest, WhatThePlayerHasAndWantsOutlivesTheApp) {
  // Copied, because the belongings are made anew when the app opens again.
  const int64_t coins = Belongings::Current().Coins;
  const int32_t level = Belongings::Current().BladeLevel;
  Touch("quest");
  Play(0.4);
  Touch("upgrade");
  Play(0.4);
  Touch("close");
  Play(0.4);
  Touch("options");
  Play(0.4);
  // A touch in the middle of the slider sets it to half, which is the 0.5 expected after the
  // restart.
  Touch("music");
  Touch("outside", 0.98f);
  Play(0.4);
  EXPECT_FALSE(IsWindowOpen());

  Open({.Headless = true, .Seed = 1, .Size = {1080, 1920}});
  EXPECT_EQ(Belongings::Current().BladeLevel, level + 1);
  EXPECT_LT(Belongings::Current().Coins, coins);
  EXPECT_NEAR(VolumeSaveData::Load()->Music, 0.5f, 0.01f);
}

TEST_F(SampleWorldTest, EachSaveIsCopiedToTheServerThatItPlaysOn) {
  auto playOn = [&](const std::string& address) {
    engine.reset();
    // Not through Open, which would start the world without this cloud.
    engine.emplace(Options{.Headless = true, .Seed = 1});
    auto cloud = New<SampleCloud>(address);
    SampleWorld::Open(cloud);
    Play(2);
    Belongings::Current().Gems.Set(77);
    Belongings::Current().Save();
    // Gives the copy time to reach the server after the save.
    Play(1);
  };
  playOn("");
  auto account = Files::Read(Files::HomeFolder() + "/platform/keychain/secrets");
  EXPECT_TRUE(account);
  Services server({.DataFolder = Files::HomeFolder() + "/elsewhere", .OperatorKey = "operator"});
  // The same home folder now meets another server. The account kept for play at home must not be
  // overwritten by the one made there.
  playOn(server.Address());
  EXPECT_TRUE(Files::Read(Files::HomeFolder() + "/platform/keychain/secrets") == account);  // still good at home

  std::string copies;
  ::Run([&]() -> Task<> {
    auto answer = co_await HttpRequest{.Url = server.Address() + "/db/1/userinfo.json?auth=operator"}.SendAsync();
    copies = answer->Body;
  }).Forget();
  // The answer arrives only while frames run, and the coroutine writes into copies, which is still
  // alive then.
  Play(1);
  EXPECT_NE(copies.find("\"Gems\":77"), std::string::npos) << copies;
}

TEST_F(SampleWorldTest, TheLastGoodTablesServeWhereTheServerSendsNonsense) {
  const std::string path = MasterLoader::PathOf("LocalizeMaster");
  // The start in the fixture has already left a good table here; it is the one that must survive.
  const auto good = Files::Read(path);
  ASSERT_TRUE(good);
  auto newer = New<MasterListEntry>();
  newer->Md5 = std::string(32, '0');
  // The list is keyed by the file name alone, so the folder is cut off.
  const Map<std::string, Ref<MasterListEntry>> entries{{path.substr(path.rfind('/') + 1), newer}};

  // In the first round the list itself can't be read. In the second it can, and it announces a
  // newer table, but the table's content is nonsense.
  for (const std::string& list : {std::string("<html>Log in!</html>"), MessagePack::Write(entries)}) {
    LocalServer server([&](auto& visit) {
      visit.Answer("200 OK", visit.Request.contains(MasterListEntry::FileName) ? list : "<html>Log in!</html>");
    });
    engine.reset();
    engine.emplace(Options{.Headless = true, .Seed = 1, .Size = {1080, 1920}});
    // Url() ends with a slash, which is cut off here.
    SampleWorld::Open(New<SampleCloud>(server.Url().substr(0, server.Url().size() - 1)));
    Play(2);
    EXPECT_EQ(Files::Read(path), good);
    Touch("quest");
    Play(0.4);
    EXPECT_TRUE(IsWindowOpen()) << "the game goes on";
    // Complaints are wanted here. Taking them out also empties the list, which the fixture expects
    // to find empty at the end.
    EXPECT_FALSE(std::exchange(complaints, {}).empty());
    // Closed within the round, because the server ends with it and the engine would outlive it.
    engine.reset();
  }
}

/// Each window as a player sees it. PICTURES=folder keeps the pictures, to look at, also those of a large screen.
TEST_F(SampleWorldTest, EveryPageOfTheWindowsCanBeDrawn) {
  const char* folder = std::getenv("PICTURES");
  for (Int2 size : {Int2{720, 1280}, Int2{1080, 1920}}) {
    // Without a folder the small size is enough to show that drawing works; the large one is only
    // for looking at.
    if (size.x > 720 && !folder) break;
    Open({.Seed = 1, .Screenshot = "unused.png", .Size = size});
    Play(3);
    const auto picture = [&](const std::string& name) {
      Play(1);
      if (folder) EXPECT_TRUE(RenderWorld::Capture().Save(Format("{0}/sample-{1}-{2}.png", folder, size.x, name)));
    };
    picture("battle");
    Touch("quest");
    for (auto page : {"materials", "smiths", "story", "offers"}) {
      Play(0.4);
      Touch((std::string(page) + "Tab").c_str());
      picture(page);
    }
    Touch("close");
    Play(0.4);
    Touch("options");
    picture("options");
  }
}

TEST_F(SampleWorldTest, ASkillNeedsTimeBeforeItCanBeCastAgain) {
  const auto fire = Scenes::Find("fire")->Get<SkillButton>();
  // Otherwise the squad might cast the skill by itself and spoil the times below.
  Touch("auto");  // from now on the player casts
  Play(12);
  EXPECT_TRUE(fire->IsReady());
  Touch("fire");
  Play(1);
  EXPECT_FALSE(fire->IsReady());
  // Ten seconds after the cast in all, so the skill needs more than 1 and at most 10 seconds.
  Play(9);
  EXPECT_TRUE(fire->IsReady());
}

/// Where everybody stands after a while, and how they fare.
std::vector<Vec4> BattleOf(Options options) {
  // Each battle gets a home and an engine of its own, so nothing saved by one run can change the
  // next.
  TemporaryHome home;
  Engine engine(options);
  SampleWorld::Open();
  engine.Play(25);
  std::vector<Vec4> state;
  for (Side side : {Side::Heroes, Side::Monsters}) {
    for (auto& fighter : Arena::Current().Fighters(side)) {
      // Position and health share one vector, so comparing two lists compares both, to the last
      // bit of rounding.
      state.emplace_back(fighter->GetNode().Position(), float(fighter->Health()));
    }
  }
  GameServices::Set(nullptr);
  return state;
}

TEST(SampleWorld, TheSameSeedGivesTheSameBattleDrawnOrNot) {
  const auto headless = BattleOf({.Headless = true, .Seed = 5});
  // Makes sure that there are fighters to compare, since two empty lists would be equal as well.
  EXPECT_GT(headless.size(), 5u);
  // The size differs along with the drawing, so neither may touch the course of the battle.
  EXPECT_EQ(BattleOf({.Seed = 5, .Screenshot = "unused.png", .Size = {90, 160}}), headless);
  EXPECT_NE(BattleOf({.Headless = true, .Seed = 6}), headless);
}
