#pragma once
#include "framework/master/MasterBase.h"

/// Tips of the loading screens, drawn by weight among those of an occasion.
struct TipMaster : MasterBase<int32_t, TipMaster> {
  int32_t id = 0;
  std::string TipType;  ///< `E_TipType`.
  int32_t Prob = 0;     ///< Weight.
  std::string Kr, Eng, Jpn, Chn;
  std::string Es, De, Fr, Ru;  ///< Not shown yet, as in the other tables of texts.
  FIELDS(id, TipType, Prob, Kr, Eng, Jpn, Chn, Es, De, Fr, Ru)
};
