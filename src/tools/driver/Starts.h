#pragma once

class Driver;

/// What a driver can bring up. Each start undoes itself by `Driver::AtClose`.
namespace Starts {
/// Tables, texts, windows, fader and input blocker on an empty screen. There is no player and no server.
void Windows(Driver& driver);
}  // namespace Starts
