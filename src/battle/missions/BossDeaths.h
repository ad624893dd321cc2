#pragma once

class GoCharacterBase;

/// Whether a character is a boss of the normal ladder, on which the running battle is fought.
bool IsLadderBoss(const Handle<GoCharacterBase>& character);
