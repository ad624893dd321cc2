#pragma once
#include <string>

class DataCharacterAbility;

/// One of an ability's descriptions. Where that tells no number, as for a plain stat, its value stands behind it.
std::string WithAbilityValue(std::string desc, const DataCharacterAbility& ability);
