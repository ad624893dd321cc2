#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/hero/HeroPictureView.h"
#include "ui/hero/select/CharacterLevelAbilityView.h"
#include "ui/kit/HoldToRepeat.h"
#include "ui/kit/icons/CharacterStatusView.h"
#include "ui/kit/price/PayNeedCountView.h"

class DataCharacterHero;
class DataPay;
class UserCharacterModel;

/// Sells the grow levels of one owned hero, and shows what the next one brings.
class CharacterDetailPopup : public PopupBase {
public:
  /// Whether there is a next grow level, and the player can pay it.
  static bool CanGrow(const UserCharacterModel& hero);

  /// True where a level was bought.
  Task<bool> ShowAsync(Ref<UserCharacterModel> characterModel);
  /// Without a price nothing can be bought.
  Task<> UpdateView(Ref<DataPay> pay);

private:
  Task<> LevelUpAsync();
  /// Lets the stats count up to those of this grow level.
  Task<> ShowRiseAsync(int32_t level);
  /// Answers the hero whose stats these are, compared with the next grow level.
  Ref<DataCharacterHero> ShowStats(int32_t growLevel);
  /// Below the compared level growth adds less than the table shows.
  void ShowGainNow();

  Ref<UserCharacterModel> _hero;
  bool _isLevelUp = false, _isClosing = false;
  HoldToRepeat _hold;

  Handle<Text> _title, _currentLevel, _levelTip, _now;
  Handle<HeroPictureView> _picture;
  Handle<CharacterStatusView> _statusView;
  Handle<CharacterLevelAbilityView> _abilityView;
  Handle<PayNeedCountView> _payView;
  Handle<Button> _btn_levelup, _btn_info, _btn_close;
  Handle<EventTriggerHandler> _levelupTouch;
  FIELDS(_title, _statusView, _abilityView, _payView, _currentLevel, _levelTip, _now, _picture, _btn_levelup,
         _levelupTouch, _btn_info, _btn_close)
};
