/*
 * Runs areas that hurt foes in cycles, around a parent node. ShowVisualAsync stores the row and
 * damage and loads the visual; then one of two handlers takes over. RadiusDamageHandler measures
 * distances each frame and remembers whom it has reached, while RadiusDamageHandlerGoAttacker lets
 * a trigger collider find the hits. Both use StepCycle to learn when foes may be hurt again, and
 * Dispose ends the subscriptions and returns the visual.
 */
#include "battle/character/effects/RadiusDamageHandler.h"

#include <algorithm>

#include "base/scene/SimplePool.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoCollisionAttacker.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Collider.h"
#include "engine/physics/SphereCollider.h"
#include "master/attack/RadiusDamageMaster.h"
#include "master/attack/TimeEffectMaster.h"

RadiusDamageArea::RadiusDamageArea() = default;
RadiusDamageArea::~RadiusDamageArea() { Dispose(); }

void RadiusDamageArea::SetHidden(bool isHidden) {
  // Kept even when there is no visual yet; ShowVisualAsync applies it once loading is done.
  _isHide = isHidden;
  if (_attachEffect) _attachEffect->SetActive(!isHidden);
}

void RadiusDamageArea::Dispose() {
  // Tells a load in progress that its result is no longer wanted.
  ++_disposals;
  _dispose.Dispose();
  // The handle is emptied before the return, so disposing twice can't give the same visual back
  // twice.
  auto visual = std::exchange(_attachEffect, {});
  if (auto& battle = BattleManager::Instance(); visual && battle) battle->EffectPool()->Return(visual);
}

Task<bool> RadiusDamageArea::ShowVisualAsync(Ref<RadiusDamageMaster> master, Ref<DamageParameter> damage,
                                             Handle<Node> parent) {
  // Clears away an earlier run, so its subscriptions don't work beside the new ones. The count is
  // copied after this call, which raises it.
  Dispose();
  int32_t disposals = _disposals;
  _master = master;
  _damageParameter = damage;
  auto row = master->TimeEffectId.empty() ? nullptr : TimeEffectMaster::Get(master->TimeEffectId);
  _timeEffect = row ? New<DataTimeEffect>(row, 1, nullptr, 0) : nullptr;

  auto battle = BattleManager::Instance();
  auto visual = co_await battle->Util()->CreateEffectAsync(master->AttachEffect, parent->Position(), 0);
  // The area was disposed or started anew, or the parent vanished, during the load. The visual was
  // never stored, so Dispose can't return it and it has to go back here.
  if (disposals != _disposals || !parent) {
    battle->EffectPool()->Return(visual);
    co_return false;
  }
  _attachEffect = visual;
  SetHidden(_isHide);
  co_return bool(visual);
}

bool RadiusDamageArea::StepCycle(E_Team team) {
  // Without a repeat time no cycle ends, and a foe is not hit a second time.
  if (_master->DamageRepeatTime <= 0) return false;
  _curtime += BattleTime::GetDeltaTime(team);
  if (_curtime <= _master->DamageRepeatTime) return false;
  // The surplus is carried over to keep the rhythm: with a repeat time of 1, a clock at 1.05 goes
  // on from 0.05.
  _curtime -= _master->DamageRepeatTime;
  return true;
}

void RadiusDamageArea::ApplyTimeEffect(GoCharacterBase& character, int64_t attack) const {
  if (!_timeEffect || character.IsDie()) return;
  // One effect object serves the characters in turn, so its value, team and shooter are written
  // anew before each use.
  _timeEffect->SetCustomValue(attack);
  _timeEffect->SetTeam(character.MyTeam());
  _timeEffect->SetShooter(_shooter);
  character.ApplyTimeEffect(_timeEffect);
}

Task<> RadiusDamageHandler::InitializeAsync(Ref<RadiusDamageMaster> master, Ref<DamageParameter> damage,
                                            Handle<Node> parent, E_Team team) {
  if (!co_await ShowVisualAsync(master, damage, parent)) co_return;
  float radius = DataCharacterExtension::ConvertIntToDistance(master->Radius);
  auto sphere = _attachEffect->Get<SphereCollider>();
  // Either the visual is scaled to the row's radius, by 2 * radius as its diameter, or the reach
  // is taken from the visual's own sphere. Without a sphere the row's radius stays.
  if (master->UseColliderSize != 1) {
    _attachEffect->SetLocalScale(2 * radius);
  } else if (sphere) {
    radius = sphere->Radius();
  }
  // Step finds the foes by distance, so the sphere serves as a measure and must not collide.
  if (sphere) sphere->SetEnabled(false);
  _attachEffect->SetParent(parent.get());
  _attachEffect->SetLocalPosition(Vec3(0));
  _hashCharacters.clear();
  _dispose.Add(EveryFrame().Subscribe(parent.get(), [=, this] { Step(*parent, radius, team); }));
}

void RadiusDamageHandler::Step(const Node& parent, float radius, E_Team team) {
  // Returning before StepCycle also stops the cycle's clock while the area is hidden.
  if (_isHide) return;
  // Damage can set off events that release this area; the reference keeps it alive until the step
  // is done.
  Ref<RadiusDamageHandler> keep(this);
  // Foes are gathered first and hurt afterwards, because a death may change the team's list during
  // the loop. For the same reason each handle is tested again below.
  std::vector<Handle<GoCharacterBase>> reached;
  for (auto& foe : BattleManager::Instance()->Util()->GetTargetTeamManager(team)->Characters().Items()) {
    if (!foe || Distance(foe->Position(), parent.Position()) > radius || foe->IsDie() || !foe->IsActive()) continue;
    if (std::ranges::find(_hashCharacters, foe.get()) != _hashCharacters.end()) continue;
    _hashCharacters.push_back(foe.get());
    reached.push_back(foe);
  }
  for (auto& foe : reached) {
    if (foe) ApplyDamage(*foe);
  }
  if (StepCycle(team)) _hashCharacters.clear();
}

void RadiusDamageHandler::ApplyDamage(GoCharacterBase& character) {
  // An invincible foe has already been noted for this cycle, so it isn't tried again before the
  // next one, even if its protection ends.
  if (character.IsDie() || character.IsInvincibility()) return;
  const int64_t dealt = character.DamageByManual(_damageParameter);
  if (_shooter) _shooter->CountWound(character, dealt);
  character.PlayEffect(_master->HitEffect);
  ApplyTimeEffect(character, _damageParameter->Attack());
}

Task<> RadiusDamageHandlerGoAttacker::InitializeAsync(Ref<RadiusDamageMaster> master, Ref<DamageParameter> damage,
                                                      Handle<Node> parent, E_Team team,
                                                      std::function<bool(std::string_view)> isTargetTag) {
  if (!co_await ShowVisualAsync(master, damage, parent)) co_return;
  Handle<Collider> trigger = _attachEffect->Get<SphereCollider>();
  if (!trigger) trigger = _attachEffect->Get<CapsuleCollider>();
  // With neither a sphere nor a capsule the visual is shown but hurts nobody.
  if (!trigger) co_return;
  trigger->SetTrigger(true);
  trigger->SetEnabled(true);
  auto attacker = _attachEffect->Ensure<GoCollisionAttacker>();
  // A radius of 0 keeps the visual's own size.
  if (master->Radius > 0) _attachEffect->SetLocalScale(DataCharacterExtension::ConvertIntToRate(master->Radius));
  attacker->Initialize(damage, 0, isTargetTag);

  _dispose.Add(EveryFrame().Subscribe([=, this] {
    // Once the parent is gone the area disposes itself, and it has to leave at once because the
    // visual's handle is then empty.
    if (!parent || !_attachEffect) return Dispose();
    _attachEffect->SetPosition(parent->Position());
    // Resetting the collider lets it hit foes again that it has already hit; a hidden area neither
    // resets nor counts time.
    if (!_isHide && StepCycle(team)) attacker->ResetCollider();
  }));
  _dispose.Add(attacker->OnHitConfirmEvent().Subscribe([this](Handle<GoCharacterBase> character, int64_t dealt) {
    // The damage has been dealt by the collider at this point, so what remains is the credit and
    // the timed effect.
    if (_shooter) _shooter->CountBlow(*character, dealt);
    ApplyTimeEffect(*character, _damageParameter->AttackWithDamageRate());
  }));
}
