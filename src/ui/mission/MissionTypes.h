#pragma once

class BattleUI;

void RegisterMissionTypes();
/// The side buttons of missions and patrol.
void WireMissions(BattleUI& ui);
