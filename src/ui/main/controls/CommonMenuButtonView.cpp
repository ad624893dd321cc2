/*
 * Runs the main menu's tabs and their marks for something new. InitiailzeAsync wires each item and
 * focuses the first tab; from then on a press moves the focus, stores the menu and sends it to the
 * subscribers, who bring up the panel. Each item watches the data of its own menu and raises its
 * mark, and focusing the item clears it. The back event and InvokeButton go through the button's
 * click, so they meet the same checks as a touch.
 */
#include "ui/main/controls/CommonMenuButtonView.h"

#include "base/App.h"
#include "battle/root/BattleManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/league/UserPvpModel.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillRepository.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/core/Waits.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/EquipEnums.h"
#include "master/item/EquipMaster.h"
#include "master/shop/ShopMaster.h"
#include "ui/kit/BattlePanelBase.h"
#include "ui/main/BattleUI.h"
#include "ui/main/side/ContentsButton.h"

namespace {
constexpr int32_t HighestMarkedGrade = 3;

/// They have no other use than to open chests in the shop.
bool HoldsChestTickets() {
  const auto items = New<UserItemUseCase>();
  return bool(ShopMaster::GetList().Find([&](auto& row) {
    // Only rows on display that cost a ticket count, and the player must hold enough for one
    // purchase.
    return row->IsShow == 1 && row->TicketId > 0 && items->GetModel(row->TicketId)->Count() >= row->TicketCount;
  }));
}

int32_t MasterGradeOf(const UserEquipEntity& piece) {
  auto row = EquipMaster::Get(piece.EquipId);
  // A piece without a master row gets the largest number, so it passes neither the comparison with
  // a grade nor the upper limit.
  return row ? row->Grade : INT32_MAX;
}
}  // namespace

void CommonMenuButtonViewItem::Awake() { ButtonClickEventHelper::SetClickSound(_button); }

void CommonMenuButtonViewItem::Initialize() {
  // Initialize may run again for the same item; without this, each data change would be handled
  // twice.
  _dispose.Dispose();
  Focus(false);
  // An item without a mark has nothing to raise, so it watches nothing.
  if (!_new) return;
  if (_menu == E_CommonMenu::Fusion) WatchFusion();
  if (_menu == E_CommonMenu::Character) WatchCharacter();
  if (_menu == E_CommonMenu::Shop) WatchShop();
  if (_menu == E_CommonMenu::Skill) WatchSkill();
  if (_menu == E_CommonMenu::League) WatchLeague();
}

void CommonMenuButtonViewItem::WatchFusion() {
  auto hero = PlaySession::CurrentHero();
  for (int32_t grade = 1; grade <= HighestMarkedGrade; ++grade) {
    // One grade with enough pieces is enough for the mark, so the higher ones needn't be counted.
    if (CheckFusionNew(*hero, grade)) break;
  }
  _dispose.Add(App::Repository()->Equip()->OnAdd().Subscribe(this, [this](const Ref<UserEquipEntity>& piece) {
    if (!IsFocus() && MasterGradeOf(*piece) <= HighestMarkedGrade) SetNewMark(true);  // the result of a fusion is seen
  }));
  _dispose.Add(OnClick().Subscribe(this, [this] { SetNewMark(false); }));
}

bool CommonMenuButtonViewItem::CheckFusionNew(const UserCharacterModel& hero, int32_t grade) {
  // An empty slot yields 0 in place of a Uid, so the list can be built without testing for gaps
  // later.
  auto worn = hero.Equips().Select([](auto& piece) { return piece ? piece->Uid() : 0; });
  auto spare = App::Repository()->Equip()->GetAll().Where(
      [&](auto& piece) { return piece->IsLock == 0 && !worn.Contains(piece->Uid) && MasterGradeOf(*piece) == grade; });
  // Strictly more than the configured count: if that were 2, two spare pieces of a grade would not
  // raise the mark, but three would.
  bool isEnough = spare.Count() > GlobalConfigMaster::GetInt(E_GlobalConfig::FusionMaterialCount);
  if (isEnough) SetNewMark(true);
  return isEnough;
}

void CommonMenuButtonViewItem::WatchCharacter() {
  if (!App::NewFlag()->NewEquipType.empty()) SetNewMark(true);
  // Here the mark can also go out: after a slot is checked, it follows whether any new equipment
  // type is left.
  _dispose.Add(BattleManager::Instance()->OnCheckedEquipSlot().Subscribe(
      this, [this](E_EquipSlot) { SetNewMark(!App::NewFlag()->NewEquipType.empty()); }));
  // Equipment and runes come from separate stores that report the same entity type, so one handler
  // serves both.
  for (auto& store : {App::Repository()->Equip(), App::Repository()->Rune()}) {
    _dispose.Add(store->OnAdd().Subscribe(this, [this](const Ref<UserEquipEntity>&) { SetNewMark(true); }));
  }
}

void CommonMenuButtonViewItem::WatchShop() {
  // Its offers turn every few hours, and one idle stage may last longer. Before the first visit nobody turns them.
  _dispose.Add(Interval(1, Clock::Real).Subscribe(this, [this](int64_t) {
    const bool isTurned = App::NewFlag()->TimeSale || New<UserTimeStampUseCase>()->IsDue(E_TIMESTAMP::SHOP_TIME_SALE);
    // This only raises the mark. If the player leaves the shop still holding enough tickets, it is
    // back within a second.
    if (!IsFocus() && (isTurned || HoldsChestTickets())) SetNewMark(true);
  }));
  _dispose.Add(OnClick().Subscribe(this, [this] { SetNewMark(false); }));
}

void CommonMenuButtonViewItem::WatchSkill() {
  auto skills = New<UserMainSkillUseCase>();
  // Covers what is already owned; the subscription below covers what is added later.
  if (skills->GetAll(true).Find([](auto& skill) { return skill->CanAwakening(); })) SetNewMark(true);
  _dispose.Add(App::Repository()->Skill()->OnAdd().Subscribe(this, [this, skills](int32_t id, int32_t) {
    auto skill = skills->GetModel(id);
    if (skill && skill->CanAwakening()) SetNewMark(true);
  }));
}

/// A week's reward is lost to who doesn't come for it within the next.
void CommonMenuButtonViewItem::WatchLeague() {
  // Run once now and again on each new day, since a reward may become due while the game stays
  // open.
  auto check = [this] {
    if (New<UserPvpUseCase>()->GetModel()->IsRewardWaiting()) SetNewMark(true);
  };
  check();
  _dispose.Add(PlaySession::CurrentUser()->OnNewDay().Subscribe(this, check));
}

void CommonMenuButtonViewItem::Focus(bool enable) {
  if (_focus) _focus->SetActive(enable);
  // Losing the focus leaves the mark alone, so news that came in the meantime stays visible.
  if (enable) SetNewMark(false);
}

void CommonMenuButtonViewItem::SetNewMark(bool on) {
  if (_new) _new->SetActive(on);
}

// Enabling never opens a locked content: with enable true and the shop still locked, its button
// stays off. The battle tab is left out, so there is a way back to it.
void CommonMenuButtonViewItem::SetButtonEnable(bool enable) {
  if (_menu == E_CommonMenu::Battle) return;
  if (_menu == E_CommonMenu::Shop) enable &= PlaySession::IsUnlock(E_Contents::Shop);
  if (_menu == E_CommonMenu::League) enable &= PlaySession::IsUnlock(E_Contents::League);
  if (_menu == E_CommonMenu::Skill) enable &= PlaySession::IsUnlock(E_Contents::Skill);
  _button->SetInteractable(enable);
}

Task<> CommonMenuButtonView::InitiailzeAsync(E_CommonMenu menu) {
  // Drops the wiring of an earlier call, or one press would be handled once for each call.
  _disable.Dispose();
  for (auto& item : _buttons) {
    item->Initialize();
    _disable.Add(item->OnClick().Subscribe(this, [this, item] { Press(item); }));
  }
  _disable.Add(BattlePanelBase::OnBack().Subscribe(this, [this] { InvokeButton(E_CommonMenu::Battle); }));
  // The menu given must have an item, as the result isn't tested. No menu event is sent here, so
  // subscribers don't hear of the first tab.
  Find(menu)->Focus(true);
  _currentMenu = menu;
  co_return;
}

Handle<CommonMenuButtonViewItem> CommonMenuButtonView::Find(E_CommonMenu menu) const {
  auto found = std::ranges::find(_buttons, menu, [](auto& item) { return item->Menu(); });
  return found == _buttons.end() ? nullptr : *found;
}

void CommonMenuButtonView::Press(const Handle<CommonMenuButtonViewItem>& pressed) {
  auto& ui = BattleUI::Instance();
  // A press is ignored on the open tab, while a panel switch is running, and after
  // DisableCommonMenu.
  if (pressed->IsFocus() || (ui && ui->Tabs().IsMainButtonLock()) || _disableClick) return;
  // The focus moves before the event goes out, so subscribers already see the new tab as current.
  for (auto& item : _buttons) item->Focus(item == pressed);
  _currentMenu = pressed->Menu();
  _subjectMenu.Send(_currentMenu);
}

void CommonMenuButtonView::InvokeButton(E_CommonMenu menu) {
  auto button = Find(menu)->Button();
  // Asked before the click, so a refused content neither changes the focus nor sends an event.
  if (ContentsButton::Refuses(button->GetNode())) return;
  if (button->IsInteractable() && button->GetNode().IsActive()) button->Click();
}

void CommonMenuButtonView::ShowTab(E_CommonMenu menu) { Find(menu)->GetNode().SetActive(true); }

void CommonMenuButtonView::SetNewMark(E_CommonMenu menu, bool on) {
  // Unlike ShowTab and InvokeButton, this accepts a menu without an item and does nothing.
  if (auto item = Find(menu)) item->SetNewMark(on);
}

void CommonMenuButtonView::SetButtonEnable(bool enable) {
  // The lock follows the argument alone, while each item also weighs whether its content is
  // unlocked.
  _lock->SetActive(!enable);
  for (auto& item : _buttons) item->SetButtonEnable(enable);
}

void CommonMenuButtonView::DisableCommonMenu() {
  SetButtonEnable(false);
  // SetButtonEnable passes over the battle tab, so this flag is what stops presses there too.
  // Enabling the buttons again doesn't clear it.
  _disableClick = true;
}
