#include "domain/rules/growth/GearTrial.h"

#include "battle/Field.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "master/define/EquipEnums.h"
#include "tools/players/SampleGear.h"

TEST(GearTrial, AWeaponThatHurtsMoreInTheFightIsAGain) {
  constexpr int32_t sword = 11201, dagger = 11202, hammer = 11204, wayBeyondHero = 300;
  int64_t ofSword = 0;
  for (int32_t weapon : {sword, dagger, hammer}) {
    int32_t gain = 0;
    Field field{{.waves = false, .prepare = [&](SceneParam&) {
                   SampleGear::Wear(sword);
                   const auto other = SampleGear::Give(weapon, 1).First();
                   gain = GearTrial(E_EquipSlot::Weapon).Gain(*other);
                   PlaySession::CurrentHero()->SetEquip(E_EquipSlot::Weapon, other);
                 }}};
    field.Hero()->SetInvincibilityMode(true);
    const auto enemy = field.Spawn("GoblinBrute", field.Hero()->GetNode().Position() + Vec3(0, 0, 2), wayBeyondHero);
    const int64_t health = enemy->CurrentHp();
    field.Play(20);
    const int64_t damage = health - enemy->CurrentHp();
    if (weapon == sword) {
      ofSword = damage;
    } else {
      EXPECT_GT(damage, ofSword * 1.1) << weapon;
      EXPECT_GT(gain, 10) << weapon;
    }
  }
}
