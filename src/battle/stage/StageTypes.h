#pragma once

/// Makes the components of stages known to prefabs: scenery, drops, marks and gimmicks.
void RegisterStageTypes();
