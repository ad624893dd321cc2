/*
 * Runs a client's work at once unless that client still owes rest, in which case it queues until a
 * later `DoDue`. Queue and debt are kept per client, and all due times are measured against the
 * start of the round.
 */
#include "services/http/FairTurns.h"

#include <algorithm>

namespace {
constexpr auto Credit = std::chrono::milliseconds(10);  // of rest that a client may owe: ordinary ones never wait
}

FairTurns::Watch::time_point FairTurns::Client::DueAt() const { return restedAt - Credit; }

void FairTurns::Client::Serve(Watch::time_point round) {
  while (!waiting.empty() && DueAt() <= round) {
    const auto start = Watch::now();
    const auto work = std::move(waiting.front());
    waiting.pop_front();
    work();
    // Counts double: once for the work, once for the rest. Work of 30 ms sets `restedAt` 60 ms
    // after the round's start, so the next turn comes after 50 ms.
    restedAt = std::max(restedAt, round) + 2 * (Watch::now() - start);
  }
}

void FairTurns::Do(const std::string& name, std::function<void()> work) {
  Client& client = _clients[name];
  client.waiting.push_back(std::move(work));
  client.Serve(_round);
}

void FairTurns::DoDue() {
  _round = Watch::now();
  for (auto& [name, client] : _clients) client.Serve(_round);
  // A client who still owes rest is remembered; forgetting it would cancel the debt.
  std::erase_if(_clients,
                [&](auto& client) { return client.second.waiting.empty() && client.second.restedAt < _round; });
}

bool FairTurns::IsAnyoneWaiting() const {
  return std::ranges::any_of(_clients, [](auto& client) { return !client.second.waiting.empty(); });
}
