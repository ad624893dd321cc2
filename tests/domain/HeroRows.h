#pragma once
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/core/Format.h"

/// Heroes, equipment and abilities with round numbers, so that no test rests on the game's balance.
class HeroRows {
public:
  /// At every level: 1,000 HP, attack and skill attack, one attack a second, 100 mana, a dash of 500; nothing else.
  static constexpr int32_t PlainHero = 9001;
  /// Pieces that give 100 attack, or 1,000 HP, at every level. The bow and the rune give nothing.
  static constexpr int32_t Sword = 9001, Bow = 9002, Armor = 9003, Rune = 9004;

  HeroRows();

  static void SetText(const std::string& key, const std::string& text);
  static Ref<DataCharacterHero> Hero(const DataCharacterHero::EquipList& equips = {});
  Ref<DataEquip> Piece(int32_t id, const List<int32_t>& abilities = {}, int32_t level = 1);

  // Each adds an ability, whose id it gives; by default one that doesn't stack.
  int32_t Ability(const std::string& type, const std::string& skillId, int32_t id = 0);
  int32_t Status(const std::string& kind, const std::string& apply, int32_t value,
                 const std::string& abilityType = "Status", int32_t id = 0);
  /// `fields` are more of the hero skill's, as JSON: `"SkillId": "Attack"`.
  int32_t HeroSkill(const std::string& kind, int32_t value, const std::string& fields = R"("MaxLevel": 1)");

  static AbilityList Abilities(const List<int32_t>& ids);

private:
  int32_t _lastId = 900'000;
  uint32_t _lastUid = 0;
};
