#pragma once

class BattleUI;

/// Makes the components of ui/hero known to prefabs, and its ways in to missions and the advice after a defeat.
void RegisterHeroTypes();
/// The hero's tab, and the way from the player's badge to the heroes.
void WireHeroes(BattleUI& ui);
