#pragma once
#include "base/App.h"
#include "domain/session/PlaySession.h"
#include "engine/core/DateTime.h"
#include "engine/core/Task.h"
#include "tools/players/SamplePlayers.h"

/// A game without a screen, just after a new player's login: a temporary home, the built tables, a stepped clock, a
/// server of its own, and every service of `App::CreateDomain`. One at a time.
///
///   Player player{{.coins = 100, .session = true}};
///   EXPECT_TRUE(player.Run(treasures->LevelUpAsync(treasure, 1)));
///   player.SkipDays(1);
///
/// An error in the log fails the test, unless the test has taken it.
class Player {
public:
  struct Options {
    int64_t coins = 0;
    int32_t gems = 0, rubies = 0;
    bool session = false;                         ///< As in a battle on the first stage.
    bool online = false;                          ///< The cloud is connected, and a guest is signed in on server 1.
    E_SamplePlayer sample = E_SamplePlayer::New;  ///< The others bring their own currencies.
    int32_t seed = 1;
    bool pictures = false;  ///< The engine can draw.
  };

  Player() : Player(Options()) {}
  explicit Player(Options options);
  ~Player();
  Player(const Player&) = delete;

  Ref<UserDataModel> User() const { return PlaySession::CurrentUser(); }
  Ref<UserCharacterModel> Hero() const { return PlaySession::CurrentHero(); }
  void Store(const Ref<UserDataModel>& user) const;
  int64_t Coins() const;
  int32_t Gems() const;

  /// A new one; what the one before has brought is stored first.
  Ref<PlaySession> OpenSession();
  void CloseSession();
  /// Saves on the device and reads the save into new stores, as a restart would. A session is opened anew.
  void Reload();

  /// Steps frames until the task has ended, answering the dialogs that open, and gives its result or throws its error.
  template <class T>
  T Run(Task<T> task) {
    PlayUntil([&] { return task.IsDone(); });
    return task.operator co_await().await_resume();
  }
  /// Throws where it takes more than two minutes of the game's time.
  void PlayUntil(const std::function<bool()>& condition);
  /// Leaves dialogs open.
  void Play(double seconds);
  /// Calendar and server's clock move on, though no frame passes.
  void Skip(TimeSpan span) const;
  /// To this very moment on the game's clock, which may lag the calendar by part of a second.
  void SkipTo(DateTime time) const;
  void SkipDays(int32_t days) const { Skip(TimeSpan::FromDays(days)); }

  bool AnswersYes = false;
  /// The texts of each dialog that was answered, a line each.
  std::vector<std::string> Dialogs;
  /// Those logged so far, which then don't fail the test.
  std::vector<std::string> TakeErrors();

  static constexpr const char* OperatorKey = "operator";  ///< The session that may do everything on the server.
  const std::string& ServerAddress() const;
  /// Nobody answers at its address until it is started again, with all that it had.
  void StopServer();
  void StartServer();

protected:
  class Engine& GetEngine() const;

private:
  struct Parts;

  void AnswerDialog();

  std::unique_ptr<Parts> _parts;
};
