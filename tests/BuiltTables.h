#pragma once

#include "engine/data/Files.h"
#include "framework/master/MasterLoader.h"
#include "framework/save/TemporaryHome.h"

/// Lets a test read the game's own tables, as the build has made them. Its home folder must be a new one.
inline void UseBuiltTables() { TemporaryHome::UseBuiltTables(); }
