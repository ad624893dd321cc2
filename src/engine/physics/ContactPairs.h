#pragma once
#include <vector>

#include "engine/physics/Contact.h"

/// Which colliders touch, and since when: compares each look at them with the one before.
/// A collider's stamp is new whenever it was switched on. A pair with another stamp than before is another contact,
/// even if both were there at every look.
class ContactPairs {
public:
  struct Pair {
    ColliderId A, B;
    uint32_t StampA, StampB;
    Vec3 Normal{0};  ///< From B towards A, for solid ones.
    ContactPhase Phase = ContactPhase::Enter;
    bool IsHeardByA = false, IsHeardByB = false;  ///< Who has heard the enter will hear an exit.
  };

  /// Starts a new look.
  void Begin();
  void Add(const Pair& pair) { _now.push_back(pair); }
  /// Ends it: from here on `Ended` and `Now` tell what has changed, in the order in which pairs were added.
  void Compare();

  std::vector<Pair>& Now() { return _now; }
  /// Pairs of the last look; those with the phase `Exit` are over.
  std::vector<Pair>& Before() { return _before; }

private:
  size_t Slot(ColliderId a, ColliderId b) const;

  std::vector<Pair> _now, _before;
  std::vector<int32_t> _slots;  // finds a pair of the last look by its colliders
};
