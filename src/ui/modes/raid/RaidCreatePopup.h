#pragma once
#include <optional>
#include <string>

#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "engine/ui/widgets/Toggle.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/recovery/RecoveryTimerView.h"
#include "ui/modes/LevelSelector.h"

class UserDataModel;

/// The form for a new raid. Confirming it takes a point; making the room is the caller's business.
class RaidCreatePopup : public PopupBase {
public:
  struct Result {
    bool IsPublic = true;
    int32_t RaidLevel = 1;
    int32_t EntryConditionLevel = 0;  ///< Of a member's equipment, on average; 0 lets anyone in.
  };

  /// Nothing where it was closed.
  Task<std::optional<Result>> ShowAsync(Ref<UserDataModel> user);
  static std::string EntryConditionText(int32_t equipLevel);

private:
  void OfferLevels(int32_t lastCleared);
  void OfferConditions();
  Task<> ChooseConditionAsync();
  Task<> ConfirmAsync();

  List<int32_t> _conditions;
  int32_t _condition = 0;  // an index
  Completion<> _paid;

  Handle<FillAmountRecoveryTimerView> _recoveryView;
  Handle<LevelSelector> _levels;
  Handle<Button> _close, _battleStart, _entryConditionButton;
  Handle<Toggle> _public;
  Handle<Text> _entryConditionText;
  FIELDS(_recoveryView, _levels, _close, _battleStart, _entryConditionButton, _public, _entryConditionText)
};
