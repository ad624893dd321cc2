#pragma once
#include "engine/core/List.h"
#include "engine/ui/lists/RecyclingList.h"
#include "framework/list/ListItemViewBase.h"

/// A recycling list over records: `V` is the class of its rows, a `ListItemViewBase` on their template.
///
///   class GiftListView : public VerticalListView<GiftListItem, Ref<GiftData>, GiftContext> {};
///   list->Initialize(context);
///   list->SetList(gifts);
///
/// It scrolls, and is laid out in prefabs, as its base class tells.
template <class V, class D = typename V::Data, class C = typename V::ContextType>
class ListViewBase : public RecyclingList {
  static_assert(RowOf<V, D, C>);

public:
  /// Once, before the first entries.
  void Initialize(Ref<C> context = New<C>()) {
    _context = std::move(context);
    SetCells([this](int32_t index, Node& cell) { UpdateData(*cell.Get<V>(), index); },
             [this](int32_t index, Node& cell) {
               auto view = cell.Get<V>();
               view->SetContext(_context);
               view->OnCreated(_dataList[size_t(index)], index);
             });
  }

  /// Replaces all entries; the list stands at its start.
  void SetList(List<D> dataList) {
    Take(dataList);
    Fill(_dataList.Count());
  }
  /// The same where entries have only come, gone or changed: the list stands where it stood.
  void ChangeList(List<D> dataList) {
    Take(dataList);
    Refill(_dataList.Count());
  }
  /// Adds entries at the end; nothing moves.
  void AddList(List<D> dataList) {
    if (!dataList) return;
    const int32_t before = _dataList.Count();
    _dataList = _dataList.Copy();  // the caller's list isn't ours to change
    _dataList.AddRange(dataList);
    if (before == 0) return SetList(_dataList);
    Append(dataList.Count());
  }
  /// All rows show their entries again.
  void UpdateViews() { Refresh(); }
  /// Scrolls to the line of an entry, and all rows show their entries again.
  void UpdateSelection(int32_t id, ScrollSnapOptions options = {}) {
    ScrollTo(id, options);
    UpdateViews();
  }
  void UpdateSelection(const V& targetView, ScrollSnapOptions options = {}) {
    UpdateSelection(targetView.ID(), options);
  }

  const List<D>& DataList() const { return _dataList; }
  /// The row that shows an entry now; null while it has none.
  Handle<V> ViewOf(int32_t index) const {
    auto cell = CellOf(index);
    return cell ? cell->template Get<V>() : nullptr;
  }
  /// All rows, in the order of their entries.
  std::vector<Handle<V>> Views() const {
    std::vector<Handle<V>> views;
    for (int32_t index : Entries()) views.push_back(ViewOf(index));
    return views;
  }

protected:
  using RecyclingList::RecyclingList;
  /// The template of the rows, asked for at each `SetList`: a list may choose among several.
  virtual Handle<Node> GetListItem() { return OwnTemplate(); }
  /// A row stands at the place of an entry and shall show it.
  virtual void UpdateData(V& view, int32_t dataId) {
    view.SetID(dataId);
    view.UpdateData(_dataList[size_t(dataId)]);
  }
  const Ref<C>& Context() const { return _context; }

private:
  void Take(const List<D>& dataList) {
    _dataList = dataList ? dataList : List<D>();
    SetTemplate(GetListItem());
  }

  Ref<C> _context;
  List<D> _dataList;
};

/// Lines that scroll up and down, each of as many cells as find room.
template <class V, class D = typename V::Data, class C = typename V::ContextType>
class VerticalListView : public ListViewBase<V, D, C> {};

/// Columns that scroll to the left and the right.
template <class V, class D = typename V::Data, class C = typename V::ContextType>
class HorizontalListView : public ListViewBase<V, D, C> {
public:
  HorizontalListView() : ListViewBase<V, D, C>(true) {}
};

template <class V, class D = typename V::Data>
using HorizontalGridListManager = HorizontalListView<V, D, NoContext>;
