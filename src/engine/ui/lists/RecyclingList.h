#pragma once
#include <functional>
#include <vector>

#include "engine/ui/lists/ScrollSnapOptions.h"
#include "engine/ui/lists/ScrollView.h"

/// Shows any number of entries in equal cells, in columns that scroll down or in rows that scroll to the right. There
/// are cells only for what the window shows and two lines more; a cell that leaves at one end comes in again at the
/// other for another entry. So whoever remembers an entry keeps its index, never its cell.
///
/// It stands on the node of a scroll view or on its content, or names one, and gives the content its size. The first
/// child of the content is the template of the cells, if no other is set. All cells exist when `Fill` returns, also in
/// a window that has never been shown.
class RecyclingList : public Component {
public:
  explicit RecyclingList(bool sideways = false) : _sideways(sideways) {}

  using CellCall = std::function<void(int32_t index, Node& cell)>;
  /// `show` writes an entry into a cell, again and again; `create`, if there is one, gets each new cell before that.
  void SetCells(CellCall show, CellCall create = {});
  /// For the next `Fill`.
  void SetTemplate(Handle<Node> cell);
  /// The one that the prefab gave it, whichever is in use.
  Handle<Node> OwnTemplate() const { return _listItem; }

  /// Replaces all entries: the old cells go, new ones are made, and the list stands at its start.
  void Fill(int32_t count);
  /// The same where entries have only come, gone or changed: who has scrolled stays there, as far as the list goes.
  void Refill(int32_t count);
  /// Adds entries at the end; nothing moves.
  void Append(int32_t count);
  /// Writes the entries of all cells again.
  void Refresh();

  int32_t Count() const { return _count; }
  /// The entries that have a cell now, in ascending order.
  std::vector<int32_t> Entries() const;
  /// Null while the entry has no cell.
  Handle<Node> CellOf(int32_t index) const;
  /// The entry that a cell shows now; -1 for other nodes.
  int32_t IndexOf(const Node& cell) const;

  /// An index beyond the ends counts as the first or the last. Without a duration the entry has its cell at once.
  /// False where it leaves the list as it stands.
  bool ScrollTo(int32_t index, ScrollSnapOptions options = {});

  FIELDS(_scrollRect, _sideways, _spacing, _padding, _isCreateSpaceAtEnd, _listItem, _emptyMessage, _otherItem, _made)

protected:
  void OnFieldsSet() override;

private:
  int Axis() const { return _sideways ? 0 : 1; }
  Node& Template() const { return _otherItem ? *_otherItem : *_listItem; }
  int32_t VisibleLines() const;
  Vec2 PlaceOf(int32_t index) const;

  void FillAt(Vec2 offset, int32_t count);
  void Measure();
  void AddCells();
  void Follow();
  void ShowVisible();
  void Place(const Node& cell, int32_t index) const;
  void Show(size_t cell, int32_t index);

  Maybe<ScrollView> _scrollRect;
  bool _sideways;  // rows that scroll to the right
  Vec2 _spacing{0, 0};
  Vec2 _padding{0, 0};               // at both ends of each axis
  bool _isCreateSpaceAtEnd = false;  // so that the last line can scroll up to the beginning
  Maybe<Node> _listItem;             // the template; hidden
  Maybe<Node> _emptyMessage;         // shows while there are no entries
  Maybe<Node> _otherItem;            // the template that code has chosen in its place
  std::vector<Maybe<Node>> _made;    // a field, so that a copy of the list knows the copied cells as its own

  Subscription _following;
  CellCall _show, _create;
  int32_t _count = 0;
  std::vector<int32_t> _entries;                  // what each cell shows; -1 before the first time
  Vec2 _window{0, 0}, _size{0, 0}, _pitch{1, 1};  // of the window, a cell, and from one cell to the next
  int32_t _lanes = 1;                             // cells side by side
  int32_t _fills = 0;                             // counts how often all was replaced
};
