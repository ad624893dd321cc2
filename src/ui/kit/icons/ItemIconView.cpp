/*
 * Fills an item cell with icon, ground and count, or empties it; a user's model is first turned
 * into a DataItem.
 */
#include "ui/kit/icons/ItemIconView.h"

#include "domain/data/reward/DataItem.h"
#include "domain/userdata/item/UserItemModel.h"
#include "engine/core/Format.h"
#include "engine/core/Palette.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> ItemIconView::InitializeAsync(Ref<UserItemModel> model, bool useCountFormatX) {
  // The count is read once, so the cell doesn't follow later changes of the model.
  return InitializeAsync(New<DataItem>(model->ItemId(), model->Count()), useCountFormatX, true);
}

Task<> ItemIconView::InitializeAsync(Ref<DataItem> data, bool useCountFormatX, bool showAllways) {
  UIExtension::LoadIcon(_icon, data);
  if (_frame) _frame->SetColor(GroundOf(data));
  // A single item hides its count unless showAllways is set; five read "x5" or "5". The data can't
  // be null here, although GroundOf accepts that.
  UIExtension::SetActive(_count, data->Count() > 1 || showAllways);
  UIExtension::Set(_count, Format(useCountFormatX ? "x{0}" : "{0}", data->Count()));
  co_return;
}

void ItemIconView::SetEmpty() {
  UIExtension::SetActive(_icon, false);
  if (_frame) _frame->SetColor(Palette::Stone);
  UIExtension::Set(_count, "");
}
