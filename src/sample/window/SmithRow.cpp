/*
 * Shows one work in a list row, and lets a button turn its like on and off.
 */
#include "sample/window/SmithRow.h"

#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"

void SmithRow::OnCreated(const Ref<SmithWork>& work, int32_t index) {
  ListItemViewAnimation::OnCreated(work, index);
  // The handler reads _work at the time of the touch, so it changes the work that UpdateData set
  // last.
  ButtonClickEventHelper::OnClickEvent(_like).Subscribe(this, [this] {
    _work->IsLiked = !_work->IsLiked;
    UpdateData(_work);
  });
}

void SmithRow::UpdateData(const Ref<SmithWork>& work) {
  _work = work;
  _cell->SetColor(Color::Hex(work->Grade));
  _icon->SetIcon(work->Icon);
  _level->SetText(Format("{0:N0}", work->Number));
  _name->SetText(work->Name);
  _note->SetText(work->Smith);
  _heart->SetColor(Color::Hex(work->IsLiked ? 0xE2543F : 0xA9A0A8));
}
