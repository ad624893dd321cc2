#pragma once
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "framework/popup/PopupBase.h"
#include "ui/skill/SkillPanelEquipView.h"

/// Asks into which slot a skill shall go.
class ActiveSkillSelectSlotPopup : public PopupBase {
public:
  /// `slots` has null for an empty one, and may end early. Answers the index of one of the first `slotCount`, or -1.
  Task<int32_t> ShowAsync(List<Ref<UserMainSkillModel>> slots, int32_t slotCount, int32_t maxSlot);

private:
  Handle<SkillPanelEquipViewItem> _template;
  Handle<Stack> _layout;
  Handle<Node> _tip;
  FIELDS(_template, _layout, _tip)
};
