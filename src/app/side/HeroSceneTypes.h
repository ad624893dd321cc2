#pragma once

/// Makes the lobby and the scenes of the team and of one hero known to prefabs.
void RegisterHeroSceneTypes();
