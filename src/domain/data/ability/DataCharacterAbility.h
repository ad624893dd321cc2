#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Handle.h"
#include "engine/core/List.h"

enum class E_AbilitySkillType : int32_t;
class DataEquip;
class IconLoader;
struct AbilityTexts;
struct EquipSkillMaster;
struct UserEquipSkill;

/// One ability with its roll and its levels. Equipment, runes, main skills, the lab, subscriptions, upgrades and picks
/// all give their power to a hero as lists of these.
///
/// Its texts tell the values of the last `UpdateLevel`. They are written when somebody first reads them: a hero makes
/// and levels dozens of abilities at each change, and hardly any is ever shown.
class DataCharacterAbility : public Object {
public:
  DataCharacterAbility(const Ref<EquipSkillMaster>& master, int32_t userValue, int32_t level, int32_t rubyLevel,
                       int32_t equipLevel, int32_t awakenLevel);
  /// From a save. Stays empty, without a `Master`, where the tables no longer have its row.
  explicit DataCharacterAbility(const Ref<UserEquipSkill>& skill);
  ~DataCharacterAbility() override;

  /// The ability of this row at level 1, carried by nothing; null where there is no such row.
  static Ref<DataCharacterAbility> Create(int32_t equipSkillId, int32_t userValue = 0);

  void Init(const Ref<EquipSkillMaster>& master, int32_t level, int32_t userValue, int32_t rubyLevel,
            int32_t equipLevel, int32_t awakenLevel);
  Ref<UserEquipSkill> ToUserEquipSkill() const;

  const Ref<EquipSkillMaster>& Master() const { return _master; }
  void SetMaster(Ref<EquipSkillMaster> master) { _master = std::move(master); }
  int32_t EquipSkillId() const { return _equipSkillId; }
  E_AbilitySkillType SkillType() const { return _skillType; }
  /// The key of what it stands for, by its type: a hero skill, a group of status skills, a damage bonus …
  const std::string& SkillId() const;
  /// The roll, from 1 to 1000; 0 for none.
  int32_t UserValue() const { return _userValue; }
  /// The family of a random ability: 417 belongs to 400.
  int32_t ConvertRandomAbilityIdGroup() const { return _equipSkillId - _equipSkillId % FamilySize; }
  static constexpr int32_t FamilySize = 100;

  // Levels.
  int32_t Level() const { return _level + _addLevelForEquipSkill; }
  int32_t RubyLevel() const { return _rubyLevel; }
  int32_t EquipLevel() const { return _equipLevel; }
  int32_t AwakenLevel() const { return _awakenLevel; }
  void UpdateLevel(int32_t baseLevel);
  void SetAddLevelByHeroSkill(int32_t level);
  /// Leaves the texts as they are.
  void ResetLevelByHeroSkill() { _addLevelForEquipSkill = 0; }
  void SetOverLevel(int32_t level) { _rubyLevel = level; }
  void SetEquipLevel(int32_t level) { _equipLevel = level; }

  // Where it comes from.
  /// The piece that carries it; null where none does, or that piece is gone.
  Ref<::DataEquip> DataEquip() const;
  void SetDataEquip(const Ref<::DataEquip>& equip);
  void SetLinkEquip(const Ref<::DataEquip>& equip, bool isOverSkill, int32_t skillIndex);
  bool IsOverSkill() const { return _isOverSkill; }
  void SetOverSkill(bool isOverSkill) { _isOverSkill = isOverSkill; }
  int32_t SkillIndex() const { return _skillIndex; }
  void SetSkillIndex(int32_t index) { _skillIndex = index; }
  bool IsChangeSkill() const { return _isChangeSkill; }
  void SetChangeSkill(bool isChanged) { _isChangeSkill = isChanged; }
  bool IsLock() const { return _isLock; }
  void SetLock(bool isLock) { _isLock = isLock; }
  bool IsRuneAbility() const { return _isRuneAbility; }
  void SetRune(bool isRune) { _isRuneAbility = isRune; }
  bool IsRandomAbility() const { return _isRandomAbility; }
  void SetRandomAbility(bool isRandom) { _isRandomAbility = isRandom; }
  bool IsMainSkill() const { return _isMainSkill; }
  int32_t IdForMainSKill() const { return _idForMainSkill; }
  void SetMainSkillId(int32_t id);
  /// Whether all levels of its family count as one skill.
  bool IsGroupKey() const { return _isRandomAbility || _isMainSkill; }
  int32_t GradeForVarkelAbility() const { return _gradeForVarkelAbility; }
  bool IsHideMeter() const { return _isHideMeter; }
  void SetHideMeter(bool isHidden) { _isHideMeter = isHidden; }
  /// Whether it gives the hero a skill to cast; its name and description are then that skill's.
  bool IsActiveSKill() const;

  // What screens show.
  const std::string& Icon() const;
  void SetCustonIcon(std::string icon) { _customIcon = std::move(icon); }
  const Ref<::IconLoader>& IconLoader() const;
  std::string Name() const;
  std::string Desc() const;
  std::string DescPoint() const;    ///< Its value, as it stands behind the description.
  std::string DescPointEx() const;  ///< The last of the values inside the description.
  std::string TextProperties() const;
  void SetTextProperties(std::string text);
  void ClearDescPointForDisplay();
  std::string DescResult() const;
  std::string DescResultForMainSkill() const;
  std::string DescHeader() const;
  std::string DescDetailForRandomAbility() const;
  std::string DescDetailForRandomAbilityResultOnly() const;
  std::string DescDetailForMainSkill() const;

private:
  AbilityTexts& Texts() const;

  Ref<EquipSkillMaster> _master;
  E_AbilitySkillType _skillType{};
  int32_t _equipSkillId = 0, _userValue = 0;
  int32_t _level = 1, _addLevelForEquipSkill = 0, _rubyLevel = 0, _equipLevel = 0, _awakenLevel = 0;
  Handle<::DataEquip> _equip;
  int32_t _skillIndex = 0, _idForMainSkill = 0, _gradeForVarkelAbility = 0;
  bool _isOverSkill = false, _isChangeSkill = false, _isLock = false, _isRuneAbility = false;
  bool _isRandomAbility = false, _isMainSkill = false, _isHideMeter = false;

  std::optional<std::string> _customIcon;
  mutable Ref<::IconLoader> _iconLoader;
  int32_t _shownLevel = 1;  // this and the next: as they were at the last `UpdateLevel`
  bool _isShownAsRune = false;
  bool _isPointHidden = false;
  mutable std::unique_ptr<AbilityTexts> _texts;
};

using AbilityList = List<Ref<DataCharacterAbility>>;
