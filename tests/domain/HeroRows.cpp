/*
 * Fills the game's tables with a plain hero, some equipment and abilities, and builds the domain's
 * objects from them. The constructor adds the fixed rows; Ability, Status and HeroSkill add one
 * ability each and return its id, which Piece and Abilities turn into objects. The tables are
 * shared by the whole game while the ids are counted per instance, so a second HeroRows starts at
 * 900'001 again and replaces the rows of the first.
 */
#include "domain/HeroRows.h"

#include "domain/userdata/equip/UserEquipEntity.h"
#include "engine/core/Format.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/hero/HeroMaster.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/hero/StatusSkillMaster.h"
#include "master/item/EquipMaster.h"
#include "master/item/EquipWeaponMaster.h"
#include "master/text/LocalizeMaster.h"

HeroRows::HeroRows() {
  // Each Min equals its Max, so a level between them changes nothing.
  AddRows(&HeroMaster::id, R"([{"id": 9001, "Pow": 1, "MaxLevel": 60, "AbilityGroupId": 9001,
    "HpMin": 1000, "HpMax": 1000, "AttackMin": 1000, "AttackMax": 1000, "AttackSkillMin": 1000, "AttackSkillMax": 1000,
    "AttackSpeedMin": 100, "AttackSpeedMax": 100, "ManaMin": 100, "ManaMax": 100,
    "DashSpeedMin": 500, "DashSpeedMax": 500}])");
  AddRows(&EquipMaster::id, R"([{"id": 9001, "EquipType": "Weapon", "MaxLevel": 99, "AttackMin": 100},
    {"id": 9002, "EquipType": "Weapon", "MaxLevel": 99}, {"id": 9003, "EquipType": "Armor", "MaxLevel": 99, "HpMin": 1000},
    {"id": 9004, "EquipType": "Rune", "MaxLevel": 99}])");
  AddRows(&EquipWeaponMaster::id, R"([{"id": 9001, "WeaponType": "Sword", "DashSkill": "Sword_Dash", "SplashRate": 300},
    {"id": 9002, "WeaponType": "Bow", "DashSkill": "Sword_Dash"}])");
}

void HeroRows::SetText(const std::string& key, const std::string& text) {
  // This goes into the table as it stands, without the new map that AddRows makes, and fills in
  // the English text alone.
  auto row = New<LocalizeMaster>();
  row->NameEng = text;
  LocalizeMaster::GetDictionary().Set(key, row);
}

Ref<DataCharacterHero> HeroRows::Hero(const DataCharacterHero::EquipList& equips) {
  return DataCharacterHero::Create(HeroMaster::Get(PlainHero), equips, 1, 0);
}

Ref<DataEquip> HeroRows::Piece(int32_t id, const List<int32_t>& abilities, int32_t level) {
  List<Ref<UserEquipSkill>> skills;
  // The rows of these abilities must have been added before, since each is created from its id.
  for (const auto& ability : Abilities(abilities)) skills.Add(ability->ToUserEquipSkill());
  // Every piece gets a uid of its own, so two made from the same id remain two pieces.
  auto piece = DataEquip::Create(id, level, ++_lastUid);
  piece->SetUserSkill(skills, {}, {}, {}, {});
  return piece;
}

int32_t HeroRows::Ability(const std::string& type, const std::string& skillId, int32_t id) {
  if (id == 0) id = ++_lastId;
  // Doubled braces are Format's way to write one. The type and the id go into the JSON unescaped,
  // so they can't hold quotes.
  AddRows(&EquipSkillMaster::id, Format(R"([{{"id": {0}, "SkillType": "{1}", "SkillId": "{2}"}}])", id, type, skillId));
  return id;
}

int32_t HeroRows::Status(const std::string& kind, const std::string& apply, int32_t value,
                         const std::string& abilityType, int32_t id) {
  // One id serves both rows. The first call takes 900001: the status row has "900001" as its
  // SkillId, and the ability row points to it by that text. Handing the id on keeps Ability from
  // counting up again.
  if (id == 0) id = ++_lastId;
  AddRows(&StatusSkillMaster::id,
          Format(R"([{{"id": {0}, "SkillId": "{0}", "SkillType": "{1}", "Apply": "{2}", "SkillValue": {3}}}])", id,
                 kind, apply, value));
  return Ability(abilityType, std::to_string(id), id);
}

int32_t HeroRows::HeroSkill(const std::string& kind, int32_t value, const std::string& fields) {
  int32_t id = ++_lastId;
  // The fields follow a comma, so they must hold at least one member.
  AddRows(&HeroSkillMaster::HeroSkillId,
          Format(R"([{{"id": {0}, "HeroSkillId": "{0}", "SkillType": "{1}", "SkillValue": {2}, {3}}}])", id, kind,
                 value, fields));
  return Ability("HeroSkill", std::to_string(id), id);
}

AbilityList HeroRows::Abilities(const List<int32_t>& ids) {
  AbilityList abilities;
  for (int32_t id : ids) abilities.Add(DataCharacterAbility::Create(id));
  return abilities;
}
