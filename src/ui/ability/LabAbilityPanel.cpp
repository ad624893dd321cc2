/*
 * Shows a group of lab research as a chain of level cards and sells the next level. ShowAsync
 * fills the title, the points and the cards, fades in and leaves the stories to run by themselves.
 * A tap on a card's button goes through the list to ResearchAsync, which pays, raises the user's
 * level in the group, hands the new abilities to the hero in play and saves. The cards keep no
 * level of their own: each update gives them the user's current one.
 */
#include "ui/ability/LabAbilityPanel.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "domain/data/ability/DataLabAbility.h"
#include "domain/data/ability/DataLabAbilityGroup.h"
#include "domain/data/shop/DataPay.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/GrantedAbilities.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Format.h"
#include "engine/ui/layout/Layout.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/ability/LabAbilityMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Localize.h"
#include "ui/kit/CopyBeside.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/mission/MissionPopup.h"

namespace {

constexpr int32_t mainLabGroup = 1, labStoryStamps = 2000000;

/// One after the other, each only the first time.
Task<> TellLabStories(int32_t groupId, std::function<bool()> isWanted) {
  co_await PanelManager::Instance()->ShowStoryAnimation(E_StoryStamp::FirstLab, isWanted);
  // The group's own story has a stamp apart from the general one: group 1 gives "FirstLab1" with
  // stamp 2000001.
  co_await PanelManager::Instance()->ShowStoryAnimation(Format("FirstLab{0}", groupId), labStoryStamps + groupId,
                                                        isWanted);
}

}  // namespace

Task<> LabAbilityListViewItem::InitializeAsync(Ref<UserDataModel> user, Ref<DataLabAbility> data, int32_t currentLevel,
                                               bool isConnected) {
  _data = data;
  _isConnected = isConnected;
  UIExtension::LoadIcon(_icon, data);
  UIExtension::Set(_name, data->Name());
  UIExtension::Set(_desc, data->Desc());
  const int32_t needed = data->Master()->NeedLevel;
  // Both texts take the same number; the choice between them only tells whether the user's level
  // is still too low.
  UIExtension::Set(_needLevel,
                   user->Level() < needed ? E_Localize::RequireLevelNotEnoughFormat : E_Localize::RequireLevelFormat,
                   needed);
  return UpdateView(user, currentLevel);
}

Task<> LabAbilityListViewItem::UpdateView(Ref<UserDataModel> user, int32_t currentLevel) {
  // With level 3 reached, cards 1 to 3 count as reached, card 4 alone has the button, and cards
  // from 5 on have neither.
  const bool isReached = currentLevel >= _data->Master()->Level;
  _activateRoot->SetActive(isReached);
  _deactivateRoot->SetActive(!isReached);
  _connectLine->SetActive(_isConnected && isReached);
  UIExtension::SetActive(_unlockButton, currentLevel + 1 == _data->Master()->Level);
  return _payView->InitializeAsync(user, _data->Pay());
}

Task<> LabAbilityListView::InitializeAsync(int32_t groupId, Ref<UserDataModel> user, List<Ref<DataLabAbility>> items) {
  _groupId = groupId;
  // The list is emptied before the old cards are destroyed, so it starts from zero. The count
  // below relies on that to tell which card is the last.
  for (auto& card : std::exchange(_caches, {})) card->GetNode().Destroy();
  const int32_t currentLevel = user->GetLabAbilityLevel(groupId);
  for (auto& item : items) {
    auto card = CopyBeside(_itemTemplate);
    _caches.Add(card);
    // The card is already counted here: of 5 items the fourth gives 4 < 5 and is connected, the
    // fifth gives 5 < 5 and is not.
    co_await card->InitializeAsync(user, item, currentLevel, _caches.Count() < items.Count());
    card->OnClick().Subscribe(this, [this, card] { _subjectClick.Send(card); });
  }
  // The cards are laid out first, since the scrolling below goes by their sizes and places.
  Layout::Settle(_scroll->GetBox());
  Layout::Now(_scroll->Content());
  _scroll->ScrollTo(_scroll->Range());  // so that the last one reached comes in at the top
  // Level 0 gives place 0, the first card; level 3 of 10 gives place 2. A level above the number
  // of cards stops at the last one, and an empty list gives -1, which skips the scrolling.
  const int32_t last = std::min(std::max(1, currentLevel), _caches.Count()) - 1;
  if (last >= 0) _scroll->Reveal(*Box::Of(_caches[last]->GetNode()));
}

Task<> LabAbilityListView::UpdateView(Ref<UserDataModel> user) {
  for (auto& card : _caches) co_await card->UpdateView(user, user->GetLabAbilityLevel(_groupId));
}

void LabAbilityPanel::Awake() {
  ButtonClickEventHelper::OnClickEvent(_close, "se_close").Subscribe(this, [this] { return HideAsync(); });
  ButtonClickEventHelper::OnClickEvent(_quest).Subscribe(this, [this] { return VisitMissionsAsync(); });
  ButtonClickEventHelper::OnClickEvent(_info).Subscribe(
      this, [this] { return PopupExtension::ShowOkText(App::Popup(), _group->Desc()); });
  _listView->OnClick().Subscribe(this,
                                 [this](Handle<LabAbilityListViewItem> card) { return ResearchAsync(card->Data()); });
}

Task<> LabAbilityPanel::ShowAsync() {
  Begin();
  co_await InitializeAsync(New<DataLabAbilityGroup>(mainLabGroup));
  co_await FadeInAsync();
  // Not awaited, so that ShowAsync ends with the fade and not with the stories, which get a way to
  // ask whether the panel still shows.
  TellLabStories(mainLabGroup, [this] { return IsShow(); }).Forget();
}

Task<> LabAbilityPanel::InitializeAsync(Ref<DataLabAbilityGroup> group) {
  _group = group;
  UIExtension::Set(_title, group->Name());
  UIExtension::Set(_tip, group->Tip());
  // A group without such an item hides the icon, and ShowPoints then leaves the number alone.
  UIExtension::SetActive(_pointIcon, bool(group->NeedItem()));
  if (auto item = group->NeedItem()) UIExtension::LoadIcon(_pointIcon, item);
  ShowPoints();
  return _listView->InitializeAsync(group->GroupId(), PlaySession::CurrentUser(), group->List());
}

Task<> LabAbilityPanel::ResearchAsync(Ref<DataLabAbility> data) {
  const Handle<LabAbilityPanel> self = this;
  auto user = PlaySession::CurrentUser();
  const int32_t level = data->Master()->Level;
  // With level 3 held only the card of level 4 passes. Once that is bought, the same card compares
  // 4 with 5 and stops here.
  if (level != user->GetLabAbilityLevel(_group->GroupId()) + 1) co_return;  // a second tap
  if (user->Level() < data->Master()->NeedLevel)
    co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::NotEnoughUserLevel);
  auto pay = New<PayUseCase>(user, false);
  // A shortage is dealt with before the payment, so that it has its own message and doesn't end as
  // PayFail.
  if (Shortage::Stops(data->Pay()->PayItems(), E_Localize::LabAbilityNotEnoughItem)) co_return;
  if (!co_await pay->PayAsync(data->Pay()))
    co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::PayFail);

  App::Sound()->PlaySe("se_powerup");
  user->LevelupLabAbility(_group->GroupId());
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseLab, data->Pay(), {_group->GroupId(), level});
  // The hero's share is worked out anew from all of the user's lab levels, so it has to follow the
  // level-up.
  PlaySession::CurrentHero()->UpdateLabAbility(GrantedAbilities::OfLaboratory(user->LabAbility()));
  if (self) RefreshAsync().Forget();
  // The save comes last, when the payment and the new level are both in place.
  co_await IBattleProgress::Current().SaveToCloud();
}

Task<> LabAbilityPanel::VisitMissionsAsync() {
  const Handle<LabAbilityPanel> self = this;
  co_await MissionPopup::ShowChallengesAsync();
  co_await self->RefreshAsync();
}

// Keeps the cards and the place of the scroll; InitializeAsync would build the cards anew and
// scroll.
Task<> LabAbilityPanel::RefreshAsync() {
  ShowPoints();
  return _listView->UpdateView(PlaySession::CurrentUser());
}

void LabAbilityPanel::ShowPoints() {
  if (auto item = _group->NeedItem()) UIExtension::Set(_point, New<UserItemUseCase>()->GetHasCount(item));
}
