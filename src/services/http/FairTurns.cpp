#include "services/http/FairTurns.h"

#include <algorithm>

namespace {
constexpr auto Credit = std::chrono::milliseconds(10);  // of rest that a client may owe: ordinary ones never wait
}

FairTurns::Watch::time_point FairTurns::Client::DueAt() const { return restedAt - Credit; }

void FairTurns::Client::Serve() {
  for (auto start = Watch::now(); !waiting.empty() && DueAt() <= start; start = Watch::now()) {
    const auto work = std::move(waiting.front());
    waiting.pop_front();
    work();
    restedAt = std::max(restedAt, start) + 2 * (Watch::now() - start);
  }
}

void FairTurns::Do(const std::string& name, std::function<void()> work) {
  Client& client = _clients[name];
  client.waiting.push_back(std::move(work));
  client.Serve();
}

void FairTurns::DoDue() {
  for (auto& [name, client] : _clients) client.Serve();
  const auto now = Watch::now();
  std::erase_if(_clients, [&](auto& client) { return client.second.waiting.empty() && client.second.restedAt < now; });
}

bool FairTurns::IsAnyoneWaiting() const {
  return std::ranges::any_of(_clients, [](auto& client) { return !client.second.waiting.empty(); });
}
