#pragma once
#include "framework/master/MasterBase.h"

/// Names and descriptions of active skills. One row may serve all levels of a skill: 2041 those of 2042, 2043 …
struct L_HeroActiveSkillMaster : MasterBase<int32_t, L_HeroActiveSkillMaster> {
  int32_t id = 0;
  std::string NameKr, NameEng, NameJpn, NameChn, DescKr, DescEng, DescJpn, DescChn;
  FIELDS(id, NameKr, NameEng, NameJpn, NameChn, DescKr, DescEng, DescJpn, DescChn)
};
