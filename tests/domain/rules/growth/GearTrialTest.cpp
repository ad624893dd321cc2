#include "domain/rules/growth/GearTrial.h"

#include "domain/Player.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "tools/players/SampleGear.h"

TEST(GearTrial, AnEpicWeaponIsAGainOverARareOneWhateverTheirKinds) {
  constexpr int32_t rare = 11300, epic = 11400;
  for (int32_t worn = 1; worn <= 6; ++worn) {
    for (int32_t other = 1; other <= 6; ++other) {
      Player player;
      SampleGear::Wear(rare + worn);
      EXPECT_GT(GearTrial().Gain(SampleGear::Give(epic + other, 1).First()->DataEquip()), 0) << worn << " " << other;
    }
  }
}
