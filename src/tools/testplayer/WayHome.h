#pragma once
#include <functional>

class Driver;

/// Leaves whatever is open, gives up the fight that is going on and enters from the title, until the main screen is
/// free. It only takes what leads out: the back key, and the buttons of what can't be sent away by it. Throws, and
/// tells what shows, where that takes longer than a player would bear. Whoever has an account signs in with it; others
/// go on as guests.
void GoHome(Driver& game, const std::function<void()>& signIn = nullptr);
