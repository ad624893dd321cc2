#pragma once
#include <gtest/gtest.h>

#include "Folder.h"
#include "app/FaultyLine.h"
#include "services/Services.h"
#include "ui/modes/ModeGame.h"

/// The game of a late player, on a line that can spoil some of what is asked of the server.
struct SpoiltGame : testing::Test {
  Folder folder;
  Services server{{.DataFolder = folder / "server", .OperatorKey = Driver::OperatorKey}};
  FaultyLine line{server.Address()};
  ModeGame game{line.Address()};
};
