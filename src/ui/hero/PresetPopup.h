#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/icons/CharacterIconView.h"

class UserPresetUseCase;

/// Shows whose loadout a preset holds, and asks what to do with it. It changes nothing itself.
class PresetPopup : public PopupBase {
  Handle<Button> _btn_close, _btn_save, _btn_load;
  Handle<Text> _txtTip;
  Handle<CharacterIconView> _iconview;
  FIELDS(_btn_close, _btn_save, _btn_load, _txtTip, _iconview)

public:
  static constexpr int32_t Closed = -1, Save = 1, Load = 2;

  Task<int32_t> ShowAsync(int32_t index, Ref<UserPresetUseCase> usecase);
};
