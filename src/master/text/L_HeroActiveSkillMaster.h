#pragma once
#include "framework/master/MasterBase.h"

/// Names and descriptions of active skills. One row may serve all of a number: what 2042, 2043 … lack, 2041 has.
struct L_HeroActiveSkillMaster : MasterBase<int32_t, L_HeroActiveSkillMaster> {
  int32_t id = 0;
  std::string NameKr, NameEng, NameJpn, NameChn, DescKr, DescEng, DescJpn, DescChn;
  FIELDS(id, NameKr, NameEng, NameJpn, NameChn, DescKr, DescEng, DescJpn, DescChn)
};
