/*
 * Attaches a sound to a button's click stream.
 */
#include "framework/ui/ButtonClickEventHelper.h"

#include "framework/GameServices.h"

Observable<>& ButtonClickEventHelper::OnClickEvent(Handle<Button> button, std::string_view sound) {
  // The text is copied, because the view may not outlive this call.
  button->OnClick().Subscribe(button.get(), [sound = std::string(sound)] { GameServices::Current().PlaySound(sound); });
  return button->OnClick();
}
