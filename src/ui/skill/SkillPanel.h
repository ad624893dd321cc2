#pragma once
#include "base/App.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "engine/ui/widgets/Image.h"
#include "framework/ui/TabButtonController.h"
#include "master/define/SkillEnums.h"
#include "ui/kit/BattlePanelBase.h"
#include "ui/skill/SkillListView.h"
#include "ui/skill/SkillPanelEquipView.h"

class UserMainSkillUseCase;

/// The tab of the main skills, one kind at a time: learns them from their cards, opens their windows, and puts them
/// into the hero's slots.
class SkillPanel : public BattlePanelBase {
public:
  using Skill = Ref<UserMainSkillModel>;
  using Skills = List<Skill>;

  /// Once. `skills` are all of the game, learned or not.
  Task<> InitializeAsync(Skills skills);
  /// From now on it works with these models.
  Task<> UpdateAsync(Skills skills);
  /// Fills it from the stores, and shows it.
  Task<> OpenAsync();

  // From whichever panel: its windows may stay open when the next battle has begun, with a panel of its own.
  /// The skill that was put into a slot, and the one that has left it; either may be null.
  static Observable<Skill, Skill>& OnChangeSkill() { return _subjectChangeSkill; }
  /// Its level or awakening has changed.
  static Observable<Skill>& OnSkillUpdate() { return _subjectSkillUpdate; }

private:
  Task<> ShowGroupAsync(E_MainSkillSlot group);
  Task<> InitEquipSkillView();
  void FollowCards(int32_t id);
  void MarkIfNew(const Skill& skill);

  Task<> OpenFromListAsync(Skill skill);
  Task<> ShowDetailPopup(Skill skill);
  Task<> SelectSlotAsync(Skill skill);
  void UnEquip(const Skill& skill);
  void FinishSlotChange(const Skill& added, const Skill& removed);
  void ApplyToHero(const Skills& equipped) const;

  List<int32_t> EquippedIds() const;
  /// By slot, with null for an empty one.
  Skills Slots() const;
  Skills EquippedInListOrder() const;

  Ref<UserMainSkillUseCase> _useCase;
  Skills _skills;
  E_MainSkillSlot _group = E_MainSkillSlot::Attack;
  bool _isDetailOpen = false;
  static inline Subject<Skill, Skill> _subjectChangeSkill;
  static inline Subject<Skill> _subjectSkillUpdate;

  Handle<SkillListView> _listView;
  Handle<SkillPanelEquipView> _equipView;
  Handle<Image> _slotType;
  Handle<TabButtonController> _tabs;
  std::vector<Handle<Node>> _newMarks;  // by tab
  FIELDS(_listView, _equipView, _slotType, _tabs, _newMarks)
};
