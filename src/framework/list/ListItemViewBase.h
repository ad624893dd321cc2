#pragma once
#include <concepts>

#include "framework/list/ListItem.h"

/// For lists whose rows have nothing in common.
struct NoContext : Object {};

/// A row that shows an entry of type `D`. All rows of a list share one context: what they tell the window, say.
/// `Base` adds how the row behaves.
template <class D, class C = NoContext, class Base = ListItem>
class ListItemViewBase : public Base {
public:
  using Data = D;
  using ContextType = C;

  const Ref<C>& Context() const { return _context; }
  void SetContext(Ref<C> context) { _context = std::move(context); }

  /// Shows an entry, again and again.
  virtual void UpdateData(const D& data) = 0;
  /// Once, before its first entry shows.
  virtual void OnCreated(const D& data, int32_t index) {}

private:
  Ref<C> _context;
};

/// A list may name the entries and the context of its rows once more; they must be those of the rows' class.
template <class V, class D, class C>
concept RowOf = std::same_as<typename V::Data, D> && std::same_as<typename V::ContextType, C>;
