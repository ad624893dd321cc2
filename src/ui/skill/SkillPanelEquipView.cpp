/*
 * Draws a row of slots, either the player's own with locks or a plain list of skill data. Both
 * forms first replace the slots through `MakeSlots`, then fill them one after the other and
 * subscribe to the taken ones. Taps of the two forms leave through separate subjects.
 */
#include "ui/skill/SkillPanelEquipView.h"

#include "domain/data/skill/DataMainSkill.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "ui/kit/CopyBeside.h"

Task<> SkillPanelEquipViewItem::InitializeAsync(Ref<UserMainSkillModel> data) {
  _data = data;
  _lock->SetActive(false);
  return _iconView->InitializeAsync(data);
}

Task<> SkillPanelEquipViewItem::InitializeAsync(Ref<DataMainSkill> data) {
  _lock->SetActive(false);
  return _iconView->InitializeAsync(data);
}

void SkillPanelEquipViewItem::SetEmpty() {
  _data = nullptr;
  _iconView->SetEmpty();
  _lock->SetActive(false);
}

// The icon's node is hidden here and `SetEmpty` doesn't show it again; that works because the rows
// make new slots for each filling.
void SkillPanelEquipViewItem::SetLock() {
  _data = nullptr;
  _iconView->GetNode().SetActive(false);
  _lock->SetActive(true);
}

Task<> SkillPanelEquipView::InitializeAsync(List<Ref<UserMainSkillModel>> skills, int32_t unlockCount,
                                            int32_t maxSlot) {
  MakeSlots(maxSlot);
  _tip->SetActive(unlockCount < maxSlot);
  // With `maxSlot` 5, `unlockCount` 3 and two skills, slots 0 and 1 are taken, 2 is empty, and 3
  // and 4 are locked. The lock is tested first, so a skill at a locked index isn't drawn.
  for (int32_t index = 0; index < maxSlot; ++index) {
    auto slot = _slots[index];
    auto skill = index < skills.Count() ? skills[index] : nullptr;
    if (index >= unlockCount) {
      slot->SetLock();
    } else if (!skill) {
      slot->SetEmpty();
    } else {
      co_await slot->InitializeAsync(skill);
      slot->OnClick().Subscribe(this, [this, skill] { _subjectClick.Send(skill); });
    }
  }
}

Task<> SkillPanelEquipView::InitializeAsync(List<Ref<DataMainSkill>> skills) {
  MakeSlots(skills.Count());
  _layout->GetNode().SetActive(!skills.empty());
  _tip->SetActive(skills.empty());
  for (int32_t index = 0; auto& skill : skills) {
    auto slot = _slots[index++];
    if (!skill) {
      slot->SetEmpty();
      continue;
    }
    co_await slot->InitializeAsync(skill);
    slot->OnClick().Subscribe(this, [this, skill] { _subjectClickData.Send(skill); });
  }
}

// `data` serves just to find the slot by id. What is drawn is the model the slot already holds, so
// changes made to a different copy don't appear.
Task<> SkillPanelEquipView::UpdateView(Ref<UserMainSkillModel> data) {
  for (auto& slot : _slots) {
    if (slot->Data() && slot->Data()->Id() == data->Id()) co_return co_await slot->UpdateViewAsync();
  }
}

void SkillPanelEquipView::MakeSlots(int32_t count) {
  for (auto& slot : std::exchange(_slots, {})) slot->GetNode().Destroy();
  // Up to 4 slots keep full size, and each further one takes 13 percent off: 6 slots give 1 - 0.26
  // = 0.74.
  const float scale = 1 - 0.13f * float(std::max(0, count - 4));
  _layout->SetSpacing(count > 4 ? 0 : 20);
  _layout->GetNode().SetLocalScale({scale, scale, scale});
  while (_slots.Count() < count) _slots.Add(CopyBeside(_template));
}
