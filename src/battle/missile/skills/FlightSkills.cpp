/*
 * Changes how a missile flies: its size, speed and growth, how many targets it goes through, and
 * where it heads after a wall or a hit. The simple skills act once, at the start, by adding to the
 * missile's own figures. The other two stay at work during the flight and steer by setting the
 * node's forward direction. Bouncing answers obstacle contacts, while turning to a new foe needs a
 * contact first and then the confirmed hit on the same character.
 */
#include <algorithm>

#include "battle/character/GoCharacterBase.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/skills/MissileSkillBase.h"
#include "battle/missile/skills/MissileSkillFactory.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"
#include "domain/data/attack/DataMissileSkill.h"
#include "engine/core/Numbers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "master/attack/MissilePropertyMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_MissileSkillType.h"

namespace {

/// `SkillValue` thousandths larger.
class MissileSkillAddScale : public MissileSkillBase {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    if (IsSkillable()) missile.AddScale(Data()->SkillValue());
  }
};

/// `SkillValue` thousandths faster.
class MissileSkillAddSpeed : public MissileSkillBase {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    if (IsSkillable()) missile.AddSpeed(Data()->SkillValue());
  }
};

/// Grows by `SkillValue` thousandths a second.
class MissileSkillScaleAccelation : public MissileSkillBase {
  // Has no IsSkillable check, unlike size and speed, so the growth is added at every start.
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    missile.AddScaleAccelation(Data()->SkillValue());
  }
};

/// Goes through one more target a level.
class MissileSkillPenetrait : public MissileSkillBase {
  void OnShootEvent(GoMissileBase& missile) override { missile.AddMaxPentraitCount(Level()); }
};

/// Bounces off `SkillValue` walls a level. Factors on its attack, in thousandths: `Param1` for the first bounce,
/// `Param2` for the second, `Param3` for all others; 0 leaves it.
class MissileSkillReflect : public MissileSkillBase {
  static constexpr float RayLength = 10, FarthestWall = 5, ColliderPause = 0.1f;

  void OnShootEvent(GoMissileBase& missile) override {
    // Adds at least 1, even where the row's value is 0.
    missile.AddMaxObstacleCount(std::max(Row().SkillValue * Level(), 1));
    _damageRateTable.clear();
    // Only positive rates enter, so the table may hold fewer than three factors, or none, which
    // leaves the attack as it is.
    for (int32_t rate : {Row().Param1, Row().Param2, Row().Param3}) {
      if (rate > 0) _damageRateTable.push_back(float(rate) * 0.001f);
    }
  }

  /// Of the side that it has touched. Where a long step has led into the wall or through it, of the one it came from.
  static std::optional<Vec3> NormalOf(const Collider& wall, Vec3 position, Vec3 facing) {
    Vec3 away = (position - wall.ClosestPoint(position)) * Vec3(1, 0, 1);
    // Negative means that the missile still faces the wall from outside: flying along +Z with the
    // closest point 0.1 ahead gives -0.1 and the normal -Z. Inside the wall the closest point is
    // the position itself, which gives 0, and beyond it the sign turns positive. Both cases go on
    // to the ray, which starts one step behind the missile.
    if (glm::dot(away, facing) < -1e-4f) return Normalize(away);
    auto hit =
        Physics::Raycast(position - facing, facing, RayLength, BattleManager::Instance()->Util()->LayerMaskFieldObject);
    // Without a wall near enough there is no normal, and the caller then leaves heading, life and
    // attack untouched.
    if (!hit || Distance(hit->Point, position) > FarthestWall) return {};
    return hit->Normal;
  }

  void OnCollisionObstacleEvent(Collider& wall) override {
    GoMissileBase& missile = Parent();
    Node& node = missile.GetNode();
    auto normal = NormalOf(wall, node.Position(), node.Forward());
    if (!normal) return;
    node.SetForward(glm::reflect(node.Forward(), *normal));
    missile.ColliderTimer(ColliderPause);

    float leastLife = GlobalConfigMaster::GetFloat(E_GlobalConfig::MissileReflectLifeTime);
    // Leaves a late bounce enough time to be of use: with a life of 3, a least of 1 and 0.5
    // remaining, the current time is set back to 2.
    if (leastLife > missile.RemainLifeTime())
      missile.SetCurrentLifeTime(missile.Data()->Master()->LifeTime - leastLife);
    if (_damageRateTable.empty()) return;
    // Bounces past the end of the table use its last factor. The factor applies to the attack as
    // it then stands, so reductions build up: 800, 500 and 300 take 1000 to 800, 400, 120 and then
    // 36. The clamp needs a table that isn't empty, hence the return above.
    float factor =
        _damageRateTable[std::clamp<size_t>(missile.ObstacleCollisionCount(), 1, _damageRateTable.size()) - 1];
    DamageParameter& damage = *missile.DamageParam();
    damage.UpdateAttack(RoundEven64(factor * float(damage.Attack())));
  }

  std::vector<float> _damageRateTable;
};

/// After a hit it turns to the nearest foe that it hasn't hit yet, `SkillValue` times. Whom only its sparks have
/// reached, it still flies at.
class MissileSkillAutoChangeDirection : public MissileSkillBase {
  static constexpr float Sight = 10;

  void Initialize(GoMissileBase& missile, Ref<DataMissileSkill> data) override {
    MissileSkillBase::Initialize(missile, std::move(data));
    _changeCount = 0;
    _hitList.clear();
    _touched = nullptr;
  }

  void OnAttackEvent(Collider*, GoCharacterBase* character) override { _touched = character; }

  void OnHitConfirmEvent(GoCharacterBase& character, int64_t damage) override {
    MissileSkillBase::OnHitConfirmEvent(character, damage);
    // The exchange uses up the contact whether it matches or not, so one touch can turn the
    // missile once at most. Damage confirmed without a matching touch neither turns it nor enters
    // the list.
    if (std::exchange(_touched, nullptr) != &character || _changeCount >= Data()->SkillValue()) return;
    // Listed before the search, or the foe just hit would be the nearest again.
    _hitList.push_back(character.InstanceId());
    Node& node = Parent().GetNode();
    const GoCharacterBase* next = NearestUnhurt(node.Position());
    // With nobody in sight it flies straight on, and the turn isn't used up.
    if (!next) return;
    node.SetForward(Normalize((next->Position() - node.Position()) * Vec3(1, 0, 1)));
    ++_changeCount;
  }

  const GoCharacterBase* NearestUnhurt(Vec3 position) const {
    const GoCharacterBase* nearest = nullptr;
    int32_t least = INT32_MAX;
    for (auto& foe : BattleManager::Instance()->Util()->GetTargetTeamManager(Parent().MyTeam())->Characters().Items()) {
      if (!foe || !foe->IsInTheFight()) continue;
      float distance = Distance(position, foe->Position());
      // Compares in rounded thousandths, and of equals the earlier in the list stays: 2.0001 and
      // 2.0004 both count as 2000.
      if (distance >= Sight || RoundEven(distance * 1000) >= least) continue;
      if (std::ranges::find(_hitList, foe->InstanceId()) != _hitList.end()) continue;
      nearest = foe.get();
      least = RoundEven(distance * 1000);
    }
    return nearest;
  }

  int32_t _changeCount = 0;
  std::vector<int32_t> _hitList;
  // Serves for comparing addresses only and is never dereferenced.
  const GoCharacterBase* _touched = nullptr;  // and not yet hurt
};

}  // namespace

void MissileSkillFactory::AddFlightChanges() {
  using enum E_MissileSkillType;
  Add<MissileSkillAddScale>(AddScale);
  Add<MissileSkillAddSpeed>(AddSpeed);
  Add<MissileSkillScaleAccelation>(ScaleAccelation);
  Add<MissileSkillPenetrait>(Penetrait);
  Add<MissileSkillReflect>(Reflect);
  Add<MissileSkillAutoChangeDirection>(MissileAutoChangeDirection);
}
