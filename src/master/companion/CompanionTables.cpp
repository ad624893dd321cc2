#include "master/Tables.h"
#include "master/companion/PetMaster.h"
#include "master/companion/SupporterMaster.h"
#include "master/define/CharacterEnums.h"

void Tables::AddCompanions() {
  Add<&PetMaster::id>()
      .Named({"id"})
      .Text("Pet_*", {"id"})
      .Text("PetDesc_*", {"id"})
      .Sprite("PetIcon/*", {"Icon"})
      .Prefab("Pet/*", {"Prefab"})
      .Filled({"Icon", "Prefab", "AI", "MoveType"})
      .Tree({"AI"})
      .Member<E_MoveType>({"MoveType"})
      .Row("MissileScriptMaster.Key", {"MissileScriptId", "SpecialMissileId"})
      .Row("HeroAbilityMaster.GroupKey", {"HeroAbilityKey"})
      .Color({"Color"});

  Add<&SupporterMaster::id>()
      .Named({"id"})
      .Text("Supporter_*", {"id"})
      .Text("SupporterDesc_*", {"id"})
      .Sprite("SupporterIcon/*", {"Icon"})
      .Prefab("Pet/*", {"Prefab"})
      .Filled({"Icon", "Prefab", "AI", "MoveType"})
      .Tree({"AI"})
      .Member<E_MoveType>({"MoveType"})
      .Row("MissileScriptMaster.Key", {"MissileScriptId", "SpecialMissileId"})
      .Row("HeroAbilityMaster.GroupKey", {"HeroAbilityKey"})
      .Color({"Color"});
}
