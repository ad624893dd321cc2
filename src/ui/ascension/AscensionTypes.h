#pragma once

class BattleUI;

/// Makes the components of ui/ascension known to prefabs.
void RegisterAscensionTypes();
/// Its side button.
void WireAscension(BattleUI& ui);
