#pragma once
#include <unordered_set>
#include <vector>

#include "sample/battle/Fighter.h"

/// The field of the battle: knows who stands on it, and where one can walk.
class Arena : public Component {
public:
  /// Throws where there is none.
  static Arena& Current();

  /// Those who are alive, in the order in which they came.
  const std::vector<Handle<Fighter>>& Fighters(Side side) const { return _fighters[int(side)]; }
  /// The one closest to the fighter, of those within this distance from a place; null where there is none.
  Handle<Fighter> NearestFoe(const Fighter& of, Vec3 place, float within) const;
  /// Living foes of a side whose bodies touch the sphere, nearest first.
  static std::vector<Handle<Fighter>> FoesNear(Side side, Vec3 center, float radius);
  static Side Other(Side side) { return side == Side::Heroes ? Side::Monsters : Side::Heroes; }

  /// Once for each figure, though fallen monsters come back as others.
  Observable<Handle<Fighter>>& OnFirstEnter() { return _subjectFirstEnter; }
  void Enter(Fighter& fighter);
  void Leave(Fighter& fighter);

protected:
  void Awake() override;
  void Start() override;

private:
  std::vector<Handle<Fighter>> _fighters[2];
  Subject<Handle<Fighter>> _subjectFirstEnter;
  std::unordered_set<int32_t> _known;  // ids of those who have been here
};
