#pragma once
#include "framework/master/MasterBase.h"

/// The texts of the game by key: the name of an `E_Localize` member, or a key that code builds. Read through
/// `Localize`.
struct LocalizeMaster : MasterBase<std::string, LocalizeMaster> {
  int32_t id = 0;
  std::string Category;
  std::string Key;
  std::string NameKr;   ///< Korean
  std::string NameEng;  ///< English
  std::string NameJpn;  ///< Japanese
  std::string NameChn;  ///< Chinese
  std::string NameEs;   ///< Spanish
  std::string NameDe;   ///< German
  std::string NameFr;   ///< French
  std::string NameRu;   ///< Russian
  FIELDS(id, Category, Key, NameKr, NameEng, NameJpn, NameChn, NameEs, NameDe, NameFr, NameRu)
};
