#pragma once
#include "framework/master/MasterBase.h"

/// The names of equipment, by its id.
struct L_EquipMaster : MasterBase<int32_t, L_EquipMaster> {
  int32_t id = 0;
  std::string NameKr, NameEng, NameJpn, NameChn, NameEs, NameDe, NameFr, NameRu;
  FIELDS(id, NameKr, NameEng, NameJpn, NameChn, NameEs, NameDe, NameFr, NameRu)
};
