/*
 * Sets what companion cells share; an empty cell is drawn as level 0 on grey, without its icon.
 */
#include "ui/kit/icons/CompanionIconView.h"

#include "base/screen/UIExtension.h"

void CompanionIconView::ShowCompanion(int32_t level, Color color) {
  Show(_levelRoot, level >= 1);
  UIExtension::Set(_level, level);
  Show(_gaugeRoot, false);
  Show(_emptyIcon, false);
  _frame->SetColor(color);
}

void CompanionIconView::SetEmpty() {
  ShowCompanion(0, Color::Hex(0x3C3C3C));
  UIExtension::SetActive(_icon, false);
  // Has to follow ShowCompanion, which hides this mark.
  Show(_emptyIcon, true);
}
