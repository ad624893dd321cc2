#pragma once
#include "domain/Player.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/core/Format.h"
#include "engine/data/Json.h"

/// Puts further rows into a table, or replaces those of the same key, until the next `Player` reads the tables anew.
template <class K, class T>
void AddRows(K T::* key, std::string_view json) {
  auto before = T::GetDictionary();
  T::ClearCache();  // a new map, so that the table's indices are made anew
  auto table = T::GetDictionary();
  for (auto& [known, row] : before) table.Set(known, row);
  for (auto& row : Json::Read<List<Ref<T>>>(json)) table.Set(*row.*key, row);
}

/// Heroes, equipment and abilities with round numbers, so that no test rests on the game's balance.
class HeroRows {
public:
  /// At every level: 1,000 HP, attack and skill attack, one attack a second, 100 mana, a dash of 500; nothing else.
  static constexpr int32_t PlainHero = 9001;
  /// Pieces that give 100 attack, or 1,000 HP, at every level. The bow and the rune give nothing.
  static constexpr int32_t Sword = 9001, Bow = 9002, Armor = 9003, Rune = 9004;

  HeroRows();

  static void Set(const std::string& key, float value);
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
