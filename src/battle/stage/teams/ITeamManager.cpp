/*
 * Finds the nearest eligible fighter in a member list by one linear scan, which both searches
 * share; they differ in how they compare distances and in what they answer when nobody qualifies.
 */
#include "battle/stage/teams/ITeamManager.h"

#include "battle/character/GoCharacterBase.h"
#include "engine/core/Numbers.h"

namespace {

/// The first member in the fight whose distance gives the least key.
template <class Key>
Handle<GoCharacterBase> LeastByDistance(const ITeamManager::Members& members, Vec3 pos, const GoCharacterBase* self,
                                        const GoCharacterBase* exclusive, Key keyOf) {
  GoCharacterBase* best = nullptr;
  decltype(keyOf(0.0f)) least{};
  for (auto& handle : members.Items()) {
    GoCharacterBase* member = handle.get();
    if (!member || member == self || member == exclusive || !member->IsInTheFight()) continue;
    auto key = keyOf(Distance(member->GetNode().Position(), pos));
    // `least` starts at zero, so without the test of `best` no member could ever be taken.
    if (best && key >= least) continue;
    best = member;
    least = key;
  }
  return best;
}

}  // namespace

Handle<GoCharacterBase> ITeamManager::ClosestLiving(const Members& members, Vec3 pos, const GoCharacterBase* self,
                                                    const GoCharacterBase* exclusive) {
  // 2.001 and 2.004 both give 200, so the earlier member wins even if it is slightly farther.
  return LeastByDistance(members, pos, self, exclusive, [](float distance) { return RoundEven(distance * 100); });
}

Handle<GoCharacterBase> ITeamManager::ClosestOrFirst(const Members& members, Vec3 pos,
                                                     const GoCharacterBase* exclusive) {
  auto best = LeastByDistance(members, pos, nullptr, exclusive, [](float distance) { return distance; });
  // Reads as `(best || empty) ? best : First()`, so an empty list gives null.
  return best || members.empty() ? best : members.First();
}
