#pragma once

/// Makes the missiles' components known to prefabs.
void RegisterMissileTypes();
