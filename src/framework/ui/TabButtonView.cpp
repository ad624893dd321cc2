/*
 * Shows one tab as open or closed and offers its clicks.
 */
#include "framework/ui/TabButtonView.h"

#include "framework/ui/ButtonClickEventHelper.h"

void TabButtonView::UpdateView(bool isSelect) {
  _button->SetInteractable(!isSelect);
  if (_active) _active->SetActive(isSelect);
}

void TabButtonView::SetName(const std::string& name) {
  if (_name_on) _name_on->SetText(name);
  if (_name_off) _name_off->SetText(name);
}

void TabButtonView::SetIcon(Ref<Sprite> sprite) {
  if (_icon_on) _icon_on->SetSprite(sprite);
  if (_icon_off) _icon_off->SetSprite(sprite);
}

Observable<>& TabButtonView::OnClick() {
  // OnClick may be asked for many times, but the sound is attached only at the first, ahead of the
  // subscriber who asked.
  if (!std::exchange(_hasSound, true)) ButtonClickEventHelper::SetClickSound(_button, "se_tab");
  return _button->OnClick();
}
