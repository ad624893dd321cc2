#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/hero/select/CharacterLevelAbilityView.h"
#include "ui/kit/icons/CharacterStatusView.h"
#include "ui/kit/price/UpgradeMaterialView.h"

class UserCharacterModel;

/// A hero's level in plain words. Levels come from battle: the button only tells when there are no more.
class CharacterLevelUpPopup : public PopupBase {
  Handle<Text> _charancterName, _currentLevel, _maxLevelText, _levelup_price;
  Handle<CharacterStatusView> _statusView;
  Handle<CharacterLevelAbilityView> _levelAbilityView;
  Handle<UpgradeMaterialView> _upgradeMaterialView;
  Handle<Button> _buttonLevelup;
  FIELDS(_charancterName, _currentLevel, _maxLevelText, _statusView, _levelAbilityView, _upgradeMaterialView,
         _levelup_price, _buttonLevelup)

public:
  Task<> ShowAsync(Ref<UserCharacterModel> characterModel);
  Task<> UpdateViewAsync(Ref<UserCharacterModel> characterModel);
};
