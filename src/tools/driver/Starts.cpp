/*
 * Brings the game to a known state for a driver, in one of two ways. The window and player starts
 * put services, tables and covers in place by hand, without the title. The game starts run the
 * real `Game` and tap through the title, up to the download scene; the battle starts build on them
 * and wait for the battle. What has to be undone is handed to `Driver::AtClose` along the way.
 */
#include "tools/driver/Starts.h"

#include "app/download/ScDownloadPresenter.h"
#include "app/flow/BattleFlow.h"
#include "app/start/AppServices.h"
#include "app/start/Game.h"
#include "app/start/RuleWindows.h"
#include "app/title/ScTitlePresenter.h"
#include "base/device/OptionSaveData.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleManager.h"
#include "domain/session/AppDomain.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/data/Files.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/widgets/InputField.h"
#include "framework/GameServices.h"
#include "framework/assets/ResourcesAssetLoader.h"
#include "framework/fader/ScreenFader.h"
#include "framework/input/DefaultInputBlocker.h"
#include "framework/scene/SceneManager.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "master/text/TipMaster.h"
#include "tools/driver/Driver.h"
#include "tools/driver/PlayerSetUp.h"
#include "tools/players/SamplePlayers.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"

namespace {
/// As much of a game as windows need to show their words.
class TextServices : public GameServices {
public:
  std::string Text(std::string_view key, std::string_view absent) const override {
    return Localize::Get(std::string(key), absent);
  }
  // The key is ignored: tip 1 stands for every one, so the words are the same in each run.
  std::string Tip(std::string_view) const override { return Localize::GetDesc(TipMaster::Get(1)); }
};

// The prefab must carry a `T`: the callers store the result without a check.
template <class T>
Handle<T> KeepOnScreen(const std::string& prefab) {
  return Prefab::Load("Prefab/" + prefab)->CopyTo(Scenes::Permanent()->Top())->Get<T>();
}

// A "Master" folder that is already there stays in use.
void UseTables() {
  if (!Files::Exists(Files::DataFolder() + "/Master")) TemporaryHome::UseBuiltTables();
}

void AddCovers() {
  App::Services().InputBlocker = KeepOnScreen<DefaultInputBlocker>("DefaultInputBlocker");
  App::Services().ScreenFader = KeepOnScreen<ScreenFader>("ScreenFader");
}

// Closing is registered before the domain opens, so it is in place even if the opening throws. The
// player has to be in the repository before going online, and the session is opened last, from
// what is stored.
void StartWithPlayer(Driver& driver, E_SamplePlayer player) {
  UseTables();
  driver.AtClose(App::CloseDomain);
  driver.Await(PlayerSetUp::OpenDomainAsync(driver.Server()));
  GameServices::Set(New<AppServices>());
  IRuleWindows::Set(New<RuleWindows>());
  AddCovers();

  // A save with user data wins over `player`, and its language stays as it was. Only a device
  // without one gets the driver's language and the sample.
  if (auto save = RepositoryStoreLocal::Load(); save->UserData) {
    App::Repository()->Set(save);
  } else {
    OptionSaveData::Instance()->LanguageIndex = int32_t(driver.GetOptions().Language);
    OptionSaveData::Instance()->Save();
    SamplePlayers::Make(player);
  }
  driver.Await(PlayerSetUp::GoOnlineAsync());
  driver.AtClose([session = driver.Await(PlayerSetUp::OpenSessionAsync())] {});  // which owns it until then
}

// The cast gives null while another scene is current, so the wait goes on until the download scene
// has taken over.
void WaitForDownloadScene(Driver& driver) {
  driver.WaitUntil([] { return dynamic_cast<ScDownloadPresenter*>(SceneManager::CurrentScene().get()); }, 60,
                   "the download scene");
}

// Where the title shows "start", the device has a player already and `player` has no effect.
// Otherwise the sign-up makes a new one, which needs `Become` only if another sample is wanted.
void StartGame(Driver& driver, E_SamplePlayer player) {
  Starts::Title(driver);
  if (driver.Shows("start")) {
    driver.TapAndGo("start");
    return WaitForDownloadScene(driver);
  }
  Starts::SignUp(driver, driver.GetOptions().Nick);
  if (player != E_SamplePlayer::New) Starts::Become(player);
}
}  // namespace

// The account is copied, not referenced, because `Make` fills the repository with the sample's
// data. The user is then fetched again, and gets back the id, server and name with which it signed
// up. Saving comes last, so that these are stored too.
void Starts::Become(E_SamplePlayer player) {
  const UserDataEntity account = *App::Repository()->User()->Get();
  SamplePlayers::Make(player);
  auto& user = *App::Repository()->User()->Get();
  user.OpenId = account.OpenId;
  user.Server = account.Server;
  user.Nickname = account.Nickname;  // the server lets nobody speak under another name
  New<RepositoryStoreLocal>()->UpdateWithSave();
}

void Starts::Windows(Driver& driver) {
  UseTables();
  GameServices::Set(New<TextServices>());
  driver.AtClose(App::CloseDomain);
  // Both loaders are the same object. They must be set before the popups are initialized, which
  // load through `App::Loader`.
  App::Services().Loader = App::Services().BuiltinLoader = New<ResourcesAssetLoader>();
  App::Services().Popup = New<PopupManager>();
  driver.Await(App::Popup()->InitailzeAsync(App::Loader()));
  // Set for this run only: unlike the other starts, this one doesn't save it.
  OptionSaveData::Instance()->LanguageIndex = int32_t(driver.GetOptions().Language);
  AddCovers();
}

// The game has to exist before the first wait, since it is what brings up the popups. The settings
// of a first opening are written only where the store has no "FirstOpen", so a restart keeps its
// own.
void Starts::Title(Driver& driver) {
  driver.AtClose([game = std::make_shared<Game>(driver.Server())] {});  // which owns it until then
  driver.WaitUntil([] { return bool(App::Popup()); }, 5, "the start");
  if (!SaveDataManager::Store().Has("FirstOpen")) {  // in the run's language, not in this machine's
    SaveDataManager::Store().SetInt("FirstOpen", 1);
    SaveDataManager::Store().SetInt("TermOfService", 1);
    OptionSaveData::Instance()->LanguageIndex = int32_t(driver.GetOptions().Language);
    OptionSaveData::Instance()->Save();
    OptionSaveData::Instance()->ApplyLanguage();
  }
  driver.WaitUntil(
      [] {
        // Either ends the wait: any open popup, whatever the scene, or the title once its start
        // animation is on. `title` is null as long as another scene is current.
        auto* title = dynamic_cast<ScTitlePresenter*>(SceneManager::CurrentScene().get());
        return App::Popup()->IsPopup() || (title && title->IsStartAnimation());
      },
      60, "the title");
}

// The first "yes" answers the window after "guest", the second one confirms the name. The question
// for the name has its own wait in between, as it doesn't come at once.
void Starts::SignUp(Driver& driver, const std::string& nick) {
  driver.Tap("guest");
  driver.Tap("yes");
  driver.WaitUntil([&] { return driver.Shows("nickname"); }, 60, "the question for a name");
  driver.Type("nickname", nick);
  driver.TapAndGo("yes");
  WaitForDownloadScene(driver);
}

// The button and the closing message are found by their words in the current language, so this
// works in whichever language the run has.
void Starts::LinkAccount(Driver& driver, const std::string& email, const std::string& password) {
  driver.Tap("link");
  driver.Tap(Localize::Get(E_Localize::GooglePlay));
  GiveAccount(driver, email, password);
  driver.WaitUntil([&] { return driver.Shows(Localize::Get(E_Localize::AccountLinkComplete)); });
  driver.Tap("ok");
}

void Starts::GiveAccount(Driver& driver, const std::string& email, const std::string& password) {
  driver.WaitUntil([&] { return driver.Shows("password"); }, 10, "the question for an account");
  driver.Find("email")->Get<InputField>()->SetText("");  // the one given last stands there
  driver.Type("email", email);
  driver.Type("password", password);
  driver.TapAndGo("signIn");
}

// These three differ only in the sample, which counts at the first sign-up and not after a
// restart.
void Starts::NewGame(Driver& driver) { StartGame(driver, E_SamplePlayer::New); }
void Starts::FirstWorldGame(Driver& driver) { StartGame(driver, E_SamplePlayer::FirstWorld); }
void Starts::LateGame(Driver& driver) { StartGame(driver, E_SamplePlayer::Late); }

void Starts::NewPlayer(Driver& driver) { StartWithPlayer(driver, E_SamplePlayer::New); }
void Starts::FirstWorldPlayer(Driver& driver) { StartWithPlayer(driver, E_SamplePlayer::FirstWorld); }
void Starts::LatePlayer(Driver& driver) { StartWithPlayer(driver, E_SamplePlayer::Late); }

// There may be no battle yet, hence the check for null. Phases are compared by their order: those
// before `Moving` count as ready. The pause after settling leaves the cover time to go.
void Starts::WaitForBattle(Driver& driver) {
  driver.WaitUntil(
      [] { return BattleFlow::Current() && BattleFlow::Current()->Battle()->Phase() < BattlePhase::Moving; }, 60,
      "the battle");
  driver.Settle();
  driver.Wait(0.3);
}

// Returns at once where no battle screen or story shows. Both are asked again before each tap, as
// a tap may end them. It gives up after 501 taps, which at half a second each is about 250
// seconds.
void Starts::SkipStory(Driver& driver) {
  for (int taps = 0; BattleUI::Instance() && BattleUI::Instance()->Panel()->IsStoryShow(); ++taps) {
    if (taps > 500) throw std::runtime_error("the story doesn't end");
    Pointer::Tap(Vec2(Interface::ScreenSize()) * 0.5f);
    driver.Wait(0.5);
  }
}

// Call it while the old battle's screen still stands: the wait holds on to that one and ends when
// it has gone. Without this, `WaitForBattle` could be content with the old battle. If there is no
// screen at the call, the first wait ends at once.
void Starts::WatchNextBattle(Driver& driver) {
  driver.WaitUntil([left = BattleUI::Instance()] { return !left; });
  WaitForBattle(driver);
  SkipStory(driver);
  driver.Wait(5);
}

// No tap is needed between the two: from the download scene the game goes on to the battle by
// itself.
void Starts::NewBattle(Driver& driver) {
  NewGame(driver);
  WaitForBattle(driver);
}

void Starts::FirstWorldBattle(Driver& driver) {
  FirstWorldGame(driver);
  WaitForBattle(driver);
}

void Starts::LateBattle(Driver& driver) {
  LateGame(driver);
  WaitForBattle(driver);
}
