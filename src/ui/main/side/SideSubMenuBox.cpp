/*
 * Closes the box when its close button or a button inside it is pressed, and looks once a second
 * whether its mark is due.
 */
#include "ui/main/side/SideSubMenuBox.h"

#include "engine/core/Waits.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/main/side/SideMenu.h"

Task<> SideSubMenuBox::InitializeAsync() {
  // A repeated call would otherwise leave every press with two handlers.
  _dispose.Dispose();
  auto close = [this] { return HideAsync(); };
  _dispose.Add(ButtonClickEventHelper::OnClickEvent(_closeButton).Subscribe(this, close));
  _buttons = GetNode().GetAllBelow<SideButton>(true);
  for (auto& entry : _buttons) _dispose.Add(entry->Button()->OnClick().Subscribe(this, close));
  _dispose.Add(Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { Check(); }));
  PutAway();
  co_return;
}

void SideSubMenuBox::Check() {
  // Inactive buttons don't count, so a badge on an unwired one raises no mark.
  ShowMark(
      std::ranges::any_of(_buttons, [](auto& entry) { return entry->GetNode().IsSelfActive() && entry->IsNew(); }));
}
