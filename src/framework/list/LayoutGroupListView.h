#pragma once
#include "engine/core/List.h"
#include "framework/list/LayoutGroupList.h"
#include "framework/list/ListItemViewBase.h"

/// The same over records; `V` is the class of the rows, a `ListItemViewBase`.
template <class V, class D = typename V::Data, class C = typename V::ContextType>
class LayoutGroupListView : public LayoutGroupList {
  static_assert(RowOf<V, D, C>);

public:
  /// Once, before the first entries.
  void Initialize(Ref<C> context = New<C>()) { _context = std::move(context); }
  virtual void SetList(List<D> dataList) {
    _dataList = dataList ? dataList : List<D>();
    MakeRows(_dataList.Count());
  }

protected:
  /// A row comes into view or leaves it.
  virtual void OnSwitchView(V& view, bool enter) {}

private:
  void SetUp(Node& row, int32_t index) override {
    auto view = row.Get<V>();
    view->SetContext(_context);
    view->OnCreated(_dataList[size_t(index)], index);
  }
  void Show(Node& row, int32_t index) override {
    auto view = row.Get<V>();
    view->SetID(index);
    view->UpdateData(_dataList[size_t(index)]);
  }
  void Switch(Node& row, bool enter) override { OnSwitchView(*row.Get<V>(), enter); }

  Ref<C> _context;
  List<D> _dataList;
};

template <class V, class D = typename V::Data>
using LayoutGroupListManager = LayoutGroupListView<V, D, NoContext>;
