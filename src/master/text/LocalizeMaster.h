#pragma once
#include "framework/master/MasterBase.h"

/// The texts of the game by key: the name of an `E_Localize` member, or a key that code builds. Read through
/// `Localize`.
struct LocalizeMaster : MasterBase<std::string, LocalizeMaster> {
  int32_t id = 0;
  std::string Category;  ///< For translators.
  std::string Key, NameKr, NameEng, NameJpn, NameChn;
  std::string NameEs, NameDe, NameFr, NameRu;  ///< Not shown yet.
  FIELDS(id, Category, Key, NameKr, NameEng, NameJpn, NameChn, NameEs, NameDe, NameFr, NameRu)
};
