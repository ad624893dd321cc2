#pragma once
#include <string>

class DataCharacterAbility;

/// One of an ability's descriptions. Where that tells no number, as for a plain stat, its value stands behind it.
std::string WithAbilityValue(std::string desc, const DataCharacterAbility& ability);

/// What an offered card does. A higher level takes the place of the one below it, so both values are told.
std::string OfferedAbilityDesc(const DataCharacterAbility& ability);
