#include "engine/net/Network.h"

#include <curl/curl.h>

#include <algorithm>
#include <chrono>

#include "engine/core/Calendar.h"

namespace {
Network* currentNetwork = nullptr;
bool hasClosed = false;
constexpr double slowAnswerSeconds = 1;
}  // namespace

Network::Network(FrameLoop& loop, double patience) : _patience(patience) {
  if (currentNetwork) throw std::logic_error("there is a network already");
  currentNetwork = this;
  curl_global_init(CURL_GLOBAL_DEFAULT);
  _multi = curl_multi_init();
  loop.Do(Phase::Transfers, [this] { Step(); });
}

Network::~Network() {
  while (!_transfers.empty()) Ref(_transfers.back())->Cancel();
  curl_multi_cleanup(_multi);
  currentNetwork = nullptr;
  hasClosed = true;
}

void Network::Add(Ref<HttpTransfer> transfer) {
  if (!currentNetwork && hasClosed) throw Cancelled();  // whoever still asks while the app ends is no fault
  if (!currentNetwork) throw std::logic_error("there is no network");
  curl_multi_add_handle(currentNetwork->_multi, transfer->_curl);
  currentNetwork->_transfers.push_back(std::move(transfer));
}

void Network::Remove(HttpTransfer& transfer) {
  curl_multi_remove_handle(currentNetwork->_multi, transfer._curl);
  currentNetwork->_results.erase(&transfer);
  std::erase(currentNetwork->_transfers, Ref(&transfer));
}

void Network::SetSignal(Signal signal) {
  if (currentNetwork) currentNetwork->_signal = signal;
}

bool Network::HasSignal() { return !currentNetwork || currentNetwork->_signal != Signal::None; }

bool Network::IsSending() const {
  return std::ranges::any_of(_transfers, [](auto& transfer) { return transfer->_request.Method != "GET"; });
}

void Network::Step() {
  if (_transfers.empty()) return;
  if (_signal != Signal::None && _signal != Signal::Silent) Perform();

  std::vector<std::pair<Ref<HttpTransfer>, int32_t>> ended;
  for (auto& transfer : std::vector(_transfers)) {  // in the order of their start, however the answers came
    if (auto end = EndOf(*transfer)) {
      Remove(*transfer);
      ended.emplace_back(transfer, *end);
    }
  }

  // Whoever hears of it may start and cancel others.
  for (auto& transfer : std::vector(_transfers)) {
    if (transfer->IsRunning()) transfer->HandOver(false);
  }
  for (auto& [transfer, result] : ended) {
    if (transfer->IsRunning()) transfer->Finish(result);
  }
}

std::optional<int32_t> Network::EndOf(HttpTransfer& transfer) const {
  if (_signal == Signal::None) return CURLE_COULDNT_CONNECT;
  auto result = _results.find(&transfer);
  if (_signal == Signal::Slow && transfer.Age() < slowAnswerSeconds) result = _results.end();
  if (_signal == Signal::LosesAnswers && (result != _results.end() || !transfer.IsAwaited())) return CURLE_RECV_ERROR;
  if (result != _results.end()) return result->second;
  return transfer.IsOverdue() ? std::optional<int32_t>(CURLE_OPERATION_TIMEDOUT) : std::nullopt;
}

void Network::Perform() {
  auto start = std::chrono::steady_clock::now();
  double waited = 0;
  auto isWaitedFor = [&](const Ref<HttpTransfer>& transfer) {
    if (!transfer->IsAwaited() || _results.contains(transfer.get())) return false;
    return Calendar::IsStepped() ? transfer->_waited + waited < DeadServerSeconds : waited < _patience;
  };
  bool hasAsked = std::ranges::any_of(_transfers, isWaitedFor);
  if (!hasAsked && !HasNews()) return;
  for (TakeResults(); std::ranges::any_of(_transfers, isWaitedFor); TakeResults()) {
    curl_multi_poll(_multi, nullptr, 0, 1, nullptr);
    waited = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  }
  for (auto& transfer : _transfers) transfer->_waited += waited;
  if (!hasAsked || !Calendar::IsStepped()) return;
  Calendar::Settle();  // what the requests have caused in streams belongs to this frame too
  TakeResults();
}

/// Streams are silent most of the time, and curl would ask the system about each of them. Even that is too much for
/// each frame of a stepped clock, which has thousands in a second; a tenth of its seconds is soon enough.
bool Network::HasNews() {
  const int64_t now = Calendar::UnixMs() / 100;
  if (std::exchange(_lastLook, now) == now && Calendar::IsStepped()) return false;
  int ready = 0;
  long untilTimer = -1;
  curl_multi_timeout(_multi, &untilTimer);
  return untilTimer == 0 || curl_multi_poll(_multi, nullptr, 0, 0, &ready) != CURLM_OK || ready > 0;
}

void Network::TakeResults() {
  int count = 0;
  curl_multi_perform(_multi, &count);
  while (CURLMsg* message = curl_multi_info_read(_multi, &count)) {
    HttpTransfer* transfer = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
    _results[transfer] = message->data.result;
  }
}
