/*
 * Registers the pet and supporter tables with the rules for their columns. Each chain begins with
 * what is particular to its table, and the result goes by reference to one helper that adds the
 * rules common to both. A column named in that helper therefore has to exist in both structs.
 */
#include "master/Tables.h"
#include "master/companion/PetMaster.h"
#include "master/companion/SupporterMaster.h"
#include "master/define/CharacterEnums.h"

namespace {
/// Pets and called allies live by the same fields.
void CheckCompanions(MasterTable& table) {
  // Prefabs share one folder for both tables, while icons and texts have their own and so stay
  // with the callers.
  table.Named({"id"})
      .Prefab("Pet/*", {"Prefab"})
      .Filled({"Icon", "Prefab", "Scale", "AI", "MoveType", "AttackSpeedMin", "DefaultMoveSpeedForAnimation"})
      .Tree({"AI"})
      .Member<E_MoveType>({"MoveType"})
      .Row("MissileScriptMaster.Key", {"MissileScriptId", "SpecialMissileId"})
      .With("SpecialMissileId", {"SpecialCooltime", "SpecialStartCooltime"})
      .Row("HeroAbilityMaster.GroupKey", {"HeroAbilityKey"})
      .Unless("MoveSpeedMax", {"0"})  // some grow slower with their level
      .MayFall({"MoveSpeedMin"})
      .Unless("AttackSpeedMax", {"0"})
      .MayFall({"AttackSpeedMin"})
      .Color({"Color"});
}
}  // namespace

void Tables::AddCompanions() {
  CheckCompanions(Add<&PetMaster::id>()
                      .Text("Pet_*", {"id"})
                      .Text("PetDesc_*", {"id"})
                      .Sprite("PetIcon/*", {"Icon"})
                      .With("BodyAttackRate", {"BodyAttackIntervalTime"}));
  // HpMin is asked for here and not in the helper because pets have no such column.
  CheckCompanions(Add<&SupporterMaster::id>()
                      .Text("Supporter_*", {"id"})
                      .Text("SupporterDesc_*", {"id"})
                      .Sprite("SupporterIcon/*", {"Icon"})
                      .Filled({"HpMin"}));
}
