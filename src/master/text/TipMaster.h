#pragma once
#include "framework/master/MasterBase.h"

/// Tips of the loading screens, drawn by weight among those of an occasion.
struct TipMaster : MasterBase<int32_t, TipMaster> {
  int32_t id = 0;
  std::string TipType;         ///< Name of an E_TipType: the occasion of the tip
  int32_t Prob = 0;            ///< Weight of the tip within its candidates
  std::string Kr;              ///< Korean text
  std::string Eng;             ///< English text, also the fallback
  std::string Jpn;             ///< Japanese text
  std::string Chn;             ///< Chinese text; empty falls back to English
  std::string Es, De, Fr, Ru;  ///< Spanish, German, French and Russian texts
  FIELDS(id, TipType, Prob, Kr, Eng, Jpn, Chn, Es, De, Fr, Ru)
};
