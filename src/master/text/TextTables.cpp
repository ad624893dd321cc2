#include "master/Tables.h"
#include "master/define/AppEnums.h"
#include "master/text/CharacterTextMaster.h"
#include "master/text/L_EquipMaster.h"
#include "master/text/L_HeroActiveSkillMaster.h"
#include "master/text/L_ShopMaster.h"
#include "master/text/LocalizeMaster.h"
#include "master/text/TipMaster.h"

void Tables::AddTexts() {
  Add<&LocalizeMaster::Key>();
  Add<&L_EquipMaster::id>().Row("EquipMaster", {"id"});
  Add<&L_HeroActiveSkillMaster::id>().Row("HeroActiveSkillMaster", {"id"});
  Add<&L_ShopMaster::id>().Row("ShopMaster", {"id"});
  Add<&TipMaster::id>().Member<E_TipType>({"TipType"});
  Add<&CharacterTextMaster::id>().Color({"Color"});
}
