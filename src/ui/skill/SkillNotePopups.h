#pragma once
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/icons/SkillIconView.h"

class DataHeroSkill;
class DataMainSkill;

/// A main skill's cell and description.
class ActiveSkillDetailPopup : public PopupBase {
public:
  Task<> ShowAsync(Ref<DataMainSkill> data);

private:
  Handle<Text> _desc;
  Handle<SkillIconView> _icon;
  FIELDS(_desc, _icon)
};

/// A hero skill's icon, and its description as the table has it.
class RelicDetailPopup : public PopupBase {
public:
  Task<> ShowAsync(Ref<DataHeroSkill> heroSkill);

private:
  Handle<Text> _desc;
  Handle<Image> _icon;
  FIELDS(_desc, _icon)
};
