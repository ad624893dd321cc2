/*
 * Fills an ability cell, then switches its node on again every frame until the next fill drops
 * that subscription.
 */
#include "ui/kit/icons/CharacterAbilityIconView.h"

#include "base/screen/LookTables.h"
#include "engine/core/FrameLoop.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/define/SkillEnums.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> CharacterAbilityIconView::InitiailzeAsync(Ref<DataCharacterAbility> data, bool isSelect) {
  _dispose.Dispose();
  GetNode().SetActive(true);
  _data = data;
  BlackMask(!isSelect);
  if (_frame)
    _frame->SetColor(RandomAbilityTypeColorTable::Get()[E_RandomAbilitySlot(data->Master()->RandomAbilityType)]);
  // A cell without an icon ends here, with its old subscription gone, and so isn't kept visible.
  if (!_icon) co_return;

  UIExtension::LoadIcon(_icon, data);
  _dispose = EveryFrame().Subscribe(this, [this] { GetNode().SetActive(true); });
}
