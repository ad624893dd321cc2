#pragma once
#include "battle/Field.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileManager.h"
#include "battle/missile/MissileShooter.h"
#include "domain/data/attack/DataMissileSkill.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "master/attack/MissilePropertyMaster.h"
#include "master/attack/MissileScriptMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/EquipEnums.h"
#include "master/define/SkillEnums.h"

/// An empty field on which only the test shoots: from a height of 1 above the origin along +z, with an attack of 1000.
/// It starts with a plain bolt that flies 10 units a second for a second; tests change `Row` and `Pattern` before they
/// fire.
class ShootingRange : public Field {
public:
  static constexpr Vec3 Muzzle{0, 1, 0};

  explicit ShootingRange(int32_t stepsPerSecond = 60) : Field({.stepsPerSecond = stepsPerSecond, .waves = false}) {
    Hero()->StopLogic();
    Hero()->GetNode().SetPosition({0, 0, -9});
    Reset();
  }

  /// Clears the field for the next case. The pools keep their objects.
  void Reset() {
    if (Shooter) Shooter->Stop();
    Missiles().ClearFieldMissile();
    for (auto& dummy : std::exchange(_dummies, {})) {
      dummy->ForceDamage(dummy->CurrentHp(), {E_DamageType::Missile}, false, false);
      _fallen.push_back(dummy);
    }
    for (auto& wall : std::exchange(_walls, {})) wall->Destroy();
    Play(_fallen.empty() ? 0.1 : 3);
    _fallen.clear();
    _listening.Dispose();
    Hits.clear();
    Skills = {};
    Target = nullptr;
    Cast = {};

    Row = New<MissileMaster>();
    Row->MissileId = "Bolt";
    Row->Prefab = "Needle";
    Row->BulletType = "Linear";
    Row->SkillRate = Row->Scale = Row->SpeedStartMin = Row->SpeedStartMax = 1000;
    Row->ScaleMax = 4000;
    Row->LifeTime = 1;
    Pattern = New<MissileScriptMaster>();
    Pattern->ShotCount = Pattern->MissilePerShot = 1;
    Shooter = New<MissileShooter>(Battle().MissileManager(), E_Team::Player, nullptr);
  }

  MissileManager& Missiles() const { return *Battle().MissileManager(); }

  /// A monster that stands still and bears any number of hits, which are noted in `Hits`.
  Handle<GoCharacterEnemy> Dummy(float x, float z) {
    auto dummy = Spawn("Goblin", {x, 0, z});
    dummy->StopLogic();
    dummy->Stop();
    dummy->Reinforce(1, 100000);
    dummy->GetNode().SetPosition({x, 0, z});
    _listening.Add(dummy->OnDamage().Subscribe([this](const DamageInfo& hit) { Hits.push_back(hit.Damage); }));
    _dummies.push_back(dummy);
    return dummy;
  }
  void Wall(Vec3 center, Vec3 size = {6, 4, 0.2f}) {
    auto wall = _walls.emplace_back(Node::Create("wall"));
    wall->SetLayer("Wall");
    wall->SetPosition(center + Up);
    wall->Add<BoxCollider>()->SetSize(size);
  }

  /// From the shooter's owner: the values are those of a row.
  struct Skill {
    std::string Type;
    int32_t Value = 0, Param1 = 0, Param2 = 0, Param3 = 0;
    std::string TargetId, TimeEffect;
    int32_t Level = 1;
  };
  void Give(const Skill& skill) {
    auto row = New<MissilePropertyMaster>();
    std::tie(row->SkillType, row->SkillValue, row->TargetId, row->TimeEffectId) =
        std::tie(skill.Type, skill.Value, skill.TargetId, skill.TimeEffect);
    std::tie(row->Param1, row->Param2, row->Param3) = std::tie(skill.Param1, skill.Param2, skill.Param3);
    Skills.Add(New<DataMissileSkill>(row, skill.Level, 0));
  }

  /// Gives the first missile; empty where that is still to come.
  Handle<GoMissileBase> Fire(Vec3 direction = Forward) {
    auto script = DataMissileScript::Extension::CreateCustom(New<DataMissile>(Row));
    script->Scripts().First()->ScriptMaster = Pattern;
    Run(Missiles().PreloadAsync(script->Scripts()));

    Handle<GoMissileBase> first;
    Subscription created = Shooter->OnCreate().Subscribe([&](Handle<GoMissileBase> missile) {
      if (!first) first = missile;
    });
    auto damage = New<DamageParameter>(E_DamageType::Missile, 1000, &Hero()->GetNode());
    damage->MissileSkills = Skills;
    if (Cast) damage->SetHeroAttackType(E_HeroAttackType::Skill, *Cast, E_WeaponType::Default);
    std::optional<Vec3> aim = Target ? std::optional(Target->Position()) : std::nullopt;
    Shooter->ShootAsync(Muzzle, direction, script, damage, 0, aim, Target).Forget();
    return first;
  }
  /// Fires one, and tells where it ended.
  Vec3 FireToItsEnd(Vec3 direction = Forward) {
    auto missile = Fire(direction);
    std::optional<Vec3> end;
    Subscription ending = missile->OnDestroyEvent().Subscribe([&](auto&&) { end = missile->GetNode().Position(); });
    PlayUntil([&] { return end.has_value(); }, 15);
    return *end;
  }

  /// Of those on the field, in the order of their hand-out.
  template <class Read>
  auto Each(Read read) const {
    auto flying = Missiles().FieldMissiles();
    std::ranges::sort(flying, {}, [](auto& missile) { return missile->FlightId(); });
    std::vector<decltype(read(*flying.front()))> values;
    for (auto& missile : flying) values.push_back(read(*missile));
    return values;
  }
  /// Whole degrees from +z towards +x, from -179 to 180.
  std::vector<int32_t> Headings() const {
    return Each([](GoMissileBase& missile) {
      Vec3 facing = missile.GetNode().Forward();
      int32_t degrees = RoundEven(glm::degrees(std::atan2(facing.x, facing.z)));
      return degrees == -180 ? 180 : degrees;
    });
  }
  /// In hundredths along x.
  std::vector<int32_t> Offsets() const {
    return Each([](GoMissileBase& missile) { return RoundEven(missile.GetNode().Position().x * 100); });
  }

  Ref<MissileMaster> Row;
  Ref<MissileScriptMaster> Pattern;
  Ref<MissileShooter> Shooter;
  List<Ref<DataMissileSkill>> Skills;
  std::optional<E_ActiveSkillCategory> Cast;  ///< Empty for a normal attack.
  Handle<Node> Target;
  std::vector<int64_t> Hits;

private:
  std::vector<Handle<GoCharacterEnemy>> _dummies, _fallen;
  std::vector<Handle<Node>> _walls;
  Subscriptions _listening;
};

using Damages = std::vector<int64_t>;
using Numbers32 = std::vector<int32_t>;

#define EXPECT_AT(actual, x, y, z, tolerance) \
  if (Vec3 at = (actual); true)               \
  EXPECT_LE(Distance(at, Vec3(x, y, z)), tolerance) << at[0] << " " << at[1] << " " << at[2]
