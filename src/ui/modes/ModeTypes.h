#pragma once
#include "domain/session/SceneParam.h"

class BattleUI;

/// Makes the components of ui/modes known to prefabs, and tells other features how its panels open.
void RegisterModeTypes();

/// Brings dungeons, league, raids and rankings to the main screen.
void WireModes(BattleUI& ui);

/// The panel of the mode from whose battle the player has come back. Ends when it has closed, a raid's when it shows.
Task<> ShowStartPanel(E_StartPanel panel);
