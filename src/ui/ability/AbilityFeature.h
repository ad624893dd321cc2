#pragma once

class BattleUI;

/// Brings to the main screen: the notice that picks are due, the list of picks, and the lab.
void WireAbilities(BattleUI& ui);
