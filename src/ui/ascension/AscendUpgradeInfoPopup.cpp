/*
 * Lists upgrades with their present effect, level and icon, then waits until the player closes the
 * window. Nothing here changes the upgrades.
 */
#include "ui/ascension/AscendUpgradeInfoPopup.h"

#include "base/screen/LookTables.h"
#include "base/screen/UIExtension.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/GrowthEnums.h"

Task<> AscendUpgradeInfoPopupItem::InitializeAsync(Ref<DataAscendUpgrade> data) {
  UIExtension::Set(_text, data->CurrentInfo());
  UIExtension::Set(_count, Format("x{0}", data->Level()));
  _icon->SetSprite(AscendUpgradeTypeTable::Get()[data->Type()]);
  co_return;
}

Task<> AscendUpgradeInfoPopup::ShowAsync(List<Ref<UserAscendUpgradeModel>> upgrades) {
  // Entries and upgrades advance together, as the rows are resized to the number of upgrades.
  for (size_t i = 0; auto& entry : _entries.Resize(_template, upgrades.size())) {
    co_await entry->InitializeAsync(upgrades[i++]->Data());
  }
  // Registered before the window is shown, so WaitInputAsync has something that can end it.
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}
