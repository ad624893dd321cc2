#pragma once
#include "framework/master/MasterBase.h"

/// Names and descriptions of active skills. One row may serve all levels of a skill: 2041 those of 2042, 2043 …
struct L_HeroActiveSkillMaster : MasterBase<int32_t, L_HeroActiveSkillMaster> {
  int32_t id = 0;       ///< Active skill id
  std::string NameKr;   ///< Korean name
  std::string NameEng;  ///< English name
  std::string NameJpn;  ///< Japanese name
  std::string NameChn;  ///< Chinese name
  std::string DescKr;   ///< Korean description
  std::string DescEng;  ///< English description
  std::string DescJpn;  ///< Japanese description
  std::string DescChn;  ///< Chinese description
  FIELDS(id, NameKr, NameEng, NameJpn, NameChn, DescKr, DescEng, DescJpn, DescChn)
};
