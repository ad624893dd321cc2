#pragma once
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "engine/ui/widgets/Button.h"
#include "framework/popup/PopupBase.h"
#include "ui/ability/RandomAbilityInventoryView.h"
#include "ui/skill/SkillListView.h"
#include "ui/skill/SkillPanelEquipView.h"

class DataCharacterHero;
class UserCharacterModel;

/// A hero's equipped skills by their kinds, and its abilities: to be looked at only.
class MainSkillEquipInfoPopup : public PopupBase {
public:
  /// The player's own, with a button to the picks of the run.
  Task<> ShowAsync(Ref<UserCharacterModel> character);
  Task<> ShowAsync(Ref<DataCharacterHero> data);

private:
  Handle<RandomAbilityInventoryView> _randomAbilityView;
  std::vector<Handle<SkillPanelEquipView>> _skills;  // attack, support, active skill
  Handle<Button> _close, _randomSelectInfo;
  FIELDS(_randomAbilityView, _skills, _close, _randomSelectInfo)
};

/// Skills to be looked at, those of the highest level first.
class MainSkillListViewPopup : public PopupBase {
public:
  Task<> ShowAsync(List<Ref<UserMainSkillModel>> skills);

private:
  Handle<SkillListView> _listView;
  Handle<Button> _close;
  FIELDS(_listView, _close)
};
