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
template <class V>
class ListViewBase : public RecyclingList {
public:
  using D = typename V::Data;
  using C = typename V::ContextType;

  /// Once, before the first entries.
  void Initialize(Ref<C> context = New<C>()) {
    _context = std::move(context);
    SetCells([this](int32_t index, Node& cell) { Show(*cell.Get<V>(), index); },
             [this](int32_t index, Node& cell) {
               auto view = cell.Get<V>();
               view->SetContext(_context);
               view->OnCreated(_dataList[size_t(index)], index);
             });
  }

  /// Replaces all entries; the list stands at its start.
  void SetList(List<D> dataList) {
    _dataList = dataList ? dataList : List<D>();
    if (auto item = GetListItem()) SetTemplate(item);
    Fill(_dataList.Count());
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

  const List<D>& DataList() const { return _dataList; }
  /// The row that shows an entry now; null while it has none.
  Handle<V> ViewOf(int32_t index) const {
    auto cell = CellOf(index);
    return cell ? cell->template Get<V>() : nullptr;
  }

protected:
  using RecyclingList::RecyclingList;
  /// The template of the rows, for lists that choose among several. Null leaves it to the prefab.
  virtual Handle<Node> GetListItem() { return {}; }

private:
  void Show(V& view, int32_t index) {
    view.SetID(index);
    view.UpdateData(_dataList[size_t(index)]);
  }

  Ref<C> _context;
  List<D> _dataList;
};

/// Lines that scroll up and down, each of as many cells as find room.
template <class V>
class VerticalListView : public ListViewBase<V> {};

/// Columns that scroll to the left and the right.
template <class V>
class HorizontalListView : public ListViewBase<V> {
public:
  HorizontalListView() : ListViewBase<V>(true) {}
};
