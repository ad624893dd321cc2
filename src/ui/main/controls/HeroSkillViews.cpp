/*
 * Plays skill notices one at a time: waiting skills stand in a queue, and a frame with no notice
 * running takes the one at the front. The lottery item below only keeps its skill and shows the
 * name.
 */
#include "ui/main/controls/HeroSkillViews.h"

#include "domain/data/skill/DataHeroSkill.h"
#include "engine/core/Waits.h"
#include "engine/ui/InterfaceTweens.h"
#include "master/hero/HeroSkillMaster.h"
#include "ui/kit/UIExtensionIcons.h"

void GetSkillInfoView::Show(Ref<DataHeroSkill> skill) { _queue.push_back(std::move(skill)); }

void GetSkillInfoView::Update() {
  if (_isPlaying || _queue.empty()) return;
  Ref<DataHeroSkill> next = _queue.front();
  _queue.pop_front();
  ShowAsync(next).Forget();
}

Task<> GetSkillInfoView::ShowAsync(Ref<DataHeroSkill> skill) {
  if (std::exchange(_isPlaying, true)) co_return Show(skill);
  co_await UIExtension::LoadIconAsync(_icon, skill);
  _group->SetAlpha(0);
  UIExtension::Set(_title, skill->Name());
  UIExtension::Set(_desc, skill->Desc());
  co_await NextFrame();

  FadeTo(_group, 1, 0.2f);
  co_await Delay(2);
  FadeTo(_group, 0, 0.2f);
  // The fade takes 0.2 s of this, so 0.3 s stay empty before the next notice may start.
  co_await Delay(0.5f);
  _isPlaying = false;
}

void HeroSkillLotteryViewItem::Initialize(Ref<HeroSkillMaster> master) {
  _data = std::move(master);
  UIExtension::Set(_text, _data->Name);
}
