#pragma once
#include <gtest/gtest.h>
#include <set>

#include "battle/Battle.h"
#include "battle/Field.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/WarningAttackGuides.h"
#include "domain/data/attack/DataMissile.h"
#include "domain/data/attack/DataMissileScript.h"
#include "engine/core/Time.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/PrefabFiles.h"
#include "engine/scene/Scenes.h"
#include "engine/trees/BehaviourTree.h"
#include "engine/trees/Blackboard.h"
#include "engine/trees/TreeNode.h"
#include "engine/trees/TreeReader.h"
#include "engine/trees/TreeRunner.h"
#include "master/attack/MissileMaster.h"

/// An empty stage in whose middle the hero stands still and can't die, for trees that a test writes itself.
class MindField : public Field {
public:
  explicit MindField(int32_t stepsPerSecond = 60) : Field({.stepsPerSecond = stepsPerSecond, .waves = false}) {
    Middle = Battle().Util()->NormalizePositionToWorldPosition({0.5f, 0.5f}, true);
    Hero()->GetNode().SetPosition(Middle);
    Hero()->Status()->SetNoDieMode();
    Hero()->SetKnockbackLock(true);
    Run(Hero()->SetAI("None"));
    Hero()->AttackMode(false);
    Step();
    Hero()->OnDamage().Subscribe(Hero().get(), [this](const DamageInfo&) { ++HitsOnHero; });
  }

  Vec3 Middle{0};
  int32_t HitsOnHero = 0;

  /// An enemy so far from the hero, whose mind does nothing.
  Handle<GoCharacterEnemy> Put(const std::string& key, Vec3 offset) {
    auto enemy = Spawn(key, Middle + offset);
    PlayUntil([&] { return enemy->IsStartAI(); });
    Give(*enemy, "<NcCustomCondition/>");
    enemy->GetNode().SetPosition(Middle + offset);
    enemy->LookAtDirect(Middle);
    return enemy;
  }

  /// The character runs these nodes once, from the next frame on.
  static TreeRunner& Give(GoCharacterBase& character, const std::string& nodes) {
    TreeRunner& runner = *character.Get<TreeRunner>();
    runner.SetTree(Read(nodes));
    runner.StartTree();
    return runner;
  }

  /// Plays until they have ended, and tells the seconds that it took.
  float Do(GoCharacterBase& character, const std::string& nodes, const std::function<void()>& eachFrame = [] {}) {
    const double start = Time::Now();
    TreeRunner& runner = Give(character, nodes);
    PlayUntil(
        [&] {
          eachFrame();
          return !runner.IsRunning();
        },
        20);
    return float(Time::Now() - start);
  }

  static bool Holds(GoCharacterBase& character, const std::string& condition) {
    auto root = Read(condition)->Copy(*character.Get<TreeRunner>(), *character.GetNode().Ensure<Blackboard>());
    return root->Execute() == TreeStatus::Success;
  }

  /// From left to right across the field, this far beyond the hero.
  void BuildWall(float z) const {
    auto wall = Node::Create("wall");
    wall->SetLayer("Wall");
    wall->SetPosition(Middle + Vec3(0, 0, z));
    wall->Add<BoxCollider>()->SetSize({40, 6, 0.2f});
  }

  static void Kill(GoCharacterBase& character) {
    character.Status()->ApplyEndurance(-1);  // or a boss's guard would keep it up
    character.ForceDamage(character.CurrentHp(), {}, false, false);
  }

  template <class T>
  static std::vector<Handle<T>> All() {
    return Scenes::Active()->Top().GetAllBelow<T>();
  }
  static size_t Guides() { return All<WarningAttackGuideBase>().size(); }
  int32_t Enemies() const { return Battle().EnemyManager()->FieldEnemyCount(); }

  /// How many missiles it has seen in all its calls.
  size_t CountShots() {
    for (auto& missile : Battle().MissileManager()->FieldMissiles())
      _flights.emplace(missile.get(), missile->FlightId());
    return _flights.size();
  }

  size_t ShotsWithin(float seconds) {
    const size_t before = CountShots();
    for (const double end = Time::Now() + seconds; Time::Now() < end; CountShots()) Step();
    return CountShots() - before;
  }

  /// Adds the kinds of all missiles on the field.
  void NoteMissiles(std::set<std::string>& kinds) const {
    for (auto& missile : Battle().MissileManager()->FieldMissiles()) kinds.insert(missile->Data()->Master()->MissileId);
  }
  /// Whether the script has fired, by the kinds that were noted. None asks for nothing.
  static bool IsAmong(const std::set<std::string>& kinds, const std::string& script) {
    if (script.empty()) return true;
    auto hasKind = [&](auto& entry) { return kinds.contains(entry->DataMissile->Master()->MissileId); };
    return bool(New<DataMissileScript>(script)->Scripts().Find(hasKind));
  }

private:
  static Ref<BehaviourTree> Read(const std::string& nodes) {
    PrefabFile file;
    file.Path = "test";
    file.Text = R"(<Tree Repeats="false"><Sequence>)" + nodes + "</Sequence></Tree>";
    file.Xml.load_string(file.Text.c_str());
    return TreeReader(file).Read();
  }

  std::set<std::pair<const void*, int32_t>> _flights;
};
