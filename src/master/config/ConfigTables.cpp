#include "master/Tables.h"
#include "master/config/ColorMaster.h"
#include "master/config/ContentsControlMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/config/StartUserMaster.h"
#include "master/config/TimeStampMaster.h"
#include "master/define/AppEnums.h"

void Tables::AddConfig() {
  Add<&GlobalConfigMaster::Key>()
      .OneValue("ValueString", {"ValueInt", "ValueFloat"})
      .NeedEach<E_GlobalConfig>("Key", {"DropIconSize"});  // its two readers take it in different units
  Add<&ContentsControlMaster::Id>().Member<E_Contents>({"Contents"}).NeedEach<E_Contents>("Contents", {"Unknown"});
  Add<&TimeStampMaster::StampType>()
      .Member<E_TIMESTAMP>({"StampType"})
      .NeedEach<E_TIMESTAMP>("StampType")
      .Member<E_TIME_LOGIC>({"LogicType"});
  Add<&ColorMaster::pid>().Color({"Color"});
  Add<&StartUserMaster::Key>()
      .Need("Key", {"Default"})
      .Row("HeroMaster", {"Hero"})
      .Row("EquipMaster", {"Weapon", "Armor", "Helmet", "Boots", "Ring", "Necklace"})
      .Row("HeroActiveSkillMaster", {"ActiveSkill#"});
}
