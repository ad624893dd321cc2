#pragma once
#include <functional>
#include <optional>

#include "engine/physics/ContactBody.h"
#include "engine/physics/ContactGrid.h"
#include "engine/physics/ContactPairs.h"
#include "engine/physics/Shape.h"

/// A cast's answer. `Point` lies on the collider.
struct CastHit {
  ColliderId Collider = noCollider;
  float Distance = 0;
  Vec3 Point{0}, Normal{0};
};

/// Colliders on a field, who touches whom, and where a ray ends. Knows no scene: whoever adds a collider moves it.
///
/// Made for some hundred bodies that push each other over the ground and thousands of triggers that cross them and are
/// switched off and on all the time. Every change of a collider counts at once for casts, and for contacts at the next
/// step. Handlers may do anything but step and report: add, move, switch and remove colliders and bodies, their own
/// too.
class ContactWorld {
public:
  using Handler = std::function<void(const Contact&)>;
  static constexpr int layers = 32;
  static constexpr uint32_t everything = 0xffffffff;

  float Gravity = 9.81f;  ///< Downwards, for bodies that ask for it.

  ContactWorld() { _meets.fill(everything); }
  /// Whether colliders of two layers touch and push at all. Casts don't care.
  void SetMeeting(int layer, int other, bool meets);

  /// The new collider is on. Without a body it stands still until it is moved.
  ColliderId Add(const Shape& shape, int layer, bool isTrigger, BodyId body = noBody);
  /// Partners hear an exit that still names this id; it is used again only after that.
  void Remove(ColliderId id);
  void Move(ColliderId id, Vec3 center);
  void SetShape(ColliderId id, const Shape& shape);
  void SetLayer(ColliderId id, int layer);
  void SetTrigger(ColliderId id, bool isTrigger);
  void SetBody(ColliderId id, BodyId body);
  /// Off and on again makes every contact a new one: partners hear exit and enter.
  void SetEnabled(ColliderId id, bool enabled);
  /// Also right for colliders that are off.
  const Shape& ShapeOf(ColliderId id) const { return _colliders[id].Form; }

  /// The body stays with the caller, who may change it at any time, until it is removed.
  BodyId AddBody(ContactBody& body);
  /// Its colliders stay and stand still.
  void RemoveBody(BodyId id);

  /// A step has two parts. The first moves the bodies and pushes solid colliders apart …
  void MoveBodies(float seconds);
  /// … the second reports every contact: what has ended first, then what touches, solid ones before triggers. The same
  /// history gives the same order. Both sides hear it or, where a handler has switched one off meanwhile, neither. The
  /// side that can be pushed hears first: a target has taken its hit before the missile is spent.
  void Report(const Handler& handler);
  /// Reports which triggers were entered or left since the last step and nothing else: for frames that have no step.
  void Refresh(const Handler& handler);

  /// The nearest collider of the layers that the ray enters; one that holds its start doesn't count, nor does a surface
  /// on which it starts. Any length will do; without a direction nothing is hit.
  std::optional<CastHit> CastRay(Vec3 origin, Vec3 direction, float length, uint32_t mask = everything) const;
  std::optional<CastHit> CastLine(Vec3 from, Vec3 to, uint32_t mask = everything) const;
  /// Whatever touches the sphere, nearest first; an equal distance leaves them in the order of their ids.
  void OverlapSphere(Vec3 center, float radius, uint32_t mask, std::vector<ColliderId>& found) const;
  bool TouchesSphere(Vec3 center, float radius, uint32_t mask = everything) const;

private:
  enum class Kind : uint8_t { Off, Solid, Trigger };
  struct Collider {
    Shape Form;
    Vec3 Extents{0};
    BodyId Body = noBody;
    uint32_t Stamp = 0;
    uint8_t Layer = 0;
    bool IsTrigger = false, IsOn = false, IsUsed = false;
  };
  struct BodySlot {
    ContactBody* Data = nullptr;
    std::vector<ColliderId> Colliders;
    // Of this step; in a crowd, neighbours ask for it again and again.
    bool IsPushable = false;
    Vec3 Yielding{0}, Moved{0};
  };
  /// Two solid colliders that are near enough to push each other in this step. Yielding is how far each gives way, by
  /// axis.
  struct Push {
    ColliderId A, B;
    Vec3 YieldingA, YieldingB;
    Vec3 Normal{0};
    bool Touches = false;
  };

  /// Colliders of one layer, solid ones and triggers apart, and whom they look for: of two groups that meet, the
  /// smaller one searches the larger.
  struct Group {
    int32_t Count = 0;
    uint32_t Solids = 0, Triggers = 0;  // layers
  };

  ContactGrid& GridOf(const Collider& collider) { return collider.IsTrigger ? _triggers : _solids; }
  void Count(const Collider& collider, int change);
  void Place(ColliderId id);
  void ShareSearches();
  void FindTouches();
  void Deliver(ContactPairs& pairs, const Handler& handler, bool isStep);
  int TargetRank(ColliderId id) const;
  void Tell(ContactPairs::Pair& pair, bool isToA, const Handler& handler);

  bool CanBePushed(BodyId id) const {
    return id != noBody && !_bodies[id].Data->IsKinematic && !_bodies[id].Data->IsResting;
  }
  void BeginStep();
  void Advance(BodyId id, Vec3 way);
  void Retrace(BodyId id);
  void LeaveWalls(BodyId id);
  void Shift(BodyId id, Vec3 way);
  void FindPushes(ColliderId id, bool isWallsOnly, std::vector<Push>& pushes);
  void PushApart(Push& push);
  void Brake(const Push& push);

  template <class Visit>
  void EachNear(Vec3 from, Vec3 to, uint32_t mask, Visit&& visit) const;

  std::vector<Collider> _colliders;
  std::vector<Kind> _kinds;  // of every collider: what a step looks at first
  std::vector<ColliderId> _free, _leaving;
  std::vector<BodySlot> _bodies;
  std::vector<BodyId> _freeBodies;
  std::array<uint32_t, layers> _meets;
  ContactGrid _solids, _triggers;
  std::array<std::array<Group, layers>, 2> _groups;  // solid ones, then triggers
  uint32_t _solidLayers = 0, _triggerLayers = 0;     // that have any
  uint32_t _stamp = 0;

  std::vector<Push> _pushes, _wallPushes;
  ContactPairs _solidPairs, _touches;
  bool _isReporting = false;
};
