#pragma once

class BattleUI;

void RegisterItemTypes();
/// The side buttons of the inventory and the gifts.
void WireItems(BattleUI& ui);
