#pragma once
#include "engine/core/List.h"
#include "engine/ui/lists/CellStrip.h"

/// A cell that shows an item of type `T`. All cells of a strip share one context.
template <class T, class C>
class ItemCell : public StripCell {
public:
  using Item = T;
  using ContextType = C;
  /// Once, when the cell has been made.
  virtual void SetupContext(Ref<C> context) { _context = context; }
  virtual void UpdateContent(const T& item) = 0;

protected:
  const Ref<C>& Context() const { return _context; }

private:
  Ref<C> _context;
};

/// A strip over a list of items. The context comes with it. `Base` adds how the strip behaves.
template <class T, class C, class Base = CellStrip>
class ItemStrip : public Base {
public:
  const List<T>& Items() const { return _items; }

protected:
  /// Takes other items and makes the cells anew.
  void UpdateContents(List<T> items) {
    _items = items;
    this->SetEntries(int32_t(items.size()));
  }
  const Ref<C>& Context() const { return _context; }

  void SetUp(StripCell& cell) override { dynamic_cast<ItemCell<T, C>&>(cell).SetupContext(_context); }
  void Show(StripCell& cell, int32_t index) override {
    dynamic_cast<ItemCell<T, C>&>(cell).UpdateContent(_items[size_t(index)]);
  }

private:
  List<T> _items;
  Ref<C> _context = New<C>();
};
