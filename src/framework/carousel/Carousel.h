#pragma once
#include "engine/ui/lists/ItemStrip.h"
#include "framework/carousel/CarouselBase.h"

/// A cell that shows an item of type `T`.
template <class T, class C = CarouselContext>
class CarouselCell : public ItemCell<T, C> {
public:
  /// It wakes up with its context at hand.
  void SetupContext(Ref<C> context) override {
    ItemCell<T, C>::SetupContext(context);
    this->GetNode().SetActive(true);
  }

protected:
  /// For its button: selects the cell and tells that it was pressed.
  void Press() { this->Context()->OnPressedCell(*this); }
};

/// A carousel over a list of items; `Cell` is the class of its cells, a `CarouselCell`.
///
///   class PackageCarousel : public Carousel<Ref<PackageData>, PackageCell> {};
///   carousel->Initialize();
///   carousel->UpdateData(packages, 0, true);
template <class T, class Cell, class C = typename Cell::ContextType>
class Carousel : public ItemStrip<T, C, CarouselBase> {
  static_assert(std::derived_from<Cell, CarouselCell<T, C>>);

public:
  /// Takes other items and selects one, with `immediate` without scrolling there.
  void UpdateData(List<T> data, int32_t selectedIndex, bool immediate) {
    this->UpdateContents(data);
    this->UpdateEntries(data.Count(), selectedIndex, immediate);
  }

  /// The item that is selected, also where it was before.
  Observable<T>& OnSelected() { return _subjectSelected; }
  Observable<T>& OnPressed() { return _subjectPressed; }
  Observable<Handle<Cell>>& OnPressedView() { return _subjectPressedCell; }

  /// Throws before the first selection.
  const T& SelectedData() const { return this->Items()[size_t(this->Context()->SelectedIndex())]; }
  /// Null while the selected item has no cell.
  Handle<Cell> SelectedCellObject() const {
    for (auto& cell : this->Cells()) {
      if (cell && cell->IsVisible() && cell->Index() == this->Context()->SelectedIndex())
        return static_cast<Cell*>(cell.get());
    }
    return {};
  }

protected:
  CarouselContext& SharedContext() const override { return *this->Context(); }
  void TellSelected(int32_t index) override { _subjectSelected.Send(this->Items()[size_t(index)]); }
  void TellPressed(StripCell& cell) override {
    Handle<Cell> pressed(static_cast<Cell*>(&cell));
    _subjectPressed.Send(SelectedData());
    _subjectPressedCell.Send(pressed);
  }

private:
  Subject<T> _subjectSelected, _subjectPressed;
  Subject<Handle<Cell>> _subjectPressedCell;
};
