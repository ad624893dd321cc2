#pragma once

/// Makes every component class and tree task of the game known to content. The game, the content check and the driver
/// all begin with it.
void RegisterGameTypes();
