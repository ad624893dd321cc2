/*
 * Covers what happens when the hero is hit, healed or brought back. A hit goes through the base
 * first; if he survives, a warning effect and perhaps a knock-back follow, which breaks a cast and
 * then lets a fighting hero begin his attack anew. Healing goes through _statusHero, and the
 * number shown is its answer, except for mana, where it's worked out here.
 */
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterTexts.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleSound.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/view/BattleCamera.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/character/DataDamageReduce.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/E_GlobalConfig.h"

namespace {

constexpr float MissileKnockbackSeconds = 0.1f;

Ref<DataTimeEffect> PlainTimeEffect(const std::string& id) {
  return New<DataTimeEffect>(TimeEffectMaster::Get(id), 1, nullptr, 0);
}

}  // namespace

void GoCharacterHero::OnDamageProcess(ICollisionAttacker& attacker, const DamageParameter& attack,
                                      const DamageResult& result) {
  if (IsInvincibility()) return;
  bool isBodyAttack = attack.DamageTypes().Contains(E_DamageType::BodyAttack);
  Vec3 away = Position() - attacker.AttackerNode().Position();
  int32_t push = attacker.KnockBackPower();
  GoCharacterBase::OnDamageProcess(attacker, attack, result);
  if (IsDie()) return;

  auto camera = BattleManager::Instance()->Camera();
  float power = DataCharacterExtension::ConvertIntToDistance(push);
  if (isBodyAttack) {
    camera->CameraEffectAsync("fx_ui_warning_damage").Forget();
    SoundExtension::PlayBattleSe("se_body_damage", 0.5f);
    KnockbackProcess(away, power, GlobalConfigMaster::GetFloat(E_GlobalConfig::HeroBodyDamageKnockBack)).Forget();
  } else {
    camera->CameraEffectAsync("fx_ui_warning_damage_small").Forget();
    // A push of 0 only shows the small warning, while a body blow calls KnockbackProcess even at
    // 0, which still breaks a cast.
    if (push >= 1) KnockbackProcess(away, power, MissileKnockbackSeconds).Forget();
  }
}

Task<> GoCharacterHero::KnockbackProcess(Vec3 direction, float power, float time) {
  Animation()->Damage(2, true);
  ForceStopActiveSkill();
  co_await Knockback(Normalize(direction), power, time, 0);
  // The mode is read after the wait, in which the hero may have been destroyed or sent elsewhere,
  // so a steering player isn't overruled.
  if (!IsDestroyed() && _mode == Mode::Fights) AttackMode(true);  // it was thrown off its stroke
}

// Rates are added, not multiplied: 0.1 from Intake and two active reductions of 0.2 give 0.5. No
// ceiling is set here, and some may count only while he moves or against certain damage types.
float GoCharacterHero::GetDamageReduce(const DamageTypeSet& damageTypes) const {
  float sum = Intake().Reduction(damageTypes, false);
  for (auto& reduction : _dataHero->DamageReduceList().Items()) {
    if (reduction->IsActive(damageTypes.Items(), IsMoving())) sum += reduction->ReduceRate();
  }
  return sum;
}

/// No blow fells it any more beside a boss that has lost already, and only waits for its guard to end.
bool GoCharacterHero::OutlivesTheBeaten() const {
  // Heroes on other teams can still fall, and the enemies aren't looked up for them.
  return _myTeam == E_Team::Player && BattleManager::Instance()->EnemyManager()->IsAnyBeaten();
}

void GoCharacterHero::InvincibilityByBattleFieldItem() {
  ApplyTimeEffect(PlainTimeEffect("InvincibilityForBattleItem"));
}

// The order matters: he rises before OnRevive is sent, so listeners find him alive, and
// invincibility, where asked for, begins before his logic. Collisions come back last, when the
// logic has started.
Task<> GoCharacterHero::ReviveAsync(float hpRate, bool invincibility) {
  Rise(hpRate);
  _subjectRevive.Send(this);
  if (invincibility) ApplyTimeEffect(PlainTimeEffect("InvincibilityForRevive"));
  co_await StartLogicAsync();
  CollisionActivate();
}

void GoCharacterHero::ApplyRecveryHp() { CharacterTexts::ShowRecovery(*this, _statusHero->HealRecoveryHp()); }

void GoCharacterHero::RecoveryHpCustom(int64_t hp) { CharacterTexts::ShowRecovery(*this, _statusHero->Heal(hp)); }

void GoCharacterHero::HealByRateLikeRecoveryHp(float rate) {
  CharacterTexts::QueueHeal(*this, _statusHero->HealByRate(rate));
}

void GoCharacterHero::HealMana(float rate) {
  // The text shows a share of the whole, not of what is missing: 0.25 of 200 shows 50, however
  // much mana he has.
  int32_t amount = RoundEven(float(_statusHero->MaxMana()) * rate);
  _statusHero->HealMana(rate);
  CharacterTexts::QueueMana(*this, amount);
}
