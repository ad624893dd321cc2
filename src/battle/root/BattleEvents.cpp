#include "battle/root/BattleEvents.h"

#include "base/App.h"
#include "domain/userdata/save/NewFlagSaveData.h"

void BattleEvents::SendCheckedEquipSlot(E_EquipSlot slot) {
  App::NewFlag()->StampSlot(slot);
  _subjectCheckedEquipSlot.Send(slot);
}
