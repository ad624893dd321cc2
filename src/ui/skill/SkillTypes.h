#pragma once

class BattleUI;

void RegisterSkillTypes();
/// Brings the tab of the skills and the buttons of the damage meter to the main screen.
void WireSkills(BattleUI& ui);
