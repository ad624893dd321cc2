#include "ui/hero/PresetPopup.h"

#include "base/screen/UIExtension.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/preset/UserPresetUseCase.h"
#include "framework/input/AndroidBackButton.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/E_Localize.h"

Task<int32_t> PresetPopup::ShowAsync(int32_t index, Ref<UserPresetUseCase> usecase) {
  auto hero = usecase->GetCharacter(index);
  if (hero) co_await _iconview->InitiailzeAsync(hero->DataCharacter(), false);
  UIExtension::SetActive(_iconview, bool(hero));
  _btn_load->SetInteractable(bool(hero));
  UIExtension::Set(_txtTip, hero ? E_Localize::PresetPopupTip : E_Localize::PresetPopupTipEmpty);

  for (auto& [button, choice] : {std::pair{_btn_close, Closed}, {_btn_save, Save}, {_btn_load, Load}}) {
    AddCloseTask(ButtonClickEventHelper::OnClickEvent(button, "se_close").First(), choice);
  }
  SetOutsideToucheClose(false);
  co_await PopupBase::ShowAsync();
  ButtonExtensionForAndroidBackButton::SetAndroidBackButton(_btn_close);
  const int32_t choice = co_await WaitInputAsync();
  co_await HideAsync();
  co_return choice;
}
