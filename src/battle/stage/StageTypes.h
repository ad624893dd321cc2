#pragma once

/// Makes the components of stage scenes known to prefabs.
void RegisterStageTypes();
