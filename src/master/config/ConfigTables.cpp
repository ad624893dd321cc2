#include "master/Tables.h"
#include "master/config/ColorMaster.h"
#include "master/config/ContentsControlMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/config/StartUserMaster.h"
#include "master/config/TimeStampMaster.h"
#include "master/define/AppEnums.h"

void Tables::AddConfig() {
  Add<&GlobalConfigMaster::Key>();
  Add<&ContentsControlMaster::Id>().Member<E_Contents>({"Contents"});
  Add<&TimeStampMaster::StampType>().Member<E_TIMESTAMP>({"StampType"}).Member<E_TIME_LOGIC>({"LogicType"});
  Add<&ColorMaster::pid>().Color({"Color"});
  Add<&StartUserMaster::Key>()
      .Row("HeroMaster", {"Hero"})
      .Row("EquipMaster", {"Weapon", "Armor", "Helmet", "Boots", "Ring", "Necklace"})
      .Row("HeroActiveSkillMaster", {"ActiveSkill#"});
}
