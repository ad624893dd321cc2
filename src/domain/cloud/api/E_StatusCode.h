#pragma once
#include "engine/core/Enum.h"

/// How a login ended. With `DifferentDevice`, `Repair` and `Rollback` the server's save replaces that of the device.
/// All codes from 1000 to 1999 mean that logins are paused; what lies above 1000 is the wait that the player is told.
ENUM(E_StatusCode, Success, DifferentDevice, Repair, Rollback, LoginCooltime = 1000)
