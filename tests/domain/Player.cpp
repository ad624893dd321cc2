/*
 * Builds a whole game around a test and steps it by hand. Parts owns the home, the log listener,
 * the engine, the server and the session, and takes them down in a fixed order. Time passes only
 * through Play and Skip: Run and PlayUntil call Play a frame at a time and answer dialogs between
 * frames, so a task that waits for a click can still end. User and hero changes made in a session
 * reach the repository when CloseSession stores them.
 */
#include "domain/Player.h"

#include <gmock/gmock.h>

#include "BuiltTables.h"
#include "app/GameTypes.h"
#include "base/time/NTP.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/session/AppDomain.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/save/RepositoryMain.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Calendar.h"
#include "engine/core/Log.h"
#include "engine/runtime/Engine.h"
#include "framework/input/InputBlockController.h"
#include "framework/popup/PopupButton.h"
#include "framework/popup/PopupManager.h"
#include "framework/popup/PopupParent.h"
#include "framework/save/TemporaryHome.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "services/Services.h"
#include "tools/driver/PlayerSetUp.h"

namespace {
// The extra nanosecond keeps rounding from making this less than a full sixtieth of a second.
constexpr double playerFrame = 1.0 / 60 + 1e-9;

Ref<RepositoryStoreLocal> StartingSave(const Player::Options& options) {
  auto save = PlayerSetUp::StartingSave();
  auto& user = *save->UserData;
  user.Coin = options.coins;
  user.FreeGem = options.gems;
  user.Ruby = options.rubies;
  return save;
}
}  // namespace

// The order of the members matters: the listener writes into the errors above it, and the server's
// folder lies in the home, which must be set up by then.
struct Player::Parts {
  Options options;
  TemporaryHome home;
  std::vector<std::string> errors;
  LogListener listener{[this](LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) errors.emplace_back(text);
  }};
  std::optional<Engine> engine{
      ::Options{.Headless = !options.pictures, .Seed = options.seed, .Offscreen = options.pictures}};
  Services::Options serverOptions{.DataFolder = Files::HomeFolder() + "/server", .OperatorKey = OperatorKey};
  std::optional<Services> server{serverOptions};
  std::string address = server->Address();
  Ref<PlaySession> session;

  ~Parts() {
    // Both stop before the session and the domain they work with are let go. The errors are
    // checked last, while the listener still hears, so one that is logged during the shutdown
    // fails the test too.
    server.reset();
    engine.reset();
    session = nullptr;
    App::CloseDomain();
    EXPECT_THAT(errors, testing::IsEmpty());
  }
};

Player::Player(Options options) : _parts(std::make_unique<Parts>(options)) {
  // Tables and types come before the domain. The save is set before a sample player is made, and
  // the session opens last, on what the steps before have left.
  UseBuiltTables();
  RegisterGameTypes();
  Run(PlayerSetUp::OpenDomainAsync(ServerAddress()));
  App::Repository()->Set(StartingSave(options));
  if (options.sample != E_SamplePlayer::New) SamplePlayers::Make(options.sample);
  if (options.online) Run(PlayerSetUp::GoOnlineAsync());
  if (options.session) OpenSession();
}

Player::~Player() = default;

Engine& Player::GetEngine() const { return *_parts->engine; }

void Player::Store(const Ref<UserDataModel>& user) const { New<UserDataUseCase>()->Update(user); }

int64_t Player::Coins() const { return User()->Coin(); }
int32_t Player::Gems() const { return User()->Gem(); }

Ref<PlaySession> Player::OpenSession() {
  CloseSession();
  _parts->session = Run(PlayerSetUp::OpenSessionAsync());
  return _parts->session;
}

void Player::CloseSession() {
  if (!_parts->session) return;
  // User and hero are those of the current session, so they are stored before it closes.
  Store(User());
  New<UserCharacterUseCase>()->Update(Hero());
  std::exchange(_parts->session, nullptr)->Close();
}

void Player::Reload() {
  // Noted first, because CloseSession empties the pointer.
  bool hadSession = bool(_parts->session);
  CloseSession();
  New<RepositoryStoreLocal>()->UpdateWithSave();
  App::Services().Repository = New<RepositoryMain>();
  App::Repository()->Set(RepositoryStoreLocal::Load());
  if (hadSession) OpenSession();
}

void Player::PlayUntil(const std::function<bool()>& condition) {
  // The condition is tested before the first frame, so a task that has already ended costs no
  // time.
  for (double end = Time::Now(Clock::Real) + 120; !condition(); Play(playerFrame)) {
    if (Time::Now(Clock::Real) > end) throw std::runtime_error("the player has waited in vain");
    AnswerDialog();
  }
}

void Player::AnswerDialog() {
  // Each return here only puts the answer off, as PlayUntil asks again before the next frame.
  if (!App::Popup()->IsPopup() || InputBlockController::IsBlocking()) return;
  auto windows = Scenes::FindAll<PopupParent>();
  if (windows.empty()) return;
  Node& window = windows.back()->GetNode();
  auto buttons = window.GetAllBelow<PopupButton>();
  if (buttons.empty()) return;

  // The texts are taken before the click, which may close the window.
  std::string& dialog = Dialogs.emplace_back();
  for (auto& text : window.GetAllBelow<Text>()) dialog += text->GetText() + "\n";
  // With the setting at 0, yes is the first button, so AnswersYes = false clicks the last one. A
  // dialog with a single button gets that one either way.
  bool isYesFirst = GlobalConfigMaster::GetInt(E_GlobalConfig::ButtonYesNoPosition) == 0;
  (AnswersYes == isYesFirst ? buttons.front() : buttons.back())->Button()->Click();
}

void Player::Play(double seconds) { _parts->engine->Play(seconds); }

void Player::Skip(TimeSpan span) const { Calendar::Skip(span); }

void Player::SkipTo(DateTime time) const { Skip(time - App::Ntp()->UtcNow()); }

std::vector<std::string> Player::TakeErrors() { return std::exchange(_parts->errors, {}); }

const std::string& Player::ServerAddress() const { return _parts->address; }

void Player::StopServer() { _parts->server.reset(); }

void Player::StartServer() {
  // The address was kept from the first start, so the port can be read from its end even while no
  // server runs: ":8080" gives 8080. The same port and data folder let the game find its server
  // again.
  _parts->serverOptions.Port = uint16_t(std::stoi(_parts->address.substr(_parts->address.rfind(':') + 1)));
  _parts->server.emplace(_parts->serverOptions);
}
