#pragma once
#include "framework/master/MasterBase.h"

/// Names and descriptions of shop items. Mind the order of the descriptions: Korean, Japanese, English, Chinese.
struct L_ShopMaster : MasterBase<int32_t, L_ShopMaster> {
  int32_t id = 0;
  std::string Kor, Eng, Jpn, Chn, Es, De, Fr, Ru, Desc, DescJpn, DescEng, DescChn;
  FIELDS(id, Kor, Eng, Jpn, Chn, Es, De, Fr, Ru, Desc, DescJpn, DescEng, DescChn)
};
