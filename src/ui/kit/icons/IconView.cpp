/*
 * Picks an item's ground by its grade, or violet where the item, its master or a grade above 0 is
 * missing.
 */
#include "ui/kit/icons/IconView.h"

#include "domain/data/reward/DataItem.h"
#include "engine/core/Palette.h"
#include "master/item/ItemMaster.h"

Color IconView::GroundOf(const Ref<DataItem>& item) {
  const int32_t grade = item && item->Master() ? item->Master()->Grade : 0;
  return grade > 0 ? Palette::Grade(grade) : Palette::Violet;
}
