#pragma once

struct PrefabFile;

/// Reports what the readers let pass, since the game could run with it: a sound or icon that doesn't exist, a parameter
/// that nothing uses, and in the interface a colour value, font size or words in place of a name, style or key.
void CheckContentRules(const PrefabFile& file);
