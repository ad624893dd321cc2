/*
 * Declares the awakening window and the row it repeats. The window keeps the skill and its row
 * copies as shared state: ShowAsync fills both, and UpdateView reads them again after each
 * awakening.
 */
#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/effects/GrowthEffect.h"
#include "ui/kit/icons/SkillIconView.h"

class UserMainSkillModel;

/// One awakening and what it gives.
class SkillAwakenConfirmPopupItem : public Component {
public:
  // `level` counts from 1 and is the number shown. The texts are set once here, and later changes
  // go through UpdateView, which touches the mark alone.
  void Initialize(int32_t level, std::string desc, bool isClear);
  void UpdateView(bool isClear) { _completeMark->SetActive(isClear); }

private:
  Handle<Text> _level, _desc;
  Handle<Node> _completeMark;
  FIELDS(_level, _desc, _completeMark)
};

/// Awakens a skill for its cards, as often as they last.
class SkillAwakenConfirmPopup : public PopupBase {
public:
  /// Answers whether it was awakened.
  Task<bool> ShowAsync(Ref<UserMainSkillModel> skill);

private:
  // Does nothing if the skill can't be awakened at that moment.
  Task<> AwakenAsync();
  void UpdateView();

  Ref<UserMainSkillModel> _skill;
  // In order of level, which UpdateView relies on when it counts through them.
  RowCopies<SkillAwakenConfirmPopupItem> _caches;

  Handle<SkillAwakenConfirmPopupItem> _template;
  Handle<ScrollView> _scrollRect;
  Handle<SkillIconView> _iconView;
  Handle<Text> _title;
  Handle<Button> _awakeButton, _close;
  Handle<GrowthEffect> _fxLevelUp;
  FIELDS(_template, _scrollRect, _iconView, _title, _awakeButton, _close, _fxLevelUp)
};
