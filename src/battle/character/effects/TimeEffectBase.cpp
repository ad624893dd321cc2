/*
 * Carries one timed effect from its start to its end on a character. The manager calls Initialize,
 * then Apply, then OnUpdate frame by frame, and OnDestroy once the effect has left its list.
 * Running out of time doesn't remove it directly: ForceRelease sends the completion signal, and
 * the manager's subscription does the removal.
 */
#include "battle/character/effects/TimeEffectBase.h"

#include <algorithm>

#include "base/scene/SimplePool.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_TimeEffect.h"

TimeEffectBase::TimeEffectBase() = default;
TimeEffectBase::~TimeEffectBase() = default;

void TimeEffectBase::Initialize(Handle<TimeEffectManager> manager, Ref<DataTimeEffect> data,
                                Handle<GoCharacterBase> target) {
  _manager = std::move(manager);
  _data = std::move(data);
  _target = std::move(target);
  auto monster = As<DataCharacterEnemy>(_target->Data());
  _isBoss = monster && monster->Grade() == E_EnemyGrade::Boss &&
            GlobalConfigMaster::GetInt(E_GlobalConfig::BossStunTimeReduce) == 1;
}

void TimeEffectBase::Apply() {
  if (_showCreateEffect) _target->PlayEffect(_data->Master()->CreateEffect);
  if (!_data->Master()->AttachEffect.empty()) AttachEffectAsync().Forget();
  // This enters the manager's Apply again while the outer call is still running, so this effect
  // may have been replaced or ended on return. TimeEffectStat checks _flagComplete for that
  // reason.
  if (AutoExecuteAddSkill()) ExecuteAddSkill();
}

/// Effects with the same visual share it; the manager takes it away with the last of them.
Task<> TimeEffectBase::AttachEffectAsync() {
  std::string name = _data->Master()->AttachEffect;
  auto root = _target->AttachEffectRoot();
  if (root->Child(name)) co_return;
  auto visual = co_await GoCharacterBase::CreateEffect(name);
  if (!visual) co_return;
  // The wait may outlast the bearer, its manager or the effect, and another effect may have hung
  // the same visual meanwhile. The new one then goes back to the pool.
  bool isWanted = root && _manager && _target->TimeEffect().get() == _manager.get() && _manager->ShowsVisual(name);
  if (!isWanted || root->Child(name)) co_return BattleManager::Instance()->EffectPool()->Return(visual);

  Vec3 low = _target->Position() + Up * 0.25f, head = _target->GetPosition(E_CharacterPosition::Top);
  auto where = _data->AttachPosition();
  visual->SetName(name);
  constexpr float tallestWithin = 3.4f;  // a larger body would hide what surrounds it
  const bool isAround = where != E_CharacterPosition::Bottom && where != E_CharacterPosition::Top;
  // With 6.8 between low and head the scale is 2; at 3.4 or less it stays 1.
  visual->SetLocalScale(isAround ? std::max(1.0f, (head.y - low.y) / tallestWithin) : 1);
  visual->SetPosition(where == E_CharacterPosition::Bottom ? low
                      : where == E_CharacterPosition::Top  ? head
                                                           : (low + head) / 2.0f);
  visual->SetParent(root.get());
  visual->SetActive(true);
}

void TimeEffectBase::ExecuteAddSkill() {
  auto& key = _data->Master()->AddSkillId;
  auto row = key.empty() ? nullptr : TimeEffectMaster::Get(key);
  if (!row) return;
  auto next = New<DataTimeEffect>(row, _data->Level(), nullptr, _data->UserValue());
  next->SetCustomValue(_data->CustomValueByExternal());
  next->SetTeam(_data->MyTeam());
  next->SetShooter(_data->Shooter());
  // It has to pass the same checks for immunity, chance and stacks as an effect from elsewhere.
  _manager->Apply(next);
}

void TimeEffectBase::OnDestroy(bool isOverwrite) {
  if (!isOverwrite) _target->PlayEffect(_data->Master()->DestroyEffect);
}

void TimeEffectBase::OnUpdate() {
  float seconds = BattleTime::GetDeltaTime(_target->MyTeam());
  if (_isBoss && _data->EffectType() == E_TimeEffect::Stun)
    seconds *= GlobalConfigMaster::GetFloat(E_GlobalConfig::BossStunTimeReduce);
  _curLifeTime += seconds;
  if (_curLifeTime > _data->Time()) ForceRelease();
}

void TimeEffectBase::ForceRelease() {
  // The subscriber drops the effect from the manager's list, perhaps with the last reference to
  // it. The flag lets the signal out once, and as Remove sets it too, a replaced effect ends
  // without one.
  Ref<TimeEffectBase> keep(this);
  if (!std::exchange(_flagComplete, true)) _subjectComplete.Send();
}
