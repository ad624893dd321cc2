#pragma once
#include "engine/scene/Node.h"

enum class E_MissileSkillType : int32_t;
enum class E_Team : int32_t;

/// Lets a whole side wait, in its own time, before its missiles get a skill again. The neutral team never waits.
class MissileSkillCooltimeManager : public Object {
public:
  /// Its time runs as long as the owner is there.
  void Initialize(Handle<Node> owner);
  /// Whether so many seconds have passed since the skill worked, or since it was first asked for.
  bool Check(E_Team team, E_MissileSkillType type, int32_t cooltime);
  /// The skill has worked.
  void Clear(E_Team team, E_MissileSkillType type);

private:
  struct Waiting {
    E_Team Team;
    E_MissileSkillType Type;
    float Elapsed = 0;
  };
  float& Elapsed(E_Team team, E_MissileSkillType type);

  std::vector<Waiting> _entities;
  Subscription _ticking;
};
