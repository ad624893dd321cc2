#pragma once
#include "engine/ui/widgets/Button.h"
#include "framework/popup/PopupBase.h"

class UserDataModel;

/// Asks at which difficulty a new run begins. Only an answer closes it.
class WorldDifficultySelectPopup : public PopupBase {
public:
  Task<int32_t> ShowAsync(Ref<UserDataModel> user);

private:
  static Task<bool> ConfirmAsync(int32_t difficulty, int32_t maxDifficulty);

  std::vector<Handle<Button>> _buttons;  // by difficulty
  FIELDS(_buttons)
};
