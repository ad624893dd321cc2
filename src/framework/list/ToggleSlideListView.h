#pragma once
#include "engine/core/Waits.h"
#include "framework/list/LayoutGroupListView.h"
#include "framework/list/ToggleSlideItem.h"

/// A list of rows that open and close by a touch on their header. One that opens stays in view.
template <class V>
class ToggleSlideListView : public LayoutGroupListView<V> {
public:
  void SetList(List<typename V::Data> dataList) override {
    LayoutGroupListView<V>::SetList(dataList);
    for (auto& row : this->Rows()) {
      Handle<V> view = row->template Get<V>();
      view->OnClick().Subscribe(this, [this, view] { return ToggleAnimationAsync(*view); });
    }
  }

private:
  Task<> ToggleAnimationAsync(ToggleSlideItem& view) {
    return view.IsOpend() ? CloseAsync(Ref(&view)) : OpenAsync(Ref(&view));
  }
  Task<> OpenAsync(Ref<ToggleSlideItem> view) {
    co_await view->OnOpened();
    auto opening = view->OpenAnimationAsync();
    while (!opening.IsDone()) {
      co_await NextFrame();
      this->KeepInView(view->GetNode());
    }
    co_await opening;
  }
  static Task<> CloseAsync(Ref<ToggleSlideItem> view) {
    co_await view->CloseAnimationAsync();
    co_await view->OnClosed();
  }
};
