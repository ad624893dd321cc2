#pragma once
#include "domain/userdata/equip/UserEquipRepository.h"

/// The player's runes, apart from the other equipment: the same uid may name one of each.
class UserEquipRuneRepository : public UserEquipRepository {
public:
  std::string KeyDB() const override { return "Rune"; }
};
