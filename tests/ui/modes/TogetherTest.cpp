/*
 * Lets several games, each in its own process, play against one server. A test at the end starts
 * the server and calls PlayTogether, which spawns this same program once for each nick; the
 * disabled test then runs in each child and picks the part to play by that nick. The children get
 * server, nick and news folder through the environment. They keep their order by Tell and Hear,
 * which write and await files in that folder. A file named "failed" ends the waiting of all the
 * others, so a new step has to be told before anybody can get past hearing it.
 */
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>
#include "Folder.h"
#include "app/title/ScTitlePresenter.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/raid/DB_RaidBattleUseCase.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/ranking/DB_PvpScoreUseCase.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/data/social/DataChat.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "domain/userdata/recovery/UserRecoveryRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/data/Files.h"
#include "engine/runtime/Engine.h"
#include "framework/scene/SceneManager.h"
#include "master/config/ContentsControlMaster.h"
#include "master/define/E_Localize.h"
#include "master/define/E_Mission.h"
#include "master/define/StageEnums.h"
#include "master/mode/RaidMaster.h"
#include "services/ServerProgram.h"
#include "services/ServicesFixture.h"
#include "ui/main/side/SideMenu.h"
#include "ui/modes/ModeGame.h"
#include "ui/modes/league/LeagueWeek.h"
namespace {
// An unset variable gives a null pointer, from which no std::string may be built, so it becomes an
// empty one.
std::string TogetherSetting(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

/// One of several games, each in a process of its own. They tell each other how far they are by files.
template <class Game>
class OneOfSeveral : public Game {
public:
  using Game::Game;
  // Also runs when Hear or Linger has thrown. That exception is still on its way to the test
  // framework and not yet counted as a failure, so it is asked for separately.
  ~OneOfSeveral() {
    if (testing::Test::HasFailure() || std::uncaught_exceptions() > 0) Tell("failed");
  }

  static void Tell(const std::string& news, const std::string& text = "yes") {
    // Written under another name and then renamed, so that a listener who sees the file finds its
    // whole text. The stream is a temporary and is closed before the rename.
    std::ofstream(PathOf(news) + "~") << text;
    std::filesystem::rename(PathOf(news) + "~", PathOf(news));
  }
  /// The game stands still meanwhile, so that nothing depends on how slow the others are.
  static std::string Hear(const std::string& news) {
    // The news is looked for before the failure, so what was already told is still heard. Files
    // stay where they are: several games can hear the same news, and a name can't be used for a
    // second round.
    for (; !std::filesystem::exists(PathOf(news)); std::this_thread::sleep_for(std::chrono::milliseconds(10))) {
      if (std::filesystem::exists(PathOf("failed"))) throw std::runtime_error("no " + news);
    }
    std::string text;
    // Reads up to the first blank. That is enough for a room id, an account or "in", but a text of
    // several words would be cut.
    std::ifstream(PathOf(news)) >> text;
    return text;
  }
  /// For what only the server still has to do. Plays no faster than the clock on the wall, by which that goes.
  void Linger(const std::function<bool()>& condition, const std::string& what) {
    // Gives up after five minutes of real time, on a clock that skipping time in the game doesn't
    // move. The condition comes first, so one that already holds costs no step.
    for (auto end = std::chrono::steady_clock::now() + std::chrono::minutes(5); !condition();
         this->Wait(Engine::StepSeconds)) {
      if (std::chrono::steady_clock::now() > end || std::filesystem::exists(PathOf("failed")))
        throw std::runtime_error("no " + what);
      std::this_thread::sleep_for(std::chrono::milliseconds(16));
    }
  }

private:
  // PlayTogether makes the folder and sets the variable before it starts the games, so all of them
  // share one.
  static std::string PathOf(const std::string& news) { return TogetherSetting("TOGETHER_FOLDER") + "/" + news; }
};

class Comrade : public OneOfSeveral<ModeGame> {
public:
  Comrade() : OneOfSeveral(TogetherSetting("TOGETHER_SERVER"), TogetherSetting("TOGETHER_NICK")) {}

  /// For what the server works out every few seconds.
  void AskUntil(const std::function<bool()>& question, const std::string& what) {
    Linger(
        [&] {
          if (question()) return true;
          // Each question may be a request to the server, so after a "no" it rests a quarter of a
          // second instead of asking at every step.
          std::this_thread::sleep_for(std::chrono::milliseconds(250));
          return false;
        },
        what);
  }

  /// Answers the id of the room.
  std::string OpenRoomList() {
    // Stands still until the owner has created the room.
    const std::string room = Hear("room");
    Calm();
    Tap("raid/button");
    return room;
  }
  // Either the raid's panel or a message with "ok" ends the wait, as a refusal is a valid answer
  // too. Which one it was is taken from the raid manager, not from the window. The button is
  // "join" beside a typed id and "yes" after a press on a listed room.
  bool Join(const std::string& button = "join") {
    Tap(button);
    Linger([this] { return Shows("raidPanel") || Shows("ok"); }, "answer to the entry");
    Wait(1);
    return App::Raid()->IsRaidEntered();
  }
};

/// Opens the raid, fights once, and vanishes.
void PlayTheOwner(Comrade& game) {
  game.CreateRaid();
  Comrade::Tell("room", App::Raid()->CurrentRoomInfo()->RoomId());
  // Both rivals must have had their answer before the fourth member is looked for.
  for (const char* news : {"Dan-place", "Eve-place"}) Comrade::Hear(news);
  // Counted from zero: Ann, Bob, Cid, and whichever of Dan and Eve got in.
  game.Linger([&] { return game.Shows("members/member[3]"); }, "fourth member");
  game.Type("raidPanel/message", "Forward");
  game.Tap("raidPanel/send");
  Comrade::Tell("Ann-spoke");
  game.FightInRaid("stage[0]");
  Comrade::Tell("Ann-fought");
  // Leaves without running destructors, so the game has no chance to say goodbye to the server.
  // The test framework doesn't finish either, so the exit code is worked out here, and
  // PlayTogether tells the others if it is a failure.
  _exit(testing::Test::HasFailure() ? 1 : 0);
}

void AskForTheLastPlace(Comrade& game, const std::string& nick, const std::string& rival) {
  game.Type("roomId", game.OpenRoomList());
  // With Ann, Bob and Cid inside, one place of four is left. Hearing that the rival is ready as
  // well brings the two requests close together.
  Comrade::Hear("Bob-in");
  Comrade::Hear("Cid-in");
  Comrade::Tell(nick + "-ready");
  Comrade::Hear(rival + "-ready");
  // Read before the request. Whoever gets in has one point less and one join counted, and whoever
  // is refused keeps both numbers.
  const int32_t points = ModeGame::Points(E_RecoveryType::Raid);
  const bool isIn = game.Join();
  // As they are stored: the server may set back the clock of a game that has run faster than it.
  EXPECT_EQ(App::Repository()->Recovery()->Get(E_RecoveryType::Raid)->CurrentPoint, points - (isIn ? 1 : 0));
  EXPECT_EQ(ModeGame::Counted(E_Mission::RaidJoin), isIn ? 1 : 0);
  Comrade::Tell(nick + "-place", isIn ? "in" : "out");
  // Exactly one may get in. If both were let in, or both refused, each would hear the wrong word
  // here.
  EXPECT_EQ(Comrade::Hear(rival + "-place"), isIn ? "out" : "in");
}

// Played by Bob and Cid at the same time. They part where the boss opens: Bob wounds it, Cid
// finishes it, and both must see the reward.
void FinishTheRaid(Comrade& game, const std::string& nick) {
  const std::string room = game.OpenRoomList();
  game.Linger([&] { return game.Shows("rooms/number"); }, "listed room");
  game.Wait(1);
  EXPECT_EQ(game.TextOf("rooms/number"), room);
  game.Tap("rooms/number");
  ASSERT_TRUE(game.Join("yes"));
  Comrade::Tell(nick + "-in");
  // The message is sent by then, so the wait that follows is for its way through the server alone.
  Comrade::Hear("Ann-spoke");
  game.Linger(
      [] { return bool(App::Raid()->Chat()->Messages().Find([](auto& line) { return line->Msg() == "Forward"; })); },
      "chat");
  const int32_t rubies = game.User().Ruby();

  // The four stages are shared out: Ann has 0, Bob 1 and 3, Cid 2. The boss stays locked until all
  // are done, so a changed share must still cover each of them.
  game.FightInRaid(nick == "Bob" ? "stage[1]" : "stage[2]");
  if (nick == "Bob") game.FightInRaid("stage[3]");
  Comrade::Tell(nick + "-fought");
  for (const char* news : {"Ann-fought", "Bob-fought", "Cid-fought"}) Comrade::Hear(news);
  game.Linger([&] { return !game.Shows("raidPanel/boss/lock"); }, "open boss");
  // Ann fought this stage and her process has ended, so her result has to come from the server.
  EXPECT_TRUE(game.Shows("stage[0]/done"));
  if (nick == "Bob") {  // who would leave nothing of the boss, if he fought
    // Start and result are reported directly, without a battle. A tenth of the boss's health is
    // taken, which Cid then sees as 90% left. The pause between them gives the fight a length on
    // the server's clock.
    game.Await(New<DB_RaidBattleUseCase>()->BattleStart(App::Raid()->CurrentRoomInfo()->RoomId(), 0));
    std::this_thread::sleep_for(std::chrono::seconds(3));
    game.Await(App::Raid()->BattleResult(0, false, App::Raid()->CurrentRoomInfo()->Master()->BossHp / 10, 0));
    Comrade::Tell("wounded");
    Comrade::Hear("cleared");
  } else {
    Comrade::Hear("wounded");
    game.Linger([&] { return game.TextOf("raidPanel/boss/share") == "90%"; }, "wounded boss");
    // One fight may not be enough to clear the boss, so Cid goes in again until the room counts as
    // cleared.
    while (!App::Raid()->CurrentRoomInfo()->IsClear()) {
      // A fight adds two entries, so with 6 before it the loop waits for 8. Without that, the next
      // round could judge a state in which this fight is still missing.
      const int32_t logs = App::Raid()->GetEntryCount();
      game.Tap("raidPanel/boss");
      game.Tap("yes");
      game.WaitUntil([] { return ModeGame::IsIn(E_WorldType::Raid); }, 20, "the battle");
      std::this_thread::sleep_for(std::chrono::seconds(3));  // by the server's clock, no fight is over at once
      game.FightOut(E_WorldType::Raid, "raidPanel");
      game.Linger([=] { return App::Raid()->GetEntryCount() == logs + 2; }, "start and result of the own battle");
    }
    Comrade::Tell("cleared");
  }
  game.Linger([] { return App::Raid()->IsRewarded(); }, "reward");
  game.DismissUntil([&] { return game.Shows("myRank"); });
  // Bob took 10% and Cid the rest, so Cid comes first.
  EXPECT_EQ(game.TextOf("myRank"), nick == "Bob" ? "My rank: 2" : "My rank: 1");
  EXPECT_GT(game.User().Ruby(), rubies);
  game.Wait(1);
  game.Back();
  game.Back();
  game.Calm();
}

void PlayALeagueWeek(Comrade& game, const std::string& rival) {
  // Leaves the league and comes back, so that the panel is opened anew.
  auto reopen = [&] {
    game.Tap("battleTab");
    game.Calm();
    game.Tap("leagueTab");
    game.Calm();
  };
  auto database = App::Firebase()->Database();
  auto league = New<UserPvpUseCase>();
  // Outside the running week there is nothing to fight for, so the game moves on half an hour
  // first.
  if (!New<LeagueWeek>(game.Hero()->DataHero())->IsRunning()) game.Skip(TimeSpan::FromMinutes(30));
  game.Await(league->AutoUpload());  // as on the way to a boss: whoever has no opponent yet must still become one
  Comrade::Tell(game.GetOptions().Nick + "-published");
  // Each must be published before the draw is awaited, or one could be missing as the other's
  // opponent.
  Comrade::Hear(rival + "-published");
  game.AskUntil(
      [&] {
        // Looks for the nick within its quotation marks, so that a longer name containing it
        // doesn't count.
        return game.Await(database->ReadAsync(database->GetCollection("pvp_battle")))
            .Json()
            .contains('"' + rival + '"');
      },
      "draw with the rival");
  reopen();
  game.Tap(rival);
  game.Tap("difficulty[0]");
  game.FightOut(E_WorldType::League, "leaguePanel/opponent");
  game.AskUntil(
      [&] {
        auto mine = game.Await(New<DB_PvpScoreUseCase>()->GetPvpScoreTopRakingAsync())->myRank;
        // There may be no own rank yet, so the pointer is tested before the score.
        return mine && mine->Score > 0;
      },
      "rank");

  game.Calm();
  game.Tap("battleTab");
  // Seven days lead into the next week from whichever day the test runs on.
  game.Skip(TimeSpan::FromDays(7));
  game.Calm();
  // Taken before the tab is opened, since opening it pays for the week that has ended. The second
  // opening at the end must add nothing.
  const int32_t gems = game.User().Gem();
  game.Tap("leagueTab");
  game.Calm();
  const int32_t paid = game.User().Gem();
  EXPECT_GT(paid, gems);
  EXPECT_EQ(game.TextOf("me/score"), "0");
  reopen();
  EXPECT_EQ(game.User().Gem(), paid);
}

/// A device of the player who has two.
class AnnsDevice : public OneOfSeveral<BattleGame> {
public:
  // The two devices differ in where they start, while server and nick come from the environment as
  // for the others.
  explicit AnnsDevice(Step start)
      : OneOfSeveral(std::move(start), TogetherSetting("TOGETHER_SERVER"), TogetherSetting("TOGETHER_NICK")) {}

  static constexpr const char *Email = "ann@example.org", *Password = "her password";
  /// The other device needs a moment to hand over what it has.
  void LogIn() {
    Linger([] { return bool(App::Session()); }, "battle");
    Starts::WaitForBattle(*this);
  }
  /// From the main screen, whatever lies in front of it.
  void Open(const std::string& sideButton) {
    // Closes what lies in front, but with at most nine presses, so that a window that won't go
    // can't hold the test for ever.
    for (int presses = 0; presses < 9 && App::Popup()->IsPopup(); ++presses) {
      Back();
      Wait(1);
    }
    Ui().Side(sideButton).Click();
    Wait(1);
  }
  void Redeem() {
    Open("settings");
    Tap("coupon");
    // Must be the code that the test at the end writes into coupons.json.
    Type("code", "WELCOME1");
    Press("Return");
    Wait(1.5);
  }
  void OpenGift() {
    Open("gifts");
    Tap("mailbox/row");
    Wait(1);
  }
  void StepBack() {
    Linger([this] { return Shows(Localize::Get(E_Localize::DeviceDiffentToTitle)); }, "news of the other login");
    Tap("ok");
    WaitUntil([] {
      // The cast gives null while another scene is still current, so the wait covers the change of
      // scene as well as the start of the title.
      auto* title = dynamic_cast<ScTitlePresenter*>(SceneManager::CurrentScene().get());
      return title && title->IsStartAnimation();
    });
    Wait(1);
  }
};

// Coupon and gift have to agree with the data the last test gives the server. Together the three
// make 6121, the sum expected on both devices.
constexpr int32_t annsGems = 4321, couponGems = 1500, giftGems = 300;

// The phone earns everything first, loses the account to the tablet and then takes it back.
void PlayOnThePhone() {
  AnnsDevice game(Starts::FirstWorldBattle);
  Starts::SkipStory(game);
  for (auto& row : ContentsControlMaster::GetList()) game.User().AddStoryStamp(row->StoryStamp);  // none comes again
  game.User().Saved().FreeGem = annsGems;
  game.Open("settings");
  Starts::LinkAccount(game, AnnsDevice::Email, AnnsDevice::Password);
  game.Redeem();
  game.OpenGift();  // of which the cloud hears nothing before the tablet comes
  ASSERT_EQ(game.User().FreeGem(), annsGems + couponGems + giftGems);
  // Lets the tablet log in. If the assertion above fails, the function ends before this, and the
  // destructor tells the tablet to stop waiting.
  AnnsDevice::Tell("account", game.User().OpenId());
  game.StepBack();

  game.Hear("played");
  game.TapAndGo("start");
  game.Linger([&] { return game.Shows(Localize::Get(E_Localize::AskLatestDeviceDataLoad)); }, "word of the tablet");
  game.TapAndGo("ok");
  game.LogIn();
  game.OpenGift();
  // 6121 and the tablet's one gem make 6122. The phone's old state would give 6121, and a gift
  // paid twice at least 6422.
  EXPECT_EQ(game.User().FreeGem(), annsGems + couponGems + giftGems + 1);
}

void PlayOnTheTablet() {
  AnnsDevice game(Starts::Title);
  const std::string account = game.Hear("account");
  // Logging in here is what throws the phone out.
  game.TapAndGo("google");
  Starts::GiveAccount(game, AnnsDevice::Email, AnnsDevice::Password);
  game.LogIn();
  EXPECT_EQ(game.User().OpenId(), account);
  EXPECT_EQ(game.User().FreeGem(), annsGems + couponGems + giftGems) << "with what the phone hadn't sent yet";
  // The coupon was used on the phone, so the account must get the server's refusal on this device
  // too.
  game.Redeem();
  EXPECT_TRUE(game.Shows(Localize::Get("SYSTEM_ERROR_NETWORK_CODE_31")));
  game.OpenGift();
  game.User().Saved().FreeGem = game.User().FreeGem() + 1;  // tells this state from the phone's
  // Told before stepping back, because the tablet is sent to the title by the phone's login, and
  // the phone waits for this news.
  AnnsDevice::Tell("played");
  game.StepBack();
}

pid_t StartComrade(const std::string& nick) {
  // Set in this process and passed on with the copied environment, so it has to come before the
  // copy.
  setenv("TOGETHER_NICK", nick.c_str(), 1);
  // The link leads to the running program itself, so the child has the same tests whatever name or
  // folder it was started from.
  const std::string program = std::filesystem::read_symlink("/proc/self/exe").string();
  const char* arguments[] = {program.c_str(), "--gtest_also_run_disabled_tests",
                             "--gtest_filter=Together.DISABLED_OneOfThem", nullptr};
  std::vector<char*> settings;
  for (char** setting = environ; *setting; ++setting) {
    if (!std::string_view(*setting).starts_with("GTEST_")) settings.push_back(*setting);  // it is no shard of this run
  }
  // The list must end with a null pointer, as environ itself does.
  settings.push_back(nullptr);
  pid_t process = 0;
  EXPECT_EQ(posix_spawn(&process, program.c_str(), nullptr, nullptr, const_cast<char**>(arguments), settings.data()),
            0);
  return process;
}

void PlayTogether(const std::string& server, std::initializer_list<const char*> nicks) {
  Folder folder;
  std::filesystem::create_directory(folder / "news");
  // Both variables are set before the first game starts, as a child keeps the environment it was
  // given.
  setenv("TOGETHER_SERVER", server.c_str(), 1);
  setenv("TOGETHER_FOLDER", (folder / "news").c_str(), 1);

  std::vector<std::pair<std::string, pid_t>> games;
  for (const char* nick : nicks) games.emplace_back(nick, StartComrade(nick));
  // Asks all of them in turn without blocking, so a crash is noticed at once, whichever game it
  // hits. The folder with the news lives until the last one has ended.
  for (; !games.empty(); std::this_thread::sleep_for(std::chrono::milliseconds(50))) {
    std::erase_if(games, [](auto& game) {
      int status = -1;
      if (waitpid(game.second, &status, WNOHANG) == 0) return false;
      // The raw status is zero only for a normal exit with code 0, so an end by a signal counts as
      // a failure too.
      EXPECT_EQ(status, 0) << game.first;
      if (status != 0) Comrade::Tell("failed");  // one that has crashed can't say so, and the others would wait for it
      return true;
    });
  }
}
}  // namespace

/// What each process of the tests below runs.
TEST(Together, DISABLED_OneOfThem) {
  // Disabled, so that a plain run passes it by; StartComrade asks for it by name and allows
  // disabled tests.
  const std::string nick = TogetherSetting("TOGETHER_NICK");
  if (nick == "Phone") return PlayOnThePhone();
  if (nick == "Tablet") return PlayOnTheTablet();
  // Made after the two devices have gone their way, as creating it already starts a game, and they
  // bring their own.
  Comrade game;
  if (nick == "Ann") return PlayTheOwner(game);
  if (nick == "Dan" || nick == "Eve") return AskForTheLastPlace(game, nick, nick == "Dan" ? "Eve" : "Dan");
  // A fatal assertion leaves just the function it stands in. Without this wrapper the league would
  // be played after a failed raid.
  ASSERT_NO_FATAL_FAILURE(FinishTheRaid(game, nick));
  PlayALeagueWeek(game, nick == "Bob" ? "Cid" : "Bob");
}

TEST(Together, FiveGamesShareARaidAndALeagueWeekOnOneServer) {
  Folder folder;
  ServerProgram server(folder / "data");
  // Five games for four places, so that Dan and Eve have something to compete for.
  PlayTogether(server.Address(), {"Ann", "Bob", "Cid", "Dan", "Eve"});
}

TEST(Together, ALinkedAccountMovesBetweenTwoDevicesAndHasGiftAndCouponOnce) {
  ServicesFixture server;
  // Coupon and gift are in place before either game starts, so both devices find the same offer.
  // The amounts are those of couponGems and giftGems.
  ASSERT_TRUE(Files::Write(server.File("coupons.json"), R"({"WELCOME1":{"Gem":1500}})"));
  const char* gift = R"({"GiftId":"7","En":"Hello","StartDate":"2020/01/01 00:00:00","EndDate":"2099/01/01 00:00:00",
                         "RewardItems":[{"ItemType":"Gem","Count":300}]})";
  ASSERT_EQ(server.Operate("PUT", "/db/1/gift_all/hello.json", gift).Status, 200);
  PlayTogether(server.Address(), {"Phone", "Tablet"});
}
