#pragma once
#include "base/App.h"
#include "engine/core/Task.h"

namespace App {
/// Builds and starts every service, once. The platform's slot is filled already.
Task<> InitializeAsync();
/// The reverse, after the engine has gone.
void ShutDown();
}  // namespace App
