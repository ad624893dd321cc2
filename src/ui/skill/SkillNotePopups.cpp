/*
 * Two windows that fill their title, description and icon from the given data and then wait until
 * they are closed. The icon is awaited before that, so neither window is shown with its picture
 * still loading.
 */
#include "ui/skill/SkillNotePopups.h"

#include "base/screen/UIExtension.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/data/skill/DataMainSkill.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> ActiveSkillDetailPopup::ShowAsync(Ref<DataMainSkill> data) {
  SetTitle(data->Name());
  UIExtension::Set(_desc, data->Desc());
  co_await _icon->InitializeAsync(data);
  co_await ShowUntilClosed(this);
}

Task<> RelicDetailPopup::ShowAsync(Ref<DataHeroSkill> heroSkill) {
  SetTitle(heroSkill->Name());
  UIExtension::Set(_desc, heroSkill->Master()->Desc);
  co_await UIExtension::LoadIconAsync(_icon, heroSkill);
  co_await ShowUntilClosed(this);
}
