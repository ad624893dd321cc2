#pragma once

class Driver;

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
}  // namespace Starts
