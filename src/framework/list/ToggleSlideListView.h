#pragma once
#include "engine/core/Waits.h"
#include "framework/list/LayoutGroupListView.h"
#include "framework/list/ToggleSlideItem.h"

/// A list of rows that open and close by a touch on their header. One that opens stays in view.
template <class V, class D = typename V::Data, class C = typename V::ContextType>
class ToggleSlideListView : public LayoutGroupListView<V, D, C> {
public:
  void SetList(List<D> dataList) override {
    LayoutGroupListView<V, D, C>::SetList(dataList);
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
    co_await NextFrame();  // what that has put into the row gets its sizes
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
