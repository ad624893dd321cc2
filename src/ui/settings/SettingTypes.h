#pragma once

class BattleUI;

void RegisterSettingTypes();
/// The side button, and that of the pause view.
void WireSettings(BattleUI& ui);
