/*
 * Counts in _uses what each name has taken until its period ends; a use after that begins a new
 * one. PeerLimit keeps two such counts, one for the peer's address and one for its home, and both
 * must have room.
 */
#include "services/RateLimit.h"

#include "engine/core/Calendar.h"
#include "services/http/Homes.h"

// Not by the date: when a clock that was ahead is set right, used up limits would stay so until it is as late again.

bool RateLimit::Take(const std::string& who, int64_t amount) {
  const auto now = Calendar::SteadyThroughSleep();
  if (_uses.size() >= _sweepAt) {
    std::erase_if(_uses, [&](auto& use) { return use.second.until <= now; });
    // With 500 left the next sweep comes at 2000 entries, so the walk over all of them stays rare.
    _sweepAt = _uses.size() * 2 + 1000;
  }
  Use& use = _uses[who];
  if (use.until <= now) use = {.until = now + _period};
  // Of 10 with 8 used, 3 more are refused and 2 still fit.
  if (use.amount + amount > _most) return false;
  use.amount += amount;
  return true;
}

bool RateLimit::IsUsedUp(const std::string& who) const {
  const auto use = _uses.find(who);
  return use != _uses.end() && use->second.amount >= _most && use->second.until > Calendar::SteadyThroughSleep();
}

PeerLimit::PeerLimit(int64_t most, int64_t seconds)
    : _ofCustomer(most, seconds), _ofHome(most * Homes::CustomersAHome, seconds) {}

bool PeerLimit::Take(const std::string& peer, int64_t amount) {
  return peer.empty() || (_ofCustomer.Take(peer, amount) && _ofHome.Take(Homes::HomeOf(peer), amount));
}

bool PeerLimit::IsUsedUp(const std::string& peer) const {
  return !peer.empty() && (_ofCustomer.IsUsedUp(peer) || _ofHome.IsUsedUp(Homes::HomeOf(peer)));
}

bool PeerLimit::TakeFor(const std::string& thing, const std::string& peer) {
  // A customer refused by its own limit doesn't count against the home, as && stops there.
  return _ofCustomer.Take(thing + ' ' + peer) && _ofHome.Take(thing + ' ' + Homes::HomeOf(peer));
}

void PeerLimit::Forgive(const std::string& thing, const std::string& peer) {
  _ofCustomer.Forgive(thing + ' ' + peer);
  _ofHome.Forgive(thing + ' ' + Homes::HomeOf(peer));
}
