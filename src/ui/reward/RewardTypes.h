#pragma once

/// Makes the components of ui/reward known to prefabs.
void RegisterRewardTypes();
