#pragma once
#include "framework/master/MasterBase.h"

/// Names and descriptions of shop items. Mind the order of the descriptions: Korean, Japanese, English, Chinese.
struct L_ShopMaster : MasterBase<int32_t, L_ShopMaster> {
  int32_t id = 0;       ///< Shop item id
  std::string Kor;      ///< Korean name
  std::string Eng;      ///< English name
  std::string Jpn;      ///< Japanese name
  std::string Chn;      ///< Chinese name
  std::string Es;       ///< Spanish name
  std::string De;       ///< German name
  std::string Fr;       ///< French name
  std::string Ru;       ///< Russian name
  std::string Desc;     ///< Korean description
  std::string DescJpn;  ///< Japanese description
  std::string DescEng;  ///< English description
  std::string DescChn;  ///< Chinese description
  FIELDS(id, Kor, Eng, Jpn, Chn, Es, De, Fr, Ru, Desc, DescJpn, DescEng, DescChn)
};
