#pragma once
#include <optional>
#include <string>

#include "domain/data/skill/ILinkEquip.h"
#include "engine/core/Handle.h"
#include "engine/core/List.h"
#include "master/define/CharacterEnums.h"

enum class E_TimeEffect : int32_t;
class DataCharacterAbility;
class DataCharacterEnemy;
class DataEquip;
class DataHeroSkill;
class MissileShooter;
struct ConditionPropertyUp;
struct TimeEffectMaster;

/// A buff, a debuff or a crowd-control state as its applier hands it to the target: kind, strength, duration, chance,
/// and where it comes from.
class DataTimeEffect : public ILinkEquip {
public:
  /// `userValue` is the roll in thousandths, 0 for none.
  DataTimeEffect(Ref<TimeEffectMaster> master, int32_t level, const Ref<DataEquip>& linkedEquip, int32_t userValue);
  /// The effect of a passive skill; an empty key means the skill's own. Throws where that has no row.
  DataTimeEffect(const Ref<DataHeroSkill>& heroSkill, const std::string& skillId);
  /// The same, but null where there is no row.
  static Ref<DataTimeEffect> TryCreate(const Ref<DataHeroSkill>& heroSkill, const std::string& skillId = "");

  static int32_t GetSkillValueByRune(const Ref<TimeEffectMaster>& master, int32_t userValue, int32_t level);

  const Ref<TimeEffectMaster>& Master() const { return _master; }
  E_TimeEffect EffectType() const { return _effectType; }
  E_CharacterPosition AttachPosition() const { return _attachPosition; }
  int32_t Level() const { return _level; }
  /// Thousandths or an amount, by the kind.
  int32_t SkillValue() const { return _skillValue; }
  /// Seconds.
  float Time() const { return _time; }
  void SetTime(float seconds) { _time = seconds; }
  int32_t UserValue() const { return _userValue; }
  void SetUserValue(int32_t value) { _userValue = value; }
  bool IsOverlap() const { return MaxOverlap() > 0; }
  int32_t MaxOverlap() const;
  /// Thousandths. Null for a target that is no enemy.
  int32_t GetProb(const Ref<DataCharacterEnemy>& enemy) const;

  /// As it acts on this target: a boss may bear it better. Null for a target that is no enemy.
  Ref<DataTimeEffect> Against(const Ref<DataCharacterEnemy>& enemy);

  /// Effects with the same one count as stacks of each other. It stays when the equipment behind it has gone.
  std::string GetKey() const override;
  Ref<DataEquip> LinkedEquip() const override;
  Ref<DataCharacterAbility> LinkedAbility() const override { return _linkedAbility; }
  int32_t LinkMainSkillId() const override { return _linkMainSkillId; }
  void SetLinkEquip(const Ref<DataEquip>& equip);
  void SetLinkAbility(Ref<DataCharacterAbility> ability) { _linkedAbility = std::move(ability); }
  void SetMainSkillId(int32_t id) { _linkMainSkillId = id; }
  bool IsOverSkill() const { return _isOverSkill; }
  void SetIsOverSkill(bool isOverSkill) { _isOverSkill = isOverSkill; }
  int32_t SkillIndex() const { return _skillIndex; }
  void SetSkillIndex(int32_t index) { _skillIndex = index; }

  /// What the kinds that deal damage multiply their value with, mostly the applier's attack.
  int64_t CustomValueByExternal() const { return _customValue; }
  void SetCustomValueByExternal(int64_t value) { _customValue = value; }
  /// `SetParent` leaves this value alone.
  void SetCustomValue(int64_t value);
  /// The applier's present attack, and its team.
  void SetParent(int64_t attack, E_Team team);
  E_Team MyTeam() const { return _myTeam; }
  void SetTeam(E_Team team) { _myTeam = team; }

  /// Who answers for the damage that the effect deals. May be null.
  const Handle<MissileShooter>& Shooter() const { return _shooter; }
  void SetShooter(Handle<MissileShooter> shooter) { _shooter = std::move(shooter); }

  /// Passed on to the damage that the effect deals.
  const List<Ref<ConditionPropertyUp>>& ConditionPropertiesByExternal() const { return _conditionProperties; }
  /// Takes a copy of the list.
  void SetConditionPropertyForCC(const List<Ref<ConditionPropertyUp>>& properties);

private:
  Ref<TimeEffectMaster> _master;
  E_TimeEffect _effectType;
  E_CharacterPosition _attachPosition;
  int32_t _level, _userValue, _skillValue = 0;
  float _time = 0;
  Handle<DataEquip> _linkedEquip;  // a weapon owns its effects through its projectiles
  std::optional<int32_t> _linkedEquipId;
  Ref<DataCharacterAbility> _linkedAbility;
  int32_t _linkMainSkillId = 0, _skillIndex = 0;
  int64_t _customValue = 0;
  E_Team _myTeam = E_Team::Neutral;
  Handle<MissileShooter> _shooter;
  List<Ref<ConditionPropertyUp>> _conditionProperties;
  bool _isOverSkill = false, _isCustom = false;
};
