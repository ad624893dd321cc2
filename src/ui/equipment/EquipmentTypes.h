#pragma once

class BattleUI;

void RegisterEquipmentTypes();

/// The fusion tab of the main screen.
void WireEquipment(BattleUI& ui);
