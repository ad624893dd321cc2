#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Effect.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/hero/HeroPictureView.h"
#include "ui/hero/select/CharacterLevelAbilityView.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/icons/CharacterIconView.h"
#include "ui/kit/icons/CharacterStatusView.h"
#include "ui/kit/price/PayNeedCountView.h"

class DataCharacterHero;
class UserCharacterModel;

/// One hero of the list; grey until it is owned.
class CharacterSelectPopupCharacterViewItem : public Component {
public:
  Task<> InitializeAsync(Ref<DataCharacterHero> hero, bool hasCharacter);
  void UpdateHasCharacter(bool hasCharacter);
  void UpdateLevel(int32_t level);
  /// Takes over the grow level.
  void UpdateView(const Ref<UserCharacterModel>& userCharacterModel);
  /// Marks the hero whose look is in use.
  void Appearance(bool enable);
  void Focus(bool enable) { _focus->SetActive(enable); }
  const Ref<DataCharacterHero>& Data() const { return _data; }
  Observable<>& OnClick() { return _characterIconView->OnClick(); }

private:
  Ref<DataCharacterHero> _data;

  Handle<CharacterIconView> _characterIconView;
  Handle<Node> _focus;
  Maybe<Node> _appearanceRoot;
  Maybe<Effect> _uiEffect;
  FIELDS(_characterIconView, _focus, _appearanceRoot, _uiEffect)
};

/// All heroes: to buy one, to let it grow, to fight as it, or only to look like it.
class CharacterSelectPopup : public PopupBase {
public:
  Task<> ShowAsync() override;
  /// The owned hero of this id fights from now on, with the level, loadout and look of the one before. It isn't saved.
  static Task<> ChangeHeroAsync(int32_t id);
  /// The model may be null.
  void CheckGrowLevelNew(const Ref<UserCharacterModel>& userCharacterModel);
  /// The level against the highest.
  static std::string LevelLine(const UserCharacterModel& hero);

private:
  using Cell = CharacterSelectPopupCharacterViewItem;

  Task<> FillListAsync();
  void WireButtons();
  Task<> FocusAsync(Handle<Cell> cell);
  void FollowLevel();
  void OfferButtons();
  void OfferPurchase();
  void MarkLook(int32_t heroId);
  /// 0 where the hero wears its own.
  int32_t LookInUse() const;
  int32_t FocusedId() const;
  bool OwnsFocused() const;

  Task<> ChangeAsync();
  Task<> GrowAsync();
  Task<> BuyAsync();
  Task<> ChangeLookAsync();
  Task<> CancelLookAsync();

  Ref<DataCharacterHero> _focused;  // the fighting hero may have no cell
  RowCopies<Cell> _caches;
  Subscription _disposeChange;
  Completion<> _heroChanged;
  bool _isShopProcess = false;

  Handle<ScrollView> _list;
  Handle<Cell> _template;
  Handle<HeroPictureView> _picture;
  Handle<CharacterStatusView> _statusView;
  Handle<CharacterLevelAbilityView> _abilityView;
  Handle<Text> _title, _currentLevel, _txt_appearance_price;
  Handle<Button> _btn_close, _btn_change, _btn_buy, _btn_levelup, _btn_appearance, _btn_appearance_cancel;
  Handle<PayNeedCountView> _price;
  Handle<Node> _growLevelNew, _txtbuyTip, _cantBuyMark;
  FIELDS(_list, _template, _picture, _statusView, _abilityView, _title, _currentLevel, _txt_appearance_price,
         _btn_close, _btn_change, _btn_buy, _btn_levelup, _btn_appearance, _btn_appearance_cancel, _price,
         _growLevelNew, _txtbuyTip, _cantBuyMark)
};
