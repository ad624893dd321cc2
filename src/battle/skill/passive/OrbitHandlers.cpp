#include "battle/character/GoCharacterBase.h"
#include "battle/character/effects/RadiusDamageHandler.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoCollisionAttacker.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/BattleUtil.h"
#include "battle/skill/HeroSkillKinds.h"
#include "battle/stage/MissileBlocker.h"
#include "battle/stage/gimmicks/GoAutoRotation.h"
#include "battle/stage/gimmicks/GoCollisionTimeEffect.h"
#include "battle/view/input/IHeroController.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Prefab.h"
#include "master/attack/RadiusDamageMaster.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/Const.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/SkillEnums.h"

namespace {

/// What a skill keeps around its hero.
class Surrounding : public HeroSkillApplyHandler {
protected:
  static Task<Ref<Prefab>> LoadMemberAsync(std::string name) {
    return TheBattle().PrefabCache()->GetOrLoadAsync("CharacterAround/" + name);
  }
  std::function<bool(std::string_view)> FoeTest() const {
    return [team = _hero->MyTeam()](std::string_view tag) { return BattleUtil::IsTargetTag(team, tag); };
  }

  /// Its `_damage`, so many times the skill's value, follows that and the hero's stats from now on, every so many
  /// seconds; 0 for the usual pace.
  void KeepDamageUpToDate(E_HeroAttackType type, float factor, float period) {
    if (period <= 0) period = GlobalConfigMaster::GetFloat(E_GlobalConfig::UpdateDamageParamTime);
    EachFrame([this, type, factor, period, elapsed = 0.0f]() mutable {
      elapsed += DeltaTime();
      if (elapsed <= period) return;
      elapsed = 0;
      if (!_damage) return;
      _hero->UpdateDamageParam(_damage, type, E_ActiveSkillCategory::Other);
      _damage->SetAttackRate(ValueRate() * factor);
    });
  }

  Ref<DamageParameter> _damage;
};

/// Adds `Param1` shields a level to the ring of the hero's team, each good for `Param2` missiles. They outlast the
/// skill, but not a hero who is replaced.
class HeroSkillApplyAttachCharacter : public Surrounding {
  void Begin() override { CreateAsync().Forget(); }
  void End() override {
    if (_hero && _hero->GetNode().IsActive()) return;
    for (auto& guardian : _guardians) {
      if (guardian) guardian->Destroy();
    }
  }

  Task<> CreateAsync() {
    Node& holder = TheBattle().Mono()->GetNode();
    std::string name = "GoAutoRotation_Hero" + ToText(_hero->MyTeam());
    auto node = holder.Child(name);
    if (!node) node = Node::Create(name, holder);
    auto ring = node->Ensure<GoAutoRotation>();
    auto prefab = co_await LoadMemberAsync(Data()->SkillId());
    if (!prefab || !_hero) co_return;

    for (int32_t i = 0; i < Param1() * Data()->Level(); ++i) Arm(*_guardians.emplace_back(prefab->CopyTo(*node)));
    ring->Initialize(&_hero->GetNode(), {node->Children().begin(), node->Children().end()}, 50, 1, 2, 2);
    auto follow = [ring](const Handle<GoCharacterHero>& hero) {
      ring->SetDefendencyHero(TheBattle().Controller(), hero);
    };
    follow(_hero);
    TheBattle().OnSwapCharacter().Subscribe(ring.get(), follow);
  }

  void Arm(Node& guardian) const {
    guardian.Ensure<MissileBlocker>()->Initiailze(_hero, Param2());
    if (auto effect = MakeSecondEffect()) guardian.Ensure<GoCollisionTimeEffect>()->Initialize(effect, FoeTest());
  }

  std::vector<Handle<Node>> _guardians;
};

/// A ring of `Param1` blades, `Param3` hundredths from the hero, that turns by `Param4` degrees a second. They hurt for
/// a share of the attack, with `Param2` 1 of the skill attack. `Param5` 1234 shows them for 1.2 seconds and hides them
/// for 3.4; 0 always shows them. It goes with the hero's death and the game's end, and comes back with a new start.
class HeroSkillApplyRotationAround : public Passive<Stacking::OnePerId, Strongest::Level, Surrounding> {
  void Begin() override {
    auto create = [this](auto&&...) { CreateAsync().Forget(); };
    auto destroy = [this](auto&&...) { DestroyRotation(); };
    Listen(_hero->OnDieBefore(), destroy);
    Listen(_hero->OnDie(), destroy);
    Listen(TheBattle().OnGameEnd(), destroy);
    Listen(TheBattle().OnGameStart(), create);
    Listen(_hero->OnRevive(), create);
    KeepDamageUpToDate(SkillDamageIf(Param2()), 1, 0);
    create();
  }
  void End() override { DestroyRotation(); }

  void DestroyRotation() {
    if (auto ring = std::exchange(_rotation, {})) ring->Destroy();
  }

  Task<> CreateAsync() {
    if (_rotation) co_return;
    auto node = _rotation = Node::Create("Rotation_" + Data()->SelfKey(), TheBattle().Mono()->GetNode());
    node->SetPosition(_hero->Position());
    auto ring = node->Add<GoAutoRotation>();
    auto prefab = co_await LoadMemberAsync(Data()->SkillId());
    if (!node || !prefab) co_return;

    _damage = MakeDamage(SkillDamageIf(Param2()), ValueRate());
    std::vector<Handle<Node>> blades;
    for (int32_t i = 0; i < Param1(); ++i) Arm(*blades.emplace_back(prefab->CopyTo(*node)));
    float radius = Units(Param3()) + 2 * _hero->Collider()->WorldBounds().Extents().x;
    ring->Initialize(&_hero->GetNode(), blades, float(Param4()), radius, radius, 7);
    auto [on, off] = GetParamToTimeTwo(Param5());
    ring->SetTime(on, off);
  }

  void Arm(Node& blade) {
    blade.SetPosition(_hero->Position());
    blade.SetLayer(Const::LAYER_Missile);  // which meets heroes of both sides, and is in nobody's line of sight
    auto attacker = blade.Get<GoCollisionAttacker>();
    if (!attacker) return;
    attacker->Initialize(_damage, 0, FoeTest());

    auto row = Data()->SkillId2().empty() ? nullptr : TimeEffectMaster::Get(Data()->SkillId2());
    auto effect = row ? New<DataTimeEffect>(row, 1, nullptr, 0) : nullptr;
    attacker->OnHitConfirmEvent().Subscribe(this, [this, effect](const Handle<GoCharacterBase>& foe, int64_t damage) {
      if (effect) foe->ApplyTimeEffect(effect);
      Shooter()->CountBlow(*foe, damage);
    });
  }

  Handle<Node> _rotation;
};

/// An area around the hero that hurts for a share of the attack, with `Param1` 1 of the skill attack: in pulses of
/// `Param2` ms on and `Param3` ms off, else always. With a `Param4` only while it is the hero whom the player leads,
/// which matters where there are several. It rests while the hero lies fallen.
class HeroSkillApplyRadiusDamage : public Passive<Stacking::OnePerId, Strongest::Level, Surrounding> {
  int32_t CompareValue() const override {
    auto row = RadiusDamageMaster::Get(Data()->SkillId());
    return row ? row->DamageValue : 0;
  }

  void Begin() override {
    auto row = RadiusDamageMaster::Get(Data()->SkillId());
    if (!row) return;
    _damage = MakeDamage(SkillDamageIf(Param1()), ValueRate() * Rate(row->DamageValue));
    _area = New<RadiusDamageHandlerGoAttacker>();
    _area->InitializeAsync(row, _damage, &_hero->GetNode(), _hero->MyTeam(), FoeTest()).Forget();
    _area->SetShooter(Shooter().get());
    KeepDamageUpToDate(SkillDamageIf(Param1()), Rate(row->DamageValue), row->DamageRepeatTime);
    Listen(_hero->OnDieBefore(), [this](auto&&) { _area->Hide(); });
    Listen(_hero->OnRevive(), [this](auto&&) {
      if (_isOn) _area->Show();
    });
    if (Param2() > 0 && Param3() > 0) {
      Pulse();
    } else if (Param4() > 0) {
      Listen(_hero->OnControlOn(), [this] { _area->Show(); });
      Listen(_hero->OnControlOff(), [this] { _area->Hide(); });
      Listen(_hero->OnDie(), [this](auto&&) { _area->Dispose(); });
    }
  }
  void End() override {
    if (_area) _area->Dispose();
  }

  void Pulse() {
    _isOn = false;
    EachFrame([this, elapsed = Seconds(Param3())]() mutable {
      if (!_hero->IsActive()) return;
      elapsed += DeltaTime();
      if (elapsed < Seconds(_isOn ? Param2() : Param3())) return;
      elapsed = 0;
      _isOn = !_isOn;
      _isOn ? _area->Show() : _area->Hide();
    });
  }

  Ref<RadiusDamageHandlerGoAttacker> _area;
  bool _isOn = true;
};

}  // namespace

void AddOrbitHandlers(HeroSkillKinds& kinds) {
  using enum E_HeroSkillType;
  kinds.Add<HeroSkillApplyAttachCharacter>(Guardian);
  kinds.Add<HeroSkillApplyRotationAround>(RotationAround);
  kinds.Add<HeroSkillApplyRadiusDamage>(RadiusDamage);
}
