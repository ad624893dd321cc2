#pragma once
#include <array>
#include <deque>

#include "battle/root/IBattleScreen.h"
#include "engine/render/components/Camera.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/widgets/Text.h"

class BattlePrefabCache;
class GoDamageText;
class SimplePool;

/// Shows damage, heals and misses where they happen. What comes while the field is covered, the player has switched the
/// numbers off, or the prefabs are still loading is dropped.
class BattleDamageTextManager : public Object {
public:
  enum class TextType {
    Damage,
    Critical,
    Heal,
    SkillDamage,
    RecoveryHp,
    RecoveryMana,
    Evasion,
    PlayerDamage,
    PlayerDamageCritical,
    SuperCritical,
    CriticalSkill,
    SuperCriticalSkill
  };

  /// Super-critical hits go below `root2`, where there is one.
  BattleDamageTextManager(Handle<Node> root, Handle<Node> root2, Handle<Camera> worldCamera, Ref<IBattleScreen> screen);
  ~BattleDamageTextManager() override;
  Task<> InitializeAsync(Ref<BattlePrefabCache> prefabs);
  /// From now on no text comes over these areas of the screen.
  void KeepClear(std::vector<Rect> areas) { _clear = std::move(areas); }
  /// Drops the texts that wait, as when their stage is left.
  void ClearQueues() { _queue.clear(); }

  void Spawn(Vec3 position, int64_t damage, bool isCrtical, bool isSuperCritical);
  /// In a crowd of numbers, damage is added to one that stands there.
  void Spawn(TextType textType, Vec3 position, int64_t damage);
  void Spawn(TextType textType, Vec3 position, std::string text);
  /// Texts of one `hash` come one at a time, twenty in a second. Where a few wait already, the amount is added to one
  /// of them: a burst of a hundred heals would be told for seconds.
  void SpawnQueue(int32_t hash, TextType textType, Vec3 position, std::string format, int64_t amount);

private:
  struct Waiting {
    TextType Type;
    Vec3 Position;
    std::string Format;
    int64_t Amount;
  };
  struct Source {
    int32_t Hash;
    std::deque<Waiting> Texts;
  };

  void SpawnOneOfEachQueue();
  void Show(TextType textType, Vec3 position, std::string text, int64_t damage);
  Node& RootOf(TextType type) const;
  bool JoinsAnother(TextType type, Vec2 point, int64_t damage);
  void FindRoom(GoDamageText& view) const;

  Handle<Node> _root, _root2;
  Handle<Camera> _worldCamera;
  Ref<IBattleScreen> _screen;
  Ref<SimplePool> _pool;
  std::array<Ref<Prefab>, 12> _dicTemplate;
  std::vector<Source> _queue;  // those that have something waiting
  Subscription _ticks;

  struct Shown {
    double Since;
    Vec2 Hit;
    TextType Type;
    Handle<GoDamageText> View;
    int64_t Damage;  // 0 where it is none
  };
  std::vector<Shown> _shown;
  std::vector<Rect> _clear;
};
