#pragma once
#include "framework/master/MasterBase.h"

/// The names of equipment, by its id.
struct L_EquipMaster : MasterBase<int32_t, L_EquipMaster> {
  int32_t id = 0;       ///< Equipment id
  std::string NameKr;   ///< Korean
  std::string NameEng;  ///< English
  std::string NameJpn;  ///< Japanese
  std::string NameChn;  ///< Chinese
  std::string NameEs;   ///< Spanish
  std::string NameDe;   ///< German
  std::string NameFr;   ///< French
  std::string NameRu;   ///< Russian
  FIELDS(id, NameKr, NameEng, NameJpn, NameChn, NameEs, NameDe, NameFr, NameRu)
};
