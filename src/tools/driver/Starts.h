#pragma once
#include <string>

class Driver;
enum class E_SamplePlayer;

/// What a driver can bring up. Each start undoes itself by `Driver::AtClose`.
namespace Starts {
/// Tables, texts, windows, fader and input blocker on an empty screen. There is no player and no server.
void Windows(Driver& driver);
/// The same with all services, and a player who has just logged in for the first time. A session is open, as in a
/// battle, but there is no field and no battle screen. After a restart the player is the one of the device's save.
void NewPlayer(Driver& driver);
/// The same with the other `SamplePlayers`.
void FirstWorldPlayer(Driver& driver);
void LatePlayer(Driver& driver);

/// The real game from its entry scene on, until the title offers the way in.
void Title(Driver& driver);
/// At the title: becomes a guest with this name, by taps. Ends when the download scene has opened.
void SignUp(Driver& driver, const std::string& nick);
/// In the settings: links the guest to a new account, with which other devices can go on.
void LinkAccount(Driver& driver, const std::string& email, const std::string& password);
/// Where the device asks for an account: types it in, by taps, and goes on without waiting for the answer.
void GiveAccount(Driver& driver, const std::string& email, const std::string& password);
/// The real game until the download scene has opened: for a newcomer, who is made one of the `SamplePlayers` on the
/// way, and after a restart by the one tap of a returning player.
void NewGame(Driver& driver);
void FirstWorldGame(Driver& driver);
void LateGame(Driver& driver);
/// Before the battle opens: the account goes on with what that player has.
void Become(E_SamplePlayer player);
/// The same until the idle stage shows. It may stand behind a story or the offline reward.
void NewBattle(Driver& driver);
void FirstWorldBattle(Driver& driver);
void LateBattle(Driver& driver);
/// Until a battle's scene has opened and its cover has gone.
void WaitForBattle(Driver& driver);
/// Taps through the story that is being told, if any.
void SkipStory(Driver& driver);
/// Follows a change from one battle to another, until that has run for some seconds.
void WatchNextBattle(Driver& driver);
}  // namespace Starts
