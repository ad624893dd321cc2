/*
 * Fills a table of stat rows from a hero and plays their rise. Each row gets a status tied to the
 * current hero and, where a next hero is given, one to compare it with. The full Initialize raises
 * _shownCount, by which a running PlayLevelUpAnimation notices that the rows now show something
 * else. Rows that the prefab leaves out are skipped.
 */
#include "ui/kit/icons/CharacterStatusView.h"

#include <vector>

#include "base/screen/UIExtension.h"
#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"

namespace {
// Ties a status to its hero and passes null through, so a stat that yields no status needs no
// check by the caller.
Ref<CharacterStatusEntity> OfHero(Ref<CharacterStatusEntity> status, const Ref<DataCharacterHero>& hero) {
  if (status) status->SetHero(hero);
  return status;
}
}  // namespace

void CharacterStatusView::Initialize(const Ref<DataCharacterHero>& dataCharacter,
                                     const Ref<DataCharacterHero>& nextLevelData, bool isShowNextLevel) {
  using enum E_CharacterStatus;
  ++_shownCount;
  _isShowNextLevel = isShowNextLevel;
  // Pairs each row with its stat; a new row needs an entry here to be filled. Unset rows may stand
  // in the list, as Init skips them.
  const std::pair<Handle<StatusTextWithIconView>, E_CharacterStatus> rows[] = {
      {_atk, Attack},
      {_atkSkill, SkillDamage},
      {_atkWeaponBonus, AttackWeaponBonus},
      {_hp, Hp},
      {_recoveryHp, RecoveryHp},
      {_atkSpeed, AttackSpeed},
      {_critical, Critical},
      {_criticalDamage, CriticalDamage},
      {_criticalSkill, CriticalSkill},
      {_criticalSkillDamage, CriticalSkillDamage},
      {_superCritical, SuperCritical},
      {_supercriticalSkill, SuperCriticalSkill},
      {_mana, Mana},
      {_manaSpeed, RecoveryMana},
      {_moveSpeed, MoveSpeed},
      {_evasion, Evasion},
      {_damageReduce, DamageReduce},
      {_dashCooltimeReduce, DashCooltimeReduce},
      {_propertyIce, PropertyIce},
      {_propertyFire, PropertyFire},
      {_propertyElectric, PropertyElectric},
      {_propertyEarth, PropertyEarth},
      {_propertyActive, PropertyActive},
      {_propertyAutocast, PropertyAutoCast},
      {_propertyTrigger, PropertyTrigger},
      {_propertyCooltimeAutocast, PropertyCooltimeAutoCast}};
  for (auto& [row, status] : rows) Init(row, dataCharacter, nextLevelData, status);

  // The dash row stays out of the list because it shows only where the config value is exactly 1.
  // It is hidden otherwise, as the prefab may have left it on.
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::ShowStatusDash) == 1) {
    Init(_dashSpeed, dataCharacter, nextLevelData, DashSpeed);
  } else {
    UIExtension::SetActive(_dashSpeed, false);
  }
}

// Takes the two values as given instead of working them out from the hero. It leaves _shownCount
// alone, so it doesn't end a running animation.
void CharacterStatusView::Initialize(const Ref<DataCharacterHero>& hero, int64_t atk, int64_t hp) {
  if (_atk) _atk->Initiailze(OfHero(New<CharacterStatusEntity>(E_CharacterStatus::Attack, atk), hero));
  if (_hp) _hp->Initiailze(OfHero(New<CharacterStatusEntity>(E_CharacterStatus::Hp, hp), hero));
}

void CharacterStatusView::Init(const Handle<StatusTextWithIconView>& row, const Ref<DataCharacterHero>& current,
                               const Ref<DataCharacterHero>& next, E_CharacterStatus status) {
  if (!row) return;
  auto statusOf = [status](const Ref<DataCharacterHero>& hero) {
    return hero ? OfHero(CharacterStatusEntityExtension::GetStatusEntity(hero, status), hero) : nullptr;
  };
  // Without a current status the row keeps what it showed before. A missing next hero, or one
  // without this status, passes null for the comparison.
  if (auto now = statusOf(current)) row->Initiailze(now, statusOf(next), _isShowNextLevel);
}

Task<> CharacterStatusView::PlayLevelUpAnimation(bool sequence) {
  std::vector<Handle<StatusTextWithIconView>> rows = {
      _atk,       _atkSkill,  _hp,      _recoveryHp,   _critical,  _criticalDamage,    _mana,
      _manaSpeed, _moveSpeed, _evasion, _damageReduce, _dashSpeed, _dashCooltimeReduce};
  // In sequence, attack speed comes third, after _atkSkill and before _hp; otherwise it comes
  // fifth, after _recoveryHp.
  rows.insert(rows.begin() + (sequence ? 2 : 4), _atkSpeed);

  const int32_t shown = _shownCount;
  std::vector<Task<>> rising;
  for (auto& row : rows) {
    // Matters in sequence, where Initialize can run while a row is awaited: if the count was 3 at
    // the start and is 4 after the second row, the third no longer rises.
    if (shown != _shownCount) co_return;  // these are other stats by now
    if (!row) continue;
    rising.push_back(row->LevelUpAnimation());
    if (sequence) co_await rising.back();
  }
  co_await WhenAll(std::move(rising));
}
