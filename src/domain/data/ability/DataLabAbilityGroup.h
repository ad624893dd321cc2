#pragma once
#include <string>

#include "engine/core/List.h"

class DataCharacterAbility;
class DataItem;
class DataLabAbility;
class UserDataModel;
struct LabAbilityMaster;

/// One line of research. Researched to some level, it gives all that its rows give up to there.
class DataLabAbilityGroup : public Object {
public:
  explicit DataLabAbilityGroup(int32_t groupid);

  int32_t GroupId() const { return _groupId; }
  void SetGroupId(int32_t id) { _groupId = id; }
  std::string Name() const;
  std::string Tip() const;
  std::string Desc() const;
  // Both by ascending level.
  const ::List<Ref<LabAbilityMaster>>& Masters() const { return _masters; }
  const ::List<Ref<DataLabAbility>>& List() const { return _levels; }
  /// What the first level is paid with; null where it costs no item.
  Ref<DataItem> NeedItem() const;

  /// What every hero gets. A row whose ability the tables lack gives a null entry.
  ::List<Ref<DataCharacterAbility>> GetAbilities(int32_t level) const;
  ::List<int32_t> GetUnlockRandomAbilities(int32_t level) const;
  ::List<int32_t> GetUnlockSpecialAbilities(int32_t level) const;

  /// Null where all is researched.
  Ref<DataLabAbility> GetNextLabAbility(int32_t level) const;
  /// Whether the player has the level and the price for the next step.
  bool CanUpgrade(const Ref<UserDataModel>& userDataModel) const;

private:
  ::List<int32_t> SkillIdsUpTo(int32_t level, std::string_view applyType) const;

  int32_t _groupId;
  ::List<Ref<LabAbilityMaster>> _masters;
  ::List<Ref<DataLabAbility>> _levels;
};
