/*
 * Answers with the number of the button that closed the window, and leaves the saving or loading
 * to the caller.
 */
#include "ui/hero/PresetPopup.h"

#include "base/screen/UIExtension.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/preset/UserPresetUseCase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/E_Localize.h"
#include "ui/kit/ShowUntilClosed.h"

Task<int32_t> PresetPopup::ShowAsync(int32_t index, Ref<UserPresetUseCase> usecase) {
  auto hero = usecase->GetCharacter(index);
  if (hero) co_await _iconview->InitiailzeAsync(hero->DataCharacter(), false);
  UIExtension::SetActive(_iconview, bool(hero));
  // An empty preset can be saved to but not loaded, so the picture, this button and the tip all
  // follow the same null hero.
  _btn_load->SetInteractable(bool(hero));
  UIExtension::Set(_txtTip, hero ? E_Localize::PresetPopupTip : E_Localize::PresetPopupTipEmpty);

  for (auto& [button, choice] : {std::pair{_btn_save, Save}, {_btn_load, Load}}) {
    AddCloseTask(ButtonClickEventHelper::OnClickEvent(button, "se_close").First(), choice);
  }
  co_return co_await ShowUntilChosen(this, _btn_close);
}
