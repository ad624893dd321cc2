#pragma once
#include "framework/list/ListViewBase.h"
#include "sample/window/SmithRow.h"

/// The works of ten thousand smiths.
class SmithList : public VerticalListView<SmithRow> {
public:
  void ShowAll();
};
