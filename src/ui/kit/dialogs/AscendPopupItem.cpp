/*
 * Fills the item from an upgrade's data; ShowGain later rewrites only the name and reads `_data`,
 * so Initialize has to come first.
 */
#include "ui/kit/dialogs/AscendPopupItem.h"

#include "base/screen/LookTables.h"
#include "base/screen/UIExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/GrowthEnums.h"

void AscendPopupItem::Initialize(Ref<DataAscendUpgrade> data, bool showPrice) {
  GetNode().SetActive(true);
  _data = data;
  _icon->SetSprite(AscendUpgradeTypeTable::Get()[data->Type()]);
  // At the top level the price stays hidden even with `showPrice`.
  UIExtension::SetActive(_price, showPrice && !data->IsMaxLevel());
  UIExtension::Set(_name, data->Name());
  _max->SetActive(data->IsMaxLevel());
  UIExtension::Set(_maxTip, E_Localize::MaxAscendUpgradeItem);
}

void AscendPopupItem::ShowGain(int32_t levels) { UIExtension::Set(_name, _data->Name(levels)); }
