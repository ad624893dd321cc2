#pragma once
#include <string>

#include "domain/data/skill/ILinkEquip.h"
#include "domain/data/skill/SkillBonuses.h"
#include "master/hero/HeroSkillMaster.h"

enum class E_HeroSkillType : int32_t;
class DataCharacterPet;
class IconLoader;

struct DataHeroSkillRawData {
  std::string Key;
  int32_t Level = 0, Price = 0, MergeCount = 0;
};

/// A passive skill with its level, its roll and its source. The battle merges those of equal key and gives each a
/// handler, which reads the values here.
class DataHeroSkill : public ILinkEquip {
public:
  DataHeroSkill(const Ref<HeroSkillMaster>& master, int32_t level, int32_t userValue);
  /// Of an ability, at level 1; of a rune's, at the rune's level where `RuneHeroSkillSystem` is on.
  DataHeroSkill(const Ref<HeroSkillMaster>& master, const Ref<DataEquip>& linkEquip, bool isOverSkill,
                int32_t userValue, int32_t skillIndex);
  DataHeroSkill(const Ref<HeroSkillMaster>& master, const Ref<DataCharacterPet>& linkPet);
  /// The copy has merged nothing, and knows no main skill, no hero data and no custom property.
  explicit DataHeroSkill(const Ref<DataHeroSkill>& target);
  /// The passive skill that an ability grants, which can be found again by the ability's group; null where it grants
  /// none.
  static Ref<DataHeroSkill> Of(const Ref<DataCharacterAbility>& ability, const Ref<DataEquip>& linkEquip);
  static Ref<HeroSkillMaster> RowOf(const Ref<DataCharacterAbility>& ability);
  Ref<DataHeroSkill> Copy();

  const Ref<HeroSkillMaster>& Master() const { return _master; }
  E_HeroSkillType SkillType() const { return _skillType; }
  /// Whether `SkillId` names what all of its owner's missiles get.
  bool ChangesMissiles() const;
  const std::string& SelfKey() const { return _master->HeroSkillId; }
  const std::string& SkillId() const { return _master->SkillId; }
  const std::string& SkillId2() const { return _master->SkillId2; }
  int32_t Param1() const { return _master->Param1; }
  int32_t Param2() const { return _master->Param2; }
  int32_t Param3() const { return _master->Param3; }
  int32_t Param4() const { return _master->Param4; }
  int32_t Param5() const { return _master->Param5; }
  int32_t LimitActiveCount() const { return _master->LimitActiveCount; }  ///< 0 for no limit.
  const std::string& Name() const { return _master->Name; }
  const std::string& Desc() const { return _master->Desc; }
  const Ref<::IconLoader>& IconLoader() const;
  int32_t Price() const { return _price; }
  void SetPrice(int32_t price) { _price = price; }
  DataHeroSkillRawData GetRawData() const { return {SelfKey(), _level, _price, _mergeCount}; }

  // Values.
  int32_t Level() const { return _level; }
  bool IsMaxLevel() const { return _level >= _master->MaxLevel; }
  int32_t UserValue() const { return _userValue; }
  /// Without bonuses.
  int32_t SkillValuePure() const { return _skillValuePure; }
  int32_t SkillValue() const;
  /// Thousandths.
  int32_t CooltimeReduceBySkillProperty() const;

  // Properties: those of the row, then those that a battle has added.
  List<Ref<SkillPropertyMaster>> SkillPropertyMasters() const;
  List<Ref<SkillPropertyMaster>> CustomSkillPropertyMasters() const;
  void SetCustomSkillPropertyMasters(const List<Ref<SkillPropertyMaster>>& properties);
  void SetCustomProperty(const std::string& property);
  void ClearCustomProperty();

  // Merging changes the level, never the value.
  std::string GetKey() const override;
  int32_t GetKeyInt() const;
  bool IsSameKey(std::string_view key) const { return GetKey() == key; }
  void Merge(const Ref<DataHeroSkill>& target);
  void DeMerge(const Ref<DataHeroSkill>& target);
  int32_t MergeCount() const { return _mergeCount; }
  void SetMergeCount(int32_t count) { _mergeCount = count; }

  // Where it comes from.
  Ref<DataEquip> LinkedEquip() const override { return _linkedEquip; }
  void SetLinkedEquip(Ref<DataEquip> equip) { _linkedEquip = std::move(equip); }
  Ref<DataCharacterAbility> LinkedAbility() const override { return _linkedAbility; }
  /// Takes the ability's main skill too; -1 where it has none. The value of such a skill grows with its card's level.
  void SetLinkAbility(const Ref<DataCharacterAbility>& ability);
  int32_t LinkMainSkillId() const override { return _linkMainSkillId; }
  void SetLinkMainSkillId(int32_t id) { _linkMainSkillId = id; }
  const Ref<DataCharacterPet>& LinkedPet() const { return _linkedPet; }
  void SetLinkedPet(Ref<DataCharacterPet> pet) { _linkedPet = std::move(pet); }
  bool IsOverSkill() const { return _isOverSkill; }
  void SetOverSkill(bool isOverSkill) { _isOverSkill = isOverSkill; }
  int32_t SkillIndex() const { return _skillIndex; }
  void SetSkillIndex(int32_t index) { _skillIndex = index; }
  int32_t EquipSkillIdForFindKey() const { return _equipSkillIdForFindKey; }
  void SetEquipSkillId(int32_t id) { _equipSkillIdForFindKey = id; }
  int32_t ConvertRandomAbilityIdGroup() const;

  // Whose bonuses count.
  const Handle<ISkillOwner>& LinkHero() const { return _bonuses.Owner; }
  void SetLink(Handle<ISkillOwner> hero) { _bonuses.Owner = std::move(hero); }
  const Handle<DataCharacterHero>& LinkHeroData() const { return _bonuses.HeroData; }
  void SetLink(const Ref<DataCharacterHero>& hero);

private:
  explicit DataHeroSkill(const Ref<HeroSkillMaster>& master);

  Ref<HeroSkillMaster> _master;
  E_HeroSkillType _skillType;
  int32_t _level = 1, _skillValuePure = 0, _userValue = 0, _price = 0, _mergeCount = 0;
  bool _isOverSkill = false;
  int32_t _skillIndex = 0, _linkMainSkillId = 0, _equipSkillIdForFindKey = 0;
  Ref<DataEquip> _linkedEquip;
  Ref<DataCharacterAbility> _linkedAbility;
  Ref<DataCharacterPet> _linkedPet;
  std::vector<Ref<SkillPropertyMaster>> _customProperties;
  SkillBonuses _bonuses;
  mutable Ref<::IconLoader> _iconLoader;
};
