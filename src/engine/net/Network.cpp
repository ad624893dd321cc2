#include "engine/net/Network.h"

#include <curl/curl.h>

#include <algorithm>
#include <chrono>

namespace {
Network* current = nullptr;
}

Network::Network(FrameLoop& loop, double patience) : _patience(patience) {
  if (current) throw std::logic_error("there is a network already");
  current = this;
  curl_global_init(CURL_GLOBAL_DEFAULT);
  _multi = curl_multi_init();
  loop.Do(Phase::Transfers, [this] { Step(); });
}

Network::~Network() {
  while (!_transfers.empty()) Ref(_transfers.back())->Cancel();
  curl_multi_cleanup(_multi);
  current = nullptr;
}

void Network::Add(Ref<HttpTransfer> transfer) {
  if (!current) throw std::logic_error("there is no network");
  curl_multi_add_handle(current->_multi, transfer->_curl);
  current->_transfers.push_back(std::move(transfer));
}

void Network::Remove(HttpTransfer& transfer) {
  curl_multi_remove_handle(current->_multi, transfer._curl);
  std::erase(current->_transfers, Ref(&transfer));
}

void Network::Step() {
  if (_transfers.empty()) return;
  Perform();

  std::vector<std::pair<Ref<HttpTransfer>, int32_t>> ended;
  auto end = [&](Ref<HttpTransfer> transfer, int32_t result) {
    Remove(*transfer);
    ended.emplace_back(std::move(transfer), result);
  };
  for (int left; CURLMsg* message = curl_multi_info_read(_multi, &left);) {
    HttpTransfer* transfer = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
    end(Ref(transfer), message->data.result);
  }
  for (auto& transfer : std::vector(_transfers)) {
    if (transfer->IsSilent()) end(transfer, CURLE_OPERATION_TIMEDOUT);
  }

  // Whoever hears of it may start and cancel others.
  for (auto& transfer : std::vector(_transfers)) {
    if (transfer->IsRunning()) transfer->HandOver(false);
  }
  for (auto& [transfer, result] : ended) {
    if (transfer->IsRunning()) transfer->Finish(result);
  }
}

void Network::Perform() {
  using Clock = std::chrono::steady_clock;
  auto end = Clock::now() + std::chrono::duration<double>(_patience);
  size_t streams = std::ranges::count_if(_transfers, [](auto& transfer) { return bool(transfer->_request.OnData); });
  int running = 0;
  curl_multi_perform(_multi, &running);
  while (size_t(running) > streams && Clock::now() < end) {
    curl_multi_poll(_multi, nullptr, 0, 1, nullptr);
    curl_multi_perform(_multi, &running);
  }
}
