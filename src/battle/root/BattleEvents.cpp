/*
 * Stamps the checked slot's equipment type as seen, then passes the slot to the subscribers.
 */
#include "battle/root/BattleEvents.h"

#include "base/App.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "master/define/ConstExtension.h"

void BattleEvents::SendCheckedEquipSlot(E_EquipSlot slot) {
  App::NewFlag()->StampSlot(ConstExtension::ConvertEquipType(slot));
  _subjectCheckedEquipSlot.Send(slot);
}
