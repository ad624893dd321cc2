/*
 * Takes in new growth data and brings the hero up to date with it. Each setter stores its own copy
 * of the lists and ends in UpdateAbilitySkill, which rebuilds the abilities and stats. Where
 * ascension upgrades come in, _ascend is worked out first, because the rebuild reads it as part of
 * the base.
 */
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/rules/ability/StatusSkillManager.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/GrowthEnums.h"

void DataCharacterHero::UpdateUpgrades(const List<Ref<DataAscendUpgrade>>& ascend, const AbilityList& ascendStatus,
                                       const List<Ref<DataVarkelUpgrade>>& varkels) {
  // All three caches are set before the one rebuild, so it never sees new upgrades beside old
  // status.
  _varkelUpgradeCaches = OwnCopy(varkels);
  _ascendUpgradeCaches = OwnCopy(ascend);
  _ascendStatusAbilities = OwnCopy(ascendStatus);
  UpdateAscendUpgrades();
  UpdateAbilitySkill();
}

void DataCharacterHero::UpdateAscendUpgrades(const List<Ref<DataAscendUpgrade>>& upgrades, const AbilityList& status) {
  _ascendUpgradeCaches = OwnCopy(upgrades);
  _ascendStatusAbilities = OwnCopy(status);
  UpdateAscendUpgrades();
  UpdateAbilitySkill();
}

void DataCharacterHero::UpdateAscendUpgrades() {
  if (!_ascendUpgradeCaches) return;

  // By this setting the status of ascension is no bonus of its own: it widens what the upgrades take their shares of.
  StatusBase base = BaseWithEquipment();
  // A manager for this call only, to total the ascension status. Its base leaves _ascend out, so
  // that repeated calls don't take shares of earlier shares.
  auto manager = New<StatusSkillManager>(Ref(this), base);
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusApplyUpgrade) == 1) {
    for (const auto& ability : _ascendStatusAbilities) ApplyAbilitySkill(ability, manager);
  }
  const StatusTotals& status = manager->Totals();
  _ascend.DamageCut = status.DamageReducePure;
  _ascend.Mana = status.Mana;

  for (const auto& upgrade : _ascendUpgradeCaches) {
    using enum E_AscendUpgradeType;
    int32_t value = upgrade->SkillValue();
    switch (upgrade->Type()) {
      // The value counts in thousandths of base and status together: 150 on a base of 2000 with a
      // status bonus of 400 gives 360. The cases assign and don't add, so calling again doesn't
      // pile up.
      case AttackNormal: _ascend.Atk = PerMille(value, base.Atk + status.AtkNormal); break;
      case AttackSkill: _ascend.AtkSkill = PerMille(value, base.AtkSkill + status.AtkSkill); break;
      case Hp: _ascend.Hp = PerMille(value, base.Hp + status.Hp); break;
      case RecoveryHp: _ascend.RecoveryHp = PerMille(value, base.RecoveryHp + status.RecoveryHp); break;
      case CriticalDamage: _ascend.CriticalDamage = value; break;
      case Coin: _ascend.Coin = value + status.Coin; break;
      case CharacterExp: _ascend.Exp = value + status.Exp; break;
      case MaxLevelCharacter: _ascend.MaxLevel = value; break;
      case MaxLevelEquip:
        for (const auto& piece : _equips) piece->SetAddMaxLevel(value);
        break;
      // Changes none of the hero's own figures.
      case OfflineCoin: break;
    }
  }
}

void DataCharacterHero::UpdateAscendStatus(const AbilityList& abilities) {
  _ascendStatusAbilities = OwnCopy(abilities);
  UpdateAbilitySkill();
}

void DataCharacterHero::UpdateVarkelUpgrades(const List<Ref<DataVarkelUpgrade>>& upgrades) {
  _varkelUpgradeCaches = OwnCopy(upgrades);
  UpdateAbilitySkill();
}

void DataCharacterHero::UpdateVarkelAbilities(const AbilityList& abilities) {
  _varkelAbilities = OwnCopy(abilities);
  UpdateAbilitySkill();
}
