/*
 * Switches between tabs and the nodes that belong to them. Each click leads to Toggle, which
 * updates the tabs, stores the index, tells the listeners and then shows the contents. Buttons and
 * contents are matched by their place in the two lists.
 */
#include "framework/ui/TabButtonController.h"

void TabButtonController::OnFieldsSet() {
  if (_buttons.empty()) _buttons = GetNode().GetAllBelow<TabButtonView>(true);
}

void TabButtonController::Awake() {
  for (int32_t i = 0; auto& button : _buttons) {
    // The index is captured by value, so each button keeps its own.
    button->OnClick().Subscribe(this, [this, index = i++] { Toggle(index, true); });
  }
}

void TabButtonController::Toggle(int32_t index, bool sendEvent) {
  Ref<TabButtonController> keep(this);  // a listener may close the window
  for (int32_t i = 0; auto& button : _buttons) button->UpdateView(i++ == index);
  // Stored before the event goes out, so that listeners read the new index.
  _current = index;
  if (sendEvent) _subjectTab.Send(index);
  if (_isAutoUpdateContent) UpdateContents();
}

/// Those of `_current`, which a listener may have changed again.
void TabButtonController::UpdateContents() {
  // Everything is hidden before anything is shown, so a node listed under several tabs stays
  // visible when one of them is open.
  for (auto& list : _contents) {
    for (auto& node : list) {
      if (node) node->SetActive(false);
    }
  }
  if (_current < 0 || _current >= int32_t(_contents.size())) return;
  for (auto& node : _contents[size_t(_current)]) {
    if (node) node->SetActive(true);
  }
}

void TabButtonController::SetButtonNames(const std::vector<std::string>& titles) {
  for (size_t i = 0; i < std::min(titles.size(), _buttons.size()); ++i) _buttons[i]->SetName(titles[i]);
}

void TabButtonController::SetButtonIcons(const std::vector<Ref<Sprite>>& sprites) {
  for (size_t i = 0; i < std::min(sprites.size(), _buttons.size()); ++i) _buttons[i]->SetIcon(sprites[i]);
}

void TabButtonController::SetButtonWidth(float width) {
  for (auto& button : _buttons) button->Get<Box>()->SetWidth(width);
}
