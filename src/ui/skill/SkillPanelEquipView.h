#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/layout/Stack.h"
#include "ui/kit/icons/SkillIconView.h"

class DataMainSkill;
class UserMainSkillModel;

/// One slot for a main skill: taken, empty or locked. Its piece is `SkillSlot`.
class SkillPanelEquipViewItem : public Component {
public:
  Task<> InitializeAsync(Ref<UserMainSkillModel> data);
  /// One that isn't the player's: `Data` stays null.
  Task<> InitializeAsync(Ref<DataMainSkill> data);
  Task<> UpdateViewAsync() { return _iconView->InitializeAsync(_data); }
  void SetEmpty();
  void SetLock();
  Observable<>& OnClick() { return _iconView->OnClick(); }
  const Ref<UserMainSkillModel>& Data() const { return _data; }

private:
  Ref<UserMainSkillModel> _data;
  Handle<SkillIconView> _iconView;
  Handle<Node> _lock;
  FIELDS(_iconView, _lock)
};

/// The slots of one kind of main skill in a row, which shrinks where they are many. Its piece is `SkillSlots`.
class SkillPanelEquipView : public Component {
public:
  /// The player's own: null entries are empty slots, and those from `unlockCount` on are locked.
  Task<> InitializeAsync(List<Ref<UserMainSkillModel>> skills, int32_t unlockCount, int32_t maxSlot);
  /// Any hero's: a slot for each entry, or a note that there is none.
  Task<> InitializeAsync(List<Ref<DataMainSkill>> skills);
  /// Draws the slot of this skill again, if it has one.
  Task<> UpdateView(Ref<UserMainSkillModel> data);

  // Taps on taken slots, of the first form and of the second.
  Observable<Ref<UserMainSkillModel>>& OnClick() { return _subjectClick; }
  Observable<Ref<DataMainSkill>>& OnClickData() { return _subjectClickData; }

private:
  void MakeSlots(int32_t count);

  Subject<Ref<UserMainSkillModel>> _subjectClick;
  Subject<Ref<DataMainSkill>> _subjectClickData;
  List<Handle<SkillPanelEquipViewItem>> _slots;

  Handle<SkillPanelEquipViewItem> _template;
  Handle<Stack> _layout;
  Handle<Node> _tip;
  FIELDS(_template, _layout, _tip)
};
