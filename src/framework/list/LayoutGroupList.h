#pragma once
#include "engine/ui/lists/ScrollView.h"

/// Shows one row for each entry, below each other or as the content of its scroll view arranges them: for short lists
/// whose rows differ in size. Tells each row when it comes into view or leaves it.
class LayoutGroupList : public Component {
public:
  ScrollView& Scroll() const { return *_scrollRect; }
  FIELDS(_scrollRect, _listItem, _emptyMessage, _made)

protected:
  /// Replaces all rows.
  void MakeRows(int32_t count);
  const std::vector<Maybe<Node>>& Rows() const { return _made; }
  /// Moves the content up as far as a row reaches out of the window below.
  void KeepInView(const Node& row);

  /// A row has been made.
  virtual void SetUp(Node& row, int32_t index) = 0;
  /// All are there.
  virtual void Show(Node& row, int32_t index) = 0;
  /// A row touches the window, or does no longer. Told at the first move of the content, and then at each change.
  virtual void Switch(Node& row, bool enter) = 0;

  void OnFieldsSet() override;

private:
  /// The upper edge of a row, counted from that of the content.
  float TopOf(const Box& row) const;
  void Follow();

  Maybe<ScrollView> _scrollRect;   // the next one above, unless set
  Maybe<Node> _listItem;           // the template: the content's first child, unless set
  Maybe<Node> _emptyMessage;       // shows while there are no entries
  std::vector<Maybe<Node>> _made;  // a field, so that a copy of the list knows the copied rows as its own
  std::vector<bool> _isInView;
  Subscription _following;
};
