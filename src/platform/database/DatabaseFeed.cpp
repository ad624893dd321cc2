#include "platform/database/DatabaseFeed.h"

#include <algorithm>
#include <charconv>

#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/net/HttpRequest.h"
#include "platform/PlatformError.h"
#include "platform/database/Database.h"
#include "platform/database/DatabaseWatch.h"

namespace {
constexpr float gatheringSeconds = 0.05f;  // a login begins to listen to a dozen places
constexpr float leavingSeconds = 10;       // whoever closes a window may open the next one
constexpr float renewalSeconds = 5;        // a token that has just been made can't be replaced for a minute
constexpr float longestPause = 30;         // between two attempts to get a token from a server that doesn't answer
}  // namespace

DatabaseFeed::DatabaseFeed(Ref<Database> database, bool isJoint) : _database(std::move(database)), _isJoint(isJoint) {}

DatabaseFeed::~DatabaseFeed() {
  if (_stream) _stream->Close();
}

void DatabaseFeed::Add(DatabaseWatch& watch) {
  _watches.push_back(&watch);
  _isJoint ? ConnectLater(gatheringSeconds) : ConnectAsync().Forget();
}

void DatabaseFeed::Remove(DatabaseWatch& watch) { std::erase(_watches, &watch); }

void DatabaseFeed::ConnectLater(float seconds) {
  _isWaiting = true;
  _pause = Timer(seconds, Clock::Real).Subscribe(this, [this] {
    _isWaiting = false;
    ConnectAsync().Forget();
  });
}

Task<> DatabaseFeed::ConnectAsync() {
  try {
    _token = co_await _database->TokenAsync(_refusedToken);
    _patience = 1;
  } catch (const PlatformError&) {
    ConnectLater(_patience);
    _patience = std::min(_patience * 2, longestPause);
    co_return;
  }
  if (_isJoint && !_token.empty() && _token == _refusedToken) co_return ConnectLater(renewalSeconds);
  if (_watches.empty()) co_return;
  if (_stream) _stream->Close();
  _asked.assign(_watches.begin(), _watches.end());
  _stream = New<EventStream>(Url());
  _stream->OnEvent().Subscribe(this, [this](const ServerEvent& event) { Receive(event); });
  _stream->OnEnd().Subscribe(this, [this](const Ref<HttpResponse>& answer) { End(*answer); });
}

std::string DatabaseFeed::Url() {
  if (!_isJoint) return _database->Url(_watches[0]->Path(), _watches[0]->Order(), _token);
  JsonValue::List wishes;
  for (auto* watch : _watches) {
    JsonValue::Members wish{{"path", watch->Path()}};
    for (auto& [name, value] : Database::ParametersOf(watch->Order())) wish.emplace_back(name, value);
    wishes.emplace_back(std::move(wish));
  }
  return _database->JointUrl(JsonValue(std::move(wishes)).Write(), _token);
}

void DatabaseFeed::Receive(const ServerEvent& event) {
  Ref<DatabaseFeed> keep(this);
  if (event.Name == "auth_revoked" || (event.Name == "cancel" && !_isJoint)) {
    _stream->Close();
    auto answer = New<HttpResponse>();
    answer->Status = event.Name == "cancel" ? 403 : 401;
    return End(*answer);
  }
  if (event.Name != "put" && event.Name != "patch" && event.Name != "cancel") return;
  _isTokenNew = _hasFollowed = false;
  size_t number = 0;
  std::from_chars(event.Id.data(), event.Id.data() + event.Id.size(), number);
  if (!_isJoint) number = 0;
  auto* watch = number < _asked.size() ? _asked[number].get() : nullptr;
  if (!watch && !_isWaiting) ConnectLater(leavingSeconds);  // nobody wants to hear of this place any more
  if (!watch) return;
  event.Name == "cancel" ? watch->EndForGood(403) : watch->Receive(event);
}

void DatabaseFeed::End(const HttpResponse& answer) {
  const bool hasMoved = _database->Follow(answer) && !std::exchange(_hasFollowed, true);
  // Tokens last an hour, streams much longer.
  if (hasMoved && !_isJoint) {
    ConnectAsync().Forget();
  } else if (answer.Status == 401 && !_token.empty() && (_isJoint || !std::exchange(_isTokenNew, true))) {
    // On a joint stream it is never a place that is refused. A server that was set back to a backup doesn't know the
    // newest tokens.
    _refusedToken = _token;
    ConnectAsync().Forget();
  } else if (_isJoint && answer.Status != 401 && answer.Status != 403) {
    Split();
  } else {
    for (auto* watch : std::exchange(_watches, {})) watch->EndForGood(answer.Status);
  }
}

/// This database doesn't know joint streams.
void DatabaseFeed::Split() {
  Ref<DatabaseFeed> keep(this);
  _database->SplitFeeds();
  for (auto* watch : std::exchange(_watches, {})) watch->Connect();
}
