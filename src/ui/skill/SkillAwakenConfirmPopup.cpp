/*
 * Shows a skill's awakenings as rows and carries out one for each press of the button. ShowAsync
 * builds the rows and waits for the close button, while AwakenAsync changes the skill, stores and
 * logs it, and refreshes the view. The button isn't a close task, so several awakenings can be
 * made before the answer is given.
 */
#include "ui/skill/SkillAwakenConfirmPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleManager.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/UIExtensionIcons.h"

void SkillAwakenConfirmPopupItem::Initialize(int32_t level, std::string desc, bool isClear) {
  UIExtension::Set(_level, level);
  UIExtension::Set(_desc, std::move(desc));
  UpdateView(isClear);
}

Task<bool> SkillAwakenConfirmPopup::ShowAsync(Ref<UserMainSkillModel> skill) {
  _skill = skill;
  // Kept so that the answer can be found by comparing levels at the end, however many awakenings
  // were made.
  const int32_t before = skill->AwakenLevel();
  const auto infos = skill->Data()->GetAwakenInfos();
  UIExtension::Set(_title, skill->Data()->Name());
  for (int32_t index = 0; auto& row : _caches.Resize(_template, size_t(infos.Count()))) {
    // Level numbers start at 1 and the index at 0: with two awakenings done, indexes 0 and 1 are
    // marked, which are levels 1 and 2.
    row->Initialize(index + 1, infos[index], index < before);
    ++index;
  }
  UpdateView();
  ButtonClickEventHelper::OnClickEvent(_awakeButton).Subscribe(this, [this] { return AwakenAsync(); });
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);

  co_await PopupBase::ShowAsync();
  // The last finished row is centred, so level 4 asks for index 3. Below three the list stays
  // where it is.
  if (before >= 3) UIExtension::MoveToCenterByIndex(*_scrollRect, before - 1, infos.Count());
  co_await WaitInputAsync();
  co_await HideAsync();
  co_return skill->AwakenLevel() > before;
}

Task<> SkillAwakenConfirmPopup::AwakenAsync() {
  if (!_skill->CanAwakening()) co_return;
  // Read before the awakening, so that the log holds the card count from both before and after.
  const int32_t cards = _skill->CardCount();
  _skill->Awakening();
  New<UserMainSkillUseCase>()->Update(_skill);
  New<UserLogUseCase>()->Log(E_LogEvent::SkillAwaken,
                             {_skill->AwakenLevel(), _skill->Id(), cards, _skill->CardCount()});
  // The window can also be used while no battle exists.
  if (auto battle = BattleManager::Instance()) battle->SendSkillAwaken(_skill);
  App::Sound()->PlaySe("se_upgrade");
  UpdateView();
  _fxLevelUp->Play();
  co_await IBattleProgress::Current().SaveToCloud();
}

void SkillAwakenConfirmPopup::UpdateView() {
  _iconView->InitializeAsync(_skill).Forget();
  for (int32_t level = 1; auto& row : _caches.Shown()) row->UpdateView(_skill->AwakenLevel() >= level++);
  // Asked anew after each awakening, so the button goes off once the skill can't be awakened
  // further.
  _awakeButton->SetInteractable(_skill->CanAwakening());
}
