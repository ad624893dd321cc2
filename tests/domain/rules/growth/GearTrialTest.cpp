/*
 * Holds the gains that GearTrial foretells against fights played out in a field. The first test
 * lets each kind of weapon fight the same bosses, with and without dashing, sums the damage per
 * kind and compares the ratio of two kinds with the foretold percentage. The second needs no
 * fight: it swaps an effect on otherwise equal rings and looks at the sign of the gain.
 */
#include "domain/rules/growth/GearTrial.h"

#include <algorithm>
#include <array>

#include "base/device/OptionSaveData.h"
#include "battle/Field.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "master/define/EquipEnums.h"
#include "master/stage/EnemyMaster.h"
#include "tools/players/SampleGear.h"

namespace {
// The six weapon kinds have consecutive ids from commonSword on, so adding an index of 0 to 5
// picks one.
constexpr int32_t kinds = 6, commonSword = 11101, level = 8;

/// By a hero whom nothing stops, to a boss who outlives it.
int64_t DamageInHalfAMinute(Field& field, const std::string& boss) {
  auto hero = field.Hero();
  hero->SetInvincibilityMode(true);
  field->CheckAutoButton();
  // Works on a copy, so the shared master row keeps its health and its summons for the other
  // fights.
  auto row = New<EnemyMaster>(*EnemyMaster::Get(boss));
  row->HpMin = row->HpMax = 1'000'000'000'000;
  row->SummonKey = "";
  auto enemy = field.Run(
      field->EnemyManager()->CreateEnemy(New<DataCharacterEnemy>(row, 1), hero->GetNode().Position() + Vec3(0, 0, 5)));
  enemy->SetTarget(hero);
  enemy->StartLogicAsync().Forget();
  field.Play(25);  // its guard is down then
  // Damage from the opening 25 seconds is dropped, so the sum covers just the 30 seconds played
  // next.
  hero->ClearDamageMeter();
  field.Play(30);
  int64_t damage = 0;
  for (auto& [source, dealt] : hero->GetDamageMeterList()) damage += dealt;
  return damage;
}
}  // namespace

TEST(GearTrial, TellsOfAnyTwoKindsOfWeaponsRoughlyWhatFightsWithBossesShow) {
  std::array<double, kinds> damage{};
  std::array<std::array<int32_t, kinds>, kinds> gains{};
  for (int32_t worn = 0; worn < kinds; ++worn) {
    for (const char* boss : {"GoblinBrute", "SlimeKing", "Treant", "OgreKing", "BogWitch", "Yeti"}) {
      for (bool dashes : {false, true}) {
        // Options and gear are set in prepare so that they are in place by the time the hero
        // fights; other pieces are the same for each weapon, leaving its kind as the difference.
        Field field{{.waves = false, .prepare = [&](SceneParam&) {
                       OptionSaveData::Instance()->AutoSkill = true;
                       OptionSaveData::Instance()->AutoDash = dashes;
                       for (const int32_t id : {commonSword + worn, 12101, 13101, 14101, 15101, 16101}) {
                         auto piece = SampleGear::Wear(id);
                         while (piece->Level() < level) piece->LevelUp();
                         New<UserEquipUseCase>()->Update(piece);
                       }
                       New<UserCharacterUseCase>()->Renew(PlaySession::CurrentHero());
                     }}};
        damage[worn] += double(DamageInHalfAMinute(field, boss));
        // Asked while the worn weapon is still on, since the gain is relative to it. Later fights
        // with the same weapon write these cells again.
        for (int32_t other = 0; other < kinds; ++other)
          gains[worn][other] = GearTrial().Gain(SampleGear::Give(commonSword + other, 1).First()->DataEquip(), level);
      }
    }
  }
  for (int32_t worn = 0; worn < kinds; ++worn) {
    for (int32_t other = 0; other < kinds; ++other) {
      // A gain of 10 means a factor of 1.1. Taking the larger of both quotients bounds the error
      // either way: told 1.2 against shown 1.1 gives about 1.09 and passes.
      const double told = 1 + gains[worn][other] * 0.01, shown = damage[other] / damage[worn];
      EXPECT_LT(std::max(told / shown, shown / told), 1.1) << worn << " to " << other << ": " << told << ", " << shown;
      EXPECT_LT(shown, 1.1) << "a kind that harms bosses more outweighs a grade";
    }
  }
}

TEST(GearTrial, PraisesNoPieceThatCostsMoreElsewhereThanItBrings) {
  constexpr int32_t ring = 15101, muchHealth = 1065, littleAttack = 1012;
  Field field{{.waves = false}};
  const auto withEffect = [](const Ref<UserEquipModel>& piece, int32_t skill) {
    const auto effect = New<UserEquipSkill>();
    effect->SkillId = skill;
    piece->RerollSubSkill(List{effect});
    New<UserEquipUseCase>()->Update(piece);
    return piece;
  };
  const auto hero = PlaySession::CurrentHero();
  // Both rings share id and level, so the gain can come from their effects alone: the spare would
  // trade much health for a little attack.
  hero->SetEquip(E_EquipSlot::Ring, withEffect(SampleGear::Give(ring, 1).First(), muchHealth));
  New<UserCharacterUseCase>()->Update(hero);
  const auto spare = withEffect(SampleGear::Give(ring, 1).First(), littleAttack)->DataEquip();
  EXPECT_LT(GearTrial().Gain(spare), 0);
}
