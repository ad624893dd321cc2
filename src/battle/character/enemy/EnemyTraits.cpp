#include "battle/character/effects/CharacterHpLinkManager.h"
#include "battle/character/enemy/EnemySpecialSkillHandler.h"
#include "battle/character/enemy/EnemySpecialSkillKinds.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoCollisionAttacker.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/gimmicks/GoAutoRotation.h"
#include "battle/stage/gimmicks/GoChainCharacter.h"
#include "battle/stage/gimmicks/GoCollisionTimeEffect.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataDamageReduce.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/Const.h"
#include "master/define/E_EnemySpecialSkill.h"
#include "master/stage/EnemySpecialSkillMaster.h"

/// A chain runs from it to the nearest enemy that has none yet. Who touches it takes `CustomValue1` thousandths of its
/// attack, again after each `TimeValue` seconds.
class EnemySpecialSkillChainCharacter : public EnemySpecialSkillHandler {
  void Apply(GoCharacterEnemy&) override { ApplyAsync().Forget(); }

  Task<> ApplyAsync() {
    _chain = co_await BattleManager::Instance()->PrefabCache()->GetOrLoadAsync("GoChainCharacter");
    if (!_chain || !IsSameLife()) co_return;
    if (Enemy().IsStartAI()) co_return Chain();
    Enemy().OnStartAI().SubscribeOnce(this, [this] { ChainLaterAsync().Forget(); });
  }

  Task<> ChainLaterAsync() {
    if (Enemy().IsChained()) co_return;
    co_await DelayMs(1000);
    if (IsSameLife() && BattleManager::IsExist()) Chain();
  }

  void Chain() const {
    GoCharacterEnemy& enemy = Enemy();
    auto partner = enemy.IsChained() || enemy.IsDie() || !enemy.IsActive() ? nullptr : NearestFreeFellow();
    if (!partner) return;
    auto damage = New<DamageParameter>(E_DamageType::Unknown, enemy.Status()->Atk(), &enemy.GetNode(),
                                       Thousandths(Row().CustomValue1));
    Handle<Node> chain = _chain->CopyTo(Scenes::Active()->Top());
    chain->Get<GoChainCharacter>()->Initialize(&enemy, partner, damage, 0, Row().TimeValue);
    // One that is released only hides, and the idle stage would gather them for hours.
    EveryFrame().Subscribe(chain.get(), [chain] {
      if (!chain->IsSelfActive()) chain->Destroy();
    });
  }

  Handle<GoCharacterBase> NearestFreeFellow() const {
    Handle<GoCharacterBase> nearest;
    int32_t least = INT32_MAX;
    for (auto& fellow : BattleManager::Instance()->EnemyManager()->FieldEemies()) {
      if (!fellow || fellow == &Enemy() || fellow->IsChained() || fellow->IsDie() || !fellow->IsActive()) continue;
      const int32_t distance = RoundEven(Distance(fellow->Position(), Enemy().Position()) * 1000);
      if (distance >= least) continue;
      nearest = fellow;
      least = distance;
    }
    return nearest;
  }

  Ref<Prefab> _chain;
};

/// `CustomValue2` things circle around it and hurt for `CustomValue1` thousandths of its attack, until it falls or the
/// battle ends.
class EnemySpecialSkillRotationAround : public EnemySpecialSkillHandler {
public:
  ~EnemySpecialSkillRotationAround() override { Remove(); }

private:
  void Apply(GoCharacterEnemy& enemy) override {
    _ring = Node::Create("Rotation " + enemy.GetNode().Name());
    _ring->SetPosition(enemy.Position());
    _ring->SetActive(false);
    AtDeathBegin([this] { Remove(); });
    Keep(BattleManager::Instance()->OnGameEnd().Subscribe([this](auto&&...) { Remove(); }));
    // An enemy is set up before it is placed, and may be set aside later.
    EachFrame([this](float) {
      if (!_ring || _ring->IsSelfActive() == Enemy().IsActive()) return;
      _ring->SetPosition(Enemy().Position());
      _ring->SetActive(Enemy().IsActive());
    });
    CreateAsync().Forget();
  }

  Task<> CreateAsync() {
    auto prefab =
        co_await BattleManager::Instance()->PrefabCache()->GetOrLoadAsync("CharacterAround/" + Row().TargetId);
    if (!prefab || !_ring || !IsSameLife()) co_return;
    std::vector<Handle<Node>> objects;
    for (int32_t i = 0; i < Row().CustomValue2; ++i) objects.push_back(MakeObject(*prefab));
    const float radius = 2 * Enemy().Collider()->WorldBounds().Extents().x + 1.5f;
    _ring->Add<GoAutoRotation>()->Initialize(&Enemy().GetNode(), std::move(objects), 35, radius, radius, 2);
  }

  Handle<Node> MakeObject(const Prefab& prefab) const {
    Handle<GoCharacterEnemy> enemy = &Enemy();
    const float rate = Thousandths(Row().CustomValue1);
    auto object = prefab.CopyTo(*_ring);
    object->SetLocalPosition(Vec3(0));
    object->SetLayer(Const::LAYER_Enemy);
    if (auto attacker = object->Get<GoCollisionAttacker>()) {
      attacker->Initialize(enemy->GetDamageParam(rate), 0,
                           [enemy](std::string_view tag) { return enemy && enemy->IsTargetTag(tag); });
    }
    if (auto row = TimeEffectMaster::Get(Row().TargetId2)) {
      auto effect = New<DataTimeEffect>(row, 1, nullptr, 0);
      effect->SetCustomValue(RoundEven64(rate * float(enemy->Status()->Atk())));
      effect->SetTeam(enemy->MyTeam());
      object->Ensure<GoCollisionTimeEffect>()->Initialize(
          effect, [enemy](std::string_view tag) { return enemy && BattleUtil::IsTargetTag(enemy->MyTeam(), tag); });
    }
    return object;
  }

  void Remove() {
    if (auto ring = std::exchange(_ring, {})) ring->Destroy();
  }

  Handle<Node> _ring;
};

/// A shield of `CustomValue1` thousandths of its hit points. After `TimeValue` seconds without a hit, `CustomValue2`
/// thousandths of that grow back each second.
class EnemySpecialSkillShield : public EnemySpecialSkillHandler {
  void Apply(GoCharacterEnemy& enemy) override {
    const float size = Thousandths(Row().CustomValue1) * float(enemy.Status()->MaxHp());
    enemy.SetShield(RoundEven64(size), Thousandths(Row().CustomValue2) * size, Row().TimeValue, enemy.IsBoss());
  }
};

/// It shares its hit points with all who name the same group.
class EnemySpecialSkillHpLink : public EnemySpecialSkillHandler {
  void Apply(GoCharacterEnemy& enemy) override {
    BattleManager::Instance()->HpLinkManager()->AddLink(Row().TargetId.empty() ? "TempKey" : Row().TargetId, &enemy, 1);
  }
};

/// It takes less damage of some kinds.
class EnemySpecialSkillDamageReduce : public EnemySpecialSkillHandler {
  void Apply(GoCharacterEnemy& enemy) override {
    auto group = New<DataDamageReduceGroup>(Row().TargetId, 0, 1, 1);
    for (auto& reduction : group->Datas()) enemy.Intake().AddDamageReduce(reduction);
    AtDeathBegin([this, group] {
      for (auto& reduction : group->Datas()) Enemy().Intake().RemoveDamageReduce(*reduction);
    });
  }
};

/// Nothing stuns, freezes or holds it.
class EnemySpecialSkillCCIgnore : public EnemySpecialSkillHandler {
  void Apply(GoCharacterEnemy& enemy) override { enemy.SetIgnoreCC(true); }
};

/// The player's tag skills are locked for as long as it is on the field.
class EnemySpecialSkillTagSkillLock : public EnemySpecialSkillHandler {
public:
  ~EnemySpecialSkillTagSkillLock() override {
    if (_locked) _locked->TagSkillUnlock();
  }

private:
  void Apply(GoCharacterEnemy&) override {
    _locked = BattleManager::Instance()->PlayerManager();
    _locked->TagSkillLock();
  }

  Handle<PlayerManager> _locked;
};

/// For a name over the gauge: what it tells of is done by other columns.
class EnemySpecialSkillNone : public EnemySpecialSkillHandler {
  void Apply(GoCharacterEnemy&) override {}
};

void AddEnemyTraits(EnemySpecialSkillKinds& kinds) {
  using enum E_EnemySpecialSkill;
  kinds.Add<EnemySpecialSkillChainCharacter>(ChainCharacter);
  kinds.Add<EnemySpecialSkillRotationAround>(RotationAround);
  kinds.Add<EnemySpecialSkillShield>(Shield);
  kinds.Add<EnemySpecialSkillHpLink>(HpLink);
  kinds.Add<EnemySpecialSkillDamageReduce>(DamageReduce);
  kinds.Add<EnemySpecialSkillCCIgnore>(CCIgnore);
  kinds.Add<EnemySpecialSkillTagSkillLock>(TagSkillLock);
  kinds.Add<EnemySpecialSkillNone>(None);
}
