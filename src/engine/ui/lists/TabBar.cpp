/*
 * Links a row of toggles to a row of pages by index, so that tab 2 goes with page 2. Setting the
 * fields subscribes to the clicks and opens the current tab without telling listeners; later
 * clicks go through the same Select, with notice.
 */
#include "engine/ui/lists/TabBar.h"

#include "engine/ui/widgets/Text.h"

void TabBar::OnFieldsSet() {
  if (_tabs.empty()) {
    for (auto& tab : GetNode().GetAllBelow<Toggle>(true)) _tabs.push_back(tab.get());
  }
  _clicks.Dispose();
  for (size_t i = 0; i < _tabs.size(); ++i) {
    if (_tabs[i]) _clicks.Add(_tabs[i]->OnClick().Subscribe([=, this] { Select(int32_t(i)); }));
  }
  Select(_current, false);
}

void TabBar::Select(int32_t index, bool notify) {
  _current = index;
  for (size_t i = 0; i < _tabs.size(); ++i) {
    if (!_tabs[i]) continue;
    bool open = int32_t(i) == index;
    _tabs[i]->Set(open, false);
    // The open tab takes no clicks, so a second click can't switch it off and leave none open.
    _tabs[i]->SetInteractable(!open);
  }
  if (notify) _subjectSelect.Send(index);
  for (size_t i = 0; i < _pages.size(); ++i) {
    if (_pages[i]) _pages[i]->SetActive(int32_t(i) == _current);  // a listener may have opened another one
  }
}

void TabBar::SetCaptions(const std::vector<std::string>& captions) {
  for (size_t i = 0; i < std::min(captions.size(), _tabs.size()); ++i) {
    if (!_tabs[i]) continue;
    for (auto& text : _tabs[i]->GetNode().GetAllBelow<Text>(true)) text->SetText(captions[i]);
  }
}

void TabBar::SetTabWidth(float width) {
  for (auto& tab : _tabs) {
    if (Box* box = tab ? Box::Of(tab->GetNode()) : nullptr) box->SetWidth(width);
  }
}
