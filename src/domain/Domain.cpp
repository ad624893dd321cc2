/*
 * Adds `GoAppWatcher` to the type registry that the program shares.
 */
#include "domain/Domain.h"

#include "domain/session/GoAppWatcher.h"

void Domain::RegisterTypes() { TypeRegistry::Shared().Add<GoAppWatcher>(); }
