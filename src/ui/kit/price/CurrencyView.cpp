/*
 * Runs the one currency bar that windows share. Some currencies have an entry of their own that
 * follows the user's amounts, and other items borrow free slots. The ShowAsync overloads clear the
 * bar, turn on what is wanted and end in Appear. Windows that borrow the bar through Lend form a
 * stack: the last one decides what it shows, and when it hides, the bar returns to the one before
 * or disappears.
 */
#include "ui/kit/price/CurrencyView.h"

#include <algorithm>
#include <ranges>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/shop/DataPay.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemRepository.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "framework/popup/PopupManager.h"
#include "master/define/Const.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_Contents.h"
#include "master/define/ShopEnums.h"

namespace {
// What is listed here needs a case in FixedEntry and a follow call in Initialize, or it could be
// neither hidden nor kept up to date.
constexpr E_PayType fixedCurrencies[] = {E_PayType::Coin,   E_PayType::Gem,         E_PayType::PayGem,
                                         E_PayType::Ruby,   E_PayType::AscendPoint, E_PayType::VarkelPoint,
                                         E_PayType::Mileage};
}

Handle<CurrencyView> CurrencyView::Instance() {
  static Handle<CurrencyView> bar;
  // Made at first use, and again if the bar has been destroyed.
  if (!bar) bar = Prefab::Load("Prefab/UI/CurrencyView")->CopyTo(Scenes::Permanent()->Top())->Get<CurrencyView>();
  // Another user in a running session makes it subscribe anew. Without a session, a bar that has a
  // user keeps it.
  if (!bar->_userDataModel || (App::Session() && bar->_userDataModel != PlaySession::CurrentUser()))
    bar->Initialize(PlaySession::CurrentUser());
  return bar;
}

// A window that lends again keeps its place and its one subscription, and just replaces what it
// shows. If A lends, then B, then A again, A's new choice is stored but B's stays in view until B
// hides.
void CurrencyView::Lend(PopupBase& window, std::function<void(CurrencyView&)> show) {
  std::erase_if(_holders, [](auto& holder) { return !holder.Window; });
  auto holder = std::ranges::find(_holders, &window, [](auto& each) { return each.Window.get(); });
  if (holder == _holders.end()) {
    window.OnHideStart().Subscribe(this, [this, &window] { TakeBack(window); });
    holder = _holders.insert(holder, Holder(&window));
  }
  holder->Show = std::move(show);
  if (holder == std::prev(_holders.end())) holder->Show(*this);
}

// If a window lower in the stack closes, the top one is simply shown again. Windows that are
// already gone are dropped as well, so back() is one that still exists.
void CurrencyView::TakeBack(const PopupBase& window) {
  std::erase_if(_holders, [&](auto& holder) { return !holder.Window || holder.Window == &window; });
  _holders.empty() ? HideAsync().Forget() : _holders.back().Show(*this);
}

void CurrencyView::Initialize(Ref<UserDataModel> user) {
  _userDataModel = user;
  // Ends the subscriptions to the former user, whose changes would otherwise still be written into
  // the entries.
  _following.Dispose();
  auto follow = [this](E_PayType currency, int64_t amount, auto& changes) {
    // The entry starts with the present amount, because the subscription brings later changes.
    auto entry = FixedEntry(currency);
    entry->Initialize(currency, amount);
    _following.Add(changes.Subscribe(this, [entry](int64_t now) { entry->SetCount(now); }));
  };
  follow(E_PayType::Coin, user->Coin(), user->OnUpdateCoin());
  follow(E_PayType::Gem, user->Gem(), user->OnUpdateGem());
  follow(E_PayType::PayGem, user->PayGem(), user->OnUpdatePayGem());
  follow(E_PayType::Ruby, user->Ruby(), user->OnUpdateRuby());
  follow(E_PayType::AscendPoint, user->AscendPoint(), user->OnUpdateAscendPoint());
  follow(E_PayType::VarkelPoint, user->VarkelPoint(), user->OnUpdateVarkelPoint());
  follow(E_PayType::Mileage, user->Mileage(), user->OnMileage());
  _following.Add(App::Repository()->Item()->OnUpdate().Subscribe(
      this, [this](const Ref<UserItemEntity>& item) { UpdateCustomItemCount(New<UserItemModel>(item)); }));
  _following.Add(
      PlaySession::CurrentEnergy()->OnUpdateRecovery().Subscribe(this, [this](const Ref<UserRecoveryModel>& energy) {
        // Energy grows with time, so the amount is worked out now and wrapped as an item, which
        // lets it take the same way as other items.
        const auto held = New<UserItemEntity>(Const::ITEM_ID_ENERGY, energy->GetPointByTimeElapsed());
        UpdateCustomItemCount(New<UserItemModel>(held));
      }));
  // A bar that has just been filled starts hidden, without an animation.
  HideAsync(true).Forget();
}

// Null means that the currency has no entry of its own, which sends InitDateItem on to the slots.
Handle<CurrencyViewItem> CurrencyView::FixedEntry(E_PayType currency) const {
  switch (currency) {
    case E_PayType::Coin: return _currencyCoin;
    case E_PayType::Gem: return _currencyGem;
    case E_PayType::PayGem: return _currencyGemPay;
    case E_PayType::Ruby: return _currencyRuby;
    case E_PayType::AscendPoint: return _currencyAscend;
    case E_PayType::VarkelPoint: return _currencyVarkelPoint;
    case E_PayType::Mileage: return _currencyMileage;
    default: return nullptr;
  }
}

// ---- Showing

Task<> CurrencyView::ShowAsync() {
  BaseActive();
  return Appear(true);
}

Task<> CurrencyView::ShowAsync(Ref<DataItem> item, bool forceAnimation) {
  ResetAll();
  InitDateItem(item);
  return Appear(forceAnimation);
}

Task<> CurrencyView::ShowAsync(Ref<DataItem> item, bool gem, bool ruby, bool ascend) {
  ResetAll();
  UIExtension::SetActive(_currencyGem, gem);
  UIExtension::SetActive(_currencyRuby, ruby);
  UIExtension::SetActive(_currencyAscend, ascend);
  // The item is shown with the count it brings, not with what the player holds as in InitDateItem.
  _currencyItems.at(0)->Initialize(item);
  UIExtension::SetActive(_currencyItems[0], true);
  return Appear(false);
}

Task<> CurrencyView::ShowAsync(Ref<DataPay> pay) {
  ShowEntries(pay->GetHasItems(_userDataModel));
  return Appear(false);
}

Task<> CurrencyView::ShowAsync(List<Ref<DataItem>> items) {
  ShowEntries(items);
  return Appear(true);
}

Task<> CurrencyView::Appear(bool forceAnimation) {
  GetNode().SetActive(true);
  // A bar already in view just swaps its entries, unless the caller forces the animation. The
  // exchange also marks it as shown before the wait, which HideAsync relies on.
  if (!std::exchange(_isShow, true) || forceAnimation) co_await _animation->PlayAsync();
}

Task<> CurrencyView::HideAsync(bool direct) {
  _isShow = false;
  if (direct) {
    _animation->Stop();
  } else {
    co_await _animation->PlayBackAsync();
  }
  // A ShowAsync during the play-back sets _isShow again, and the bar must then stay on.
  if (!_isShow) GetNode().SetActive(false);
}

// ---- Entries

void CurrencyView::ShowEntries(const List<Ref<DataItem>>& items) {
  ResetAll();
  for (auto item : items) InitDateItem(item);
}

void CurrencyView::InitDateItem(const Ref<DataItem>& item) {
  const E_PayType currency = ConstExtension::ConvertPayType(item->ItemId());
  if (currency == E_PayType::PayGem) _currencyGemPay->Initialize(currency, _userDataModel->PayGem());
  // Entries of their own already follow the user, so turning them on is enough.
  if (auto entry = FixedEntry(currency)) return UIExtension::SetActive(entry, true);

  // A slot is free while it is hidden, so ResetAll has to come before a new set. Once all are
  // taken, further items are left out: with two slots, a third such item doesn't appear.
  auto slot = std::ranges::find_if(_currencyItems, [](auto& entry) { return !entry->GetNode().IsSelfActive(); });
  if (slot == _currencyItems.end()) return;
  // The caller's item may be part of a price, and keeps its count.
  const int64_t held = currency == E_PayType::Energy ? PlaySession::CurrentEnergy()->GetPointByTimeElapsed()
                                                     : New<UserItemUseCase>()->GetModel(item->ItemId())->Count();
  (*slot)->Initialize(New<DataItem>(item->ItemId(), held));
  UIExtension::SetActive(*slot, true);
}

void CurrencyView::UpdateCustomItemCount(const Ref<UserItemModel>& model) {
  // Finds the slot by the item's id; a change to an item that no slot holds is ignored.
  auto slot = std::ranges::find(_currencyItems, model->ItemId(), [](auto& entry) { return entry->ItemIndex(); });
  if (slot != _currencyItems.end()) (*slot)->SetCount(model->Count());
}

void CurrencyView::BaseActive() {
  ResetAll();
  for (auto& entry : {_currencyCoin, _currencyGem, _currencyAscend}) UIExtension::SetActive(entry, true);
  // Ruby joins the basic set only once its content is unlocked.
  UIExtension::SetActive(_currencyRuby, PlaySession::IsUnlock(E_Contents::EquipRubySystem));
}

// Each new set starts from here, or entries of the former one would stay in view.
void CurrencyView::ResetAll() {
  for (E_PayType currency : fixedCurrencies) UIExtension::SetActive(FixedEntry(currency), false);
  ResetItem();
}

void CurrencyView::ResetItem() {
  for (auto& slot : _currencyItems) UIExtension::SetActive(slot, false);
}
