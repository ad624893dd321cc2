/*
 * Lists the heroes, keeps one of them in focus and offers what can be done with it: fight as it,
 * grow it, buy it or wear its look. ShowAsync fills the list, focuses the fighting hero's cell and
 * wires the buttons, whose handlers look up the focused hero when they are clicked. A new fighter
 * or a new look is written to the session's user and hero first, and only then is the fighting
 * hero rebuilt. A change of hero, by choice or by purchase, also closes the window.
 */
#include "ui/hero/select/CharacterSelectPopup.h"

#include <set>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundExtension.h"
#include "base/sound/SoundManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/shop/DataShop.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Format.h"
#include "framework/popup/PopupManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/hero/HeroMaster.h"
#include "master/text/Localize.h"
#include "ui/hero/FightingHero.h"
#include "ui/hero/select/CharacterDetailPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/PanelManager.h"
#include "ui/shop/ShopPanel.h"
#include "ui/shop/ShopProcess.h"

namespace {
/// With the stats of its levels alone.
Ref<DataCharacterHero> BareHero(const Ref<HeroMaster>& row, int32_t level, int32_t growLevel) {
  auto hero = DataCharacterHero::Create(row, {}, level, growLevel);
  hero->ResetAbilityForDisplay();
  return hero;
}

int32_t LookPrice() { return GlobalConfigMaster::GetInt(E_GlobalConfig::AppearancePrice); }
Ref<UserCharacterUseCase> Heroes() { return New<UserCharacterUseCase>(); }
bool IsPricedInItem(const DataShop& offer) { return offer.PayType() == E_PayType::Item; }
}  // namespace

Task<> CharacterSelectPopupCharacterViewItem::InitializeAsync(Ref<DataCharacterHero> hero, bool hasCharacter) {
  // The cell keeps this object and writes later levels into it. FocusAsync takes the same one as
  // _focused.
  _data = hero;
  Focus(false);
  Appearance(false);
  co_await _characterIconView->InitiailzeAsync(hero);
  UpdateHasCharacter(hasCharacter);
}

void CharacterSelectPopupCharacterViewItem::UpdateHasCharacter(bool hasCharacter) {
  if (!_uiEffect) return;
  // Only an unowned hero gets this frame colour; an owned one keeps the colour its icon was given.
  if (!hasCharacter) _characterIconView->SetFrameColor({0.5f, 0.5f, 0.5f, 1});
  _uiEffect->SetGrey(hasCharacter ? 0 : 1);
}

void CharacterSelectPopupCharacterViewItem::UpdateLevel(int32_t level) {
  // The level goes in before the stats are reset, so that they are worked out for the new level.
  _data->UpdateLevel(level);
  _data->ResetAbilityForDisplay();
  _characterIconView->UpdateLevel(level);
}

void CharacterSelectPopupCharacterViewItem::UpdateView(const Ref<UserCharacterModel>& userCharacterModel) {
  _data->UpdateGrowLevel(userCharacterModel->GrowLevel());
  _data->ResetAbilityForDisplay();
  _characterIconView->UpdateGrowLevel(userCharacterModel->GrowLevel());
}

void CharacterSelectPopupCharacterViewItem::Appearance(bool enable) {
  if (_appearanceRoot) _appearanceRoot->SetActive(enable);
}

std::string CharacterSelectPopup::LevelLine(const UserCharacterModel& hero) {
  // With the format given here, level 12 of 100 reads "Lv.12/100".
  return Localize::WithArgs(Localize::Get(E_Localize::CharacterLevelWithMaxFormat, "Lv.{0}/{1}"), hero.Level(),
                            hero.MaxLevel());
}

Task<> CharacterSelectPopup::ShowAsync() {
  auto fighting = PlaySession::CurrentHero();
  // Set before there are cells, so that _focused is valid even if no cell matches below.
  // FocusAsync then gets an empty handle, marks no cell and shows this hero.
  _focused = BareHero(fighting->DataCharacter()->Master(), fighting->Level(), fighting->GrowLevel());
  UIExtension::Set(_txt_appearance_price, LookPrice());

  co_await FillListAsync();
  Handle<Cell> own;
  const auto& cells = _caches.Shown();
  for (size_t i = 0; i < cells.size(); ++i) {
    if (cells[i]->Data()->HeroId() != fighting->HeroId()) continue;
    own = cells[i];
    UIExtension::MoveToCenterByIndex(*_list, int32_t(i), int32_t(cells.size()));
  }
  co_await FocusAsync(own);
  UIExtension::SetActive(_btn_appearance_cancel, false);
  WireButtons();
  fighting->OnLevelUp().Subscribe(this, [this](int32_t) { FollowLevel(); });

  CurrencyView::ShowAbove(*this);
  co_await ShowUntilClosed(this, _btn_close);
}

/// Of each group the first hero that is on show or owned.
Task<> CharacterSelectPopup::FillListAsync() {
  auto owned = App::Repository()->Character();
  std::set<int32_t> groups;
  // The group is inserted only after the first test has passed, so a hidden, unowned hero doesn't
  // use up its group. If a group holds A hidden, B shown and C shown, in this order, B is listed
  // and C is dropped.
  auto rows = HeroMaster::GetList().Where(
      [&](auto& row) { return (row->IsShow == 1 || owned->GetById(row->id)) && groups.insert(row->GroupKey).second; });

  for (size_t i = 0; auto& cell : _caches.Resize(_template, rows.size())) {
    const Ref<HeroMaster> row = rows[i++];
    auto entity = owned->GetById(row->id);
    // An unowned hero is built with the fighting hero's level too, but with grow level 0.
    auto hero = BareHero(row, PlaySession::CurrentHero()->Level(), entity ? entity->GrowLevel : 0);
    if (entity) hero->SetUid(entity->Uid);
    co_await cell->InitializeAsync(hero, bool(entity));
    // The handle is copied into the handler, which outlives this pass of the loop.
    cell->OnClick().Subscribe(this, [this, cell] { return FocusAsync(cell); });
  }
  MarkLook(LookInUse());
}

void CharacterSelectPopup::WireButtons() {
  auto clicks = [](const Handle<Button>& button) -> auto& { return ButtonClickEventHelper::OnClickEvent(button); };
  // Kept apart from the other subscriptions so that ChangeAsync can drop it.
  _disposeChange = clicks(_btn_change).Subscribe(this, [this] { return ChangeAsync(); });
  clicks(_btn_buy).Subscribe(this, [this] { return BuyAsync(); });
  clicks(_btn_levelup).Subscribe(this, [this] { return GrowAsync(); });
  clicks(_btn_appearance).Subscribe(this, [this] { return ChangeLookAsync(); });
  clicks(_btn_appearance_cancel).Subscribe(this, [this] { return CancelLookAsync(); });
  // Lets the handlers end the wait in ShowAsync by setting _heroChanged, just as the close button
  // ends it.
  AddCloseTask(_heroChanged.Wait(), 1);
}

int32_t CharacterSelectPopup::FocusedId() const { return _focused->HeroId(); }

bool CharacterSelectPopup::OwnsFocused() const { return Heroes()->IsExistCharacter(FocusedId()); }

int32_t CharacterSelectPopup::LookInUse() const {
  // The user keeps the uid of the lent look, not its hero id, hence Get here and GetById where a
  // hero id is at hand.
  auto look = App::Repository()->Character()->Get(PlaySession::CurrentUser()->AppearanceCharacterUid());
  return look ? look->HeroId : 0;
}

void CharacterSelectPopup::MarkLook(int32_t heroId) {
  for (auto& cell : _caches.Shown()) cell->Appearance(cell->Data()->HeroId() == heroId);
}

Task<> CharacterSelectPopup::FocusAsync(Handle<Cell> cell) {
  for (auto& other : _caches.Shown()) other->Focus(other == cell);
  // Without a cell the earlier _focused stays, and the rest of the window is drawn from it.
  if (cell) _focused = cell->Data();
  UIExtension::Set(_title, _focused->Name());
  UIExtension::Set(_currentLevel, LevelLine(*PlaySession::CurrentHero()));
  _statusView->Initialize(_focused, nullptr, false);
  // The rows are filled when the call returns, so nothing is lost by not waiting for the task.
  _abilityView->InitializeAsync(_focused->CharacterLevelAbilities()).Forget();
  OfferButtons();
  // This method is no coroutine: all the lines above run at the call itself, and the returned task
  // covers the picture alone.
  return _picture->ShowAsync(_focused);
}

/// All heroes share one level, which may rise by the fight behind the window.
void CharacterSelectPopup::FollowLevel() {
  const auto fighting = PlaySession::CurrentHero();
  // The cells come first, because _focused can be the data of one of them and the status view
  // reads it below.
  for (auto& cell : _caches.Shown()) cell->UpdateLevel(fighting->Level());
  UIExtension::Set(_currentLevel, LevelLine(*fighting));
  _statusView->Initialize(_focused, nullptr, false);
}

// Must run again after each change of focus or look. An unowned hero with a ShopId of 1 or more
// gets the buy button and no other of these; with a ShopId of 0 it gets the cannot-buy mark
// instead.
void CharacterSelectPopup::OfferButtons() {
  const bool isOwned = OwnsFocused(), isFighting = FocusedId() == PlaySession::CurrentHero()->HeroId();
  UIExtension::SetActive(_btn_levelup, isOwned);
  if (isOwned) CheckGrowLevelNew(Heroes()->GetModelByHeroId(FocusedId()));
  UIExtension::SetActive(_btn_change, isOwned);
  // The fighting hero keeps the change button in view, but it can't be pressed.
  _btn_change->SetInteractable(!isFighting);

  const bool lendsLook = isOwned && GlobalConfigMaster::GetInt(E_GlobalConfig::AppearanceSystem) != 0;
  // The two look buttons exclude each other. If hero 3 fights with the look of hero 5, and all are
  // owned, hero 5 offers to cancel, hero 8 offers its own look, and hero 3 offers neither.
  UIExtension::SetActive(_btn_appearance, lendsLook && !isFighting && LookInUse() != FocusedId());
  UIExtension::SetActive(_btn_appearance_cancel, lendsLook && LookInUse() == FocusedId());

  const bool isForSale = !isOwned && _focused->Master()->ShopId >= 1;
  _cantBuyMark->SetActive(!isOwned && !isForSale);
  // Hidden first, because OfferPurchase shows it again only where the price is an item.
  _txtbuyTip->SetActive(false);
  UIExtension::SetActive(_btn_buy, isForSale);
  if (isForSale) OfferPurchase();
}

void CharacterSelectPopup::OfferPurchase() {
  // OfferButtons calls this only for a ShopId of at least 1, so there is an offer to look up.
  auto offer = New<DataShop>(_focused->Master()->ShopId);
  _txtbuyTip->SetActive(IsPricedInItem(*offer));
  _price->Show(offer->PriceItemId(), offer->Price());
}

void CharacterSelectPopup::CheckGrowLevelNew(const Ref<UserCharacterModel>& userCharacterModel) {
  // The null test stands first, so a null model hides the mark and is never dereferenced.
  _growLevelNew->SetActive(userCharacterModel && CharacterDetailPopup::CanGrow(*userCharacterModel));
}

// ---- The buttons

Task<> CharacterSelectPopup::ChangeAsync() {
  if (FightingHero::RefusesChange()) co_return;
  if (!OwnsFocused()) co_return co_await PopupExtension::ShowOk(App::Popup(), "Invalid");
  // Dropped before the long wait, so a second click can't start another change. It comes after the
  // refusals, so the button still works when one of them has ended the call.
  _disposeChange = {};
  co_await ChangeHeroAsync(FocusedId());
  // Set last, so the window stays until the new hero has been rebuilt.
  _heroChanged.Set();
}

Task<> CharacterSelectPopup::ChangeHeroAsync(int32_t id) {
  auto user = PlaySession::CurrentUser();
  auto hero = PlaySession::CurrentHero();
  auto owned = App::Repository()->Character();
  // Ownership has to be settled by the caller, as target is used right away: ChangeAsync asks
  // OwnsFocused, and BuyAsync comes here after a successful purchase.
  auto target = owned->GetById(id);
  // The lent look is handed over together with the new hero, so it stays on through the change.
  hero->ChangeHero(target, owned->Get(user->AppearanceCharacterUid()));
  user->ChangeCharacter(target->Uid);
  // Follows ChangeHero, so the abilities of all heroes are applied to the new fighter and not to
  // the one before.
  hero->UpdateAllCharacterAbility(Heroes()->GetAllCharacterAbilities());
  New<UserDataUseCase>()->Update(user);
  Heroes()->Update(hero);
  // Comes after both updates, and isn't awaited, so the rebuild needn't wait for it.
  IBattleProgress::Current().SaveInPassing().Forget();

  co_await FightingHero::RebuildAsync(hero);
  SoundExtension::Play(SE::se_equip);
  App::Firebase()->Event()->ChangeCharacter(id);
  // Auto play goes on only when the rebuilt hero is there.
  co_await FightingHero::ResumeAutoPlayAsync();
}

Task<> CharacterSelectPopup::GrowAsync() {
  _growLevelNew->SetActive(false);
  if (!OwnsFocused()) co_return;
  auto grown = Heroes()->GetModelByHeroId(FocusedId());
  const bool hasGrown = co_await OpenWindow<CharacterDetailPopup>(grown);
  // Asked again even if no level was bought, since the mark was hidden at the click.
  CheckGrowLevelNew(grown);
  if (!hasGrown) co_return;

  co_await _abilityView->InitializeAsync(grown->DataCharacter()->CharacterLevelAbilities());
  // The matching cell must take over the grow level before the status view below reads _focused.
  for (auto& cell : _caches.Shown()) {
    if (cell->Data()->HeroId() == grown->HeroId()) cell->UpdateView(grown);
  }
  _statusView->Initialize(_focused, nullptr, false);
}

Task<> CharacterSelectPopup::BuyAsync() {
  if (FightingHero::RefusesChange() || OwnsFocused()) co_return;
  // Noted before the first wait, because the focus may move to another hero while the purchase
  // runs.
  const int32_t id = FocusedId();
  auto offer = New<DataShop>(_focused->Master()->ShopId);
  // Only a price in items is compared here. With 30 held and a price of 50 the player is asked
  // about the shop and the purchase ends; with 50 held it goes on. Other pay types go straight to
  // the shop process.
  if (IsPricedInItem(*offer) && New<UserItemUseCase>()->GetModel(offer->PriceItemId())->Count() < offer->Price()) {
    if (co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::AskMistrelShopForBuyItem)) {
      ShopPanel::ShowMistrelShopPopup().Forget();
    }
    co_return;
  }

  // A click during a running purchase stops here. The flag is held by a local of the coroutine, so
  // it stays up through the change of hero, the reward and the story.
  if (_isShopProcess) co_return;
  const FlagScope buying(_isShopProcess);
  auto result = co_await ShopProcessBase::Create(offer)->ProcessAsync(false);
  if (!result.Success) co_return;
  if (!App::Session()) co_return;  // the player has gone to the title meanwhile; the hero is bought and saved
  PlaySession::NoteAction(Format("Character Buy {0}", id));
  IBattleProgress::Current().SaveInPassing().Forget();
  co_await ChangeHeroAsync(id);
  // Set before the reward and the story, so that the window can close ahead of them. What follows
  // reads only id and result, which belong to the coroutine.
  _heroChanged.Set();

  // The window has gone by the end of this.
  co_await PanelManager::Instance()->ShowReward(result.RewardItems, "", true);
  // Hero 12 asks for the story "FirstCharacter12".
  co_await PanelManager::Instance()->ShowStoryAnimation(Format("FirstCharacter{0}", id), 0);
}

Task<> CharacterSelectPopup::ChangeLookAsync() {
  if (FightingHero::RefusesChange()) co_return;
  auto user = PlaySession::CurrentUser();
  auto hero = PlaySession::CurrentHero();
  auto look = App::Repository()->Character()->GetById(FocusedId());
  // The look is null where the focused hero isn't owned, and then there is nothing to lend.
  if (!look || hero->CurrentHeroId() == look->HeroId) co_return;
  // The shortage, the question and the payment each can end the call, and nothing about the look
  // is changed before the payment has succeeded.
  if (Shortage::StopsGems(LookPrice())) co_return;
  const std::string question = Localize::GetWithArgs(E_Localize::AskAppearanceChange, LookPrice());
  if (!co_await PopupExtension::ShowYesNoText(App::Popup(), question)) co_return;
  if (!co_await New<PayUseCase>(user, false)->PayAsync(E_PayType::Gem, LookPrice())) co_return;

  // The user takes the uid and the hero takes the hero id. Both must be set: LookInUse reads the
  // first, and the rebuild is given the hero.
  user->SetAppearanceCharacter(look->Uid);
  hero->SetAppearance(look->HeroId);
  New<UserDataUseCase>()->Update(user);
  MarkLook(look->HeroId);
  // Needs the new uid in place, since it asks LookInUse which of the two look buttons to show.
  OfferButtons();
  IBattleProgress::Current().SaveInPassing().Forget();
  // Read after the payment, so the log gets the price and the gems that are left.
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseCharacterAppearance, E_ItemType::Gem, LookPrice(), user->Gem());
  co_await FightingHero::RebuildAsync(hero);
  co_await FightingHero::ResumeAutoPlayAsync();
}

Task<> CharacterSelectPopup::CancelLookAsync() {
  if (!co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::AskAppearanceCancel)) co_return;
  auto user = PlaySession::CurrentUser();
  auto hero = PlaySession::CurrentHero();
  // 0 stands for no lent look, both as the user's uid here and as the hero id for MarkLook below.
  user->SetAppearanceCharacter(0);
  hero->UnAppearance();
  New<UserDataUseCase>()->Update(user);
  MarkLook(0);
  OfferButtons();
  IBattleProgress::Current().SaveInPassing().Forget();
  co_await FightingHero::RebuildAsync(hero);
  co_await FightingHero::ResumeAutoPlayAsync();
}
