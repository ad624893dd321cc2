#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/FrameLoop.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Layers.h"

class ContactWorld;
struct Contact;

struct RaycastHit {
  Handle<Collider> Collider;
  float Distance = 0;
  Vec3 Point{0}, Normal{0};
};

/// The bodies and colliders of all scenes: moves them in each physics step, tells them whom they touch, and answers
/// what is where. There is one for each frame loop; its functions speak of the present one.
///
/// Nodes may be moved at any time. Casts see them where they are now; contacts follow in the next physics step, or at
/// the start of the next frame's updates for a collider that was switched on while no step was due.
class Physics {
public:
  explicit Physics(FrameLoop& loop);
  ~Physics();
  Physics(const Physics&) = delete;

  /// Makes bodies and colliders known to prefabs.
  static void RegisterTypes();

  /// Whether colliders of two layers touch and block each other; at first all do. Casts don't care.
  static void SetMeeting(int32_t layer, int32_t other, bool meets);
  /// For bodies that use it, in units a second squared; 9.81.
  static float Gravity();

  /// The nearest collider of these layers, triggers too, that a ray enters. What holds its start doesn't count, nor
  /// does a surface on which it starts. Any length will do; a direction of zero hits nothing.
  static std::optional<RaycastHit> Raycast(Vec3 origin, Vec3 direction, float length, uint32_t layers = Layers::All);
  static std::optional<RaycastHit> Linecast(Vec3 from, Vec3 to, uint32_t layers = Layers::All);
  /// All colliders that touch the sphere, nearest first.
  static std::vector<Handle<Collider>> OverlapSphere(Vec3 center, float radius, uint32_t layers = Layers::All);
  static bool CheckSphere(Vec3 center, float radius, uint32_t layers = Layers::All);

private:
  friend class Collider;
  friend class Body;

  // For colliders and bodies; without a present physics, all of this does nothing.
  static void SwitchOn(Collider& collider);
  static void SwitchOff(Collider& collider);
  static void RenewPlace(Collider& collider);
  static void RenewLayer(Collider& collider);
  static void RenewBody(Collider& collider);
  static void Forget(Collider& collider);
  static void Adopt(Body& body);
  static void Forget(Body& body);

  static Physics& Current();
  void Settle();
  void Place(Collider& collider);
  void Step();
  void Refresh();
  void Tell(const Contact& contact);

  std::unique_ptr<ContactWorld> _world;
  std::vector<Collider*> _colliders;  // by their ids
  std::vector<Body*> _bodies;         // by theirs
  std::vector<Ref<Collider>> _moved;  // since their place was last renewed
  std::vector<Ref<Collider>> _gone;   // partners still hear that they have left
  int64_t _lastStep = -1;             // the frame that had it
  bool _hasNew = false;               // colliders switched on since the last report
};
