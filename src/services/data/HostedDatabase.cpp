/*
 * Sends questions to a database over HTTP with curl, on a thread of its own. `Ask` and `AskNow`
 * put a `Transfer` into `_waiting`; `Run` takes out what is due, lets `Begin` make a curl request
 * of it, and hands it to `Finish` when curl is done. `Finish` either puts it back for another
 * attempt or calls its `answered`, still on that thread. The callers' threads share only
 * `_waiting` and `_isStopping` with it, under `_mutex`.
 */
#include "services/data/HostedDatabase.h"

#include <curl/curl.h>

#include <chrono>
#include <future>
#include <map>

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/net/HttpRequest.h"

using namespace std::chrono_literals;

namespace {
constexpr long MostConnections = 50, SilentSeconds = 10;
constexpr int MostAttempts = 3, MostRedirects = 5;
constexpr auto Pause = 300ms;  // before another attempt

// curl passes the piece's length as the last of the two sizes; the other is 1. Returning anything
// but that length would make it abort the transfer.
size_t Append(char* data, size_t, size_t size, void* text) {
  static_cast<std::string*>(text)->append(data, size);
  return size;
}

size_t ReadHeader(char* data, size_t, size_t size, void* eTag) {
  std::string_view line(data, size);
  constexpr std::string_view name = "etag:";
  if (line.size() > name.size() && std::ranges::equal(line.substr(0, name.size()), name, {}, ::tolower)) {
    // "ETag: abc" leaves "abc": the blank after the colon is skipped, and the line's end cut off
    // below.
    line.remove_prefix(line.find_first_not_of(' ', name.size()));
    *static_cast<std::string*>(eTag) = line.substr(0, line.find_first_of("\r\n"));
  }
  return size;
}

/// "https://host:port" of an address.
std::string HostOf(std::string_view address) {
  const size_t host = address.find("://") + 3;
  return std::string(address.substr(0, address.find('/', host)));
}
}  // namespace

// One question through all its attempts. It stays at one place on the heap, since curl keeps
// pointers to the question's body and to the answer's strings while it runs.
struct HostedDatabase::Transfer {
  Question question;
  Answered answered;
  int attempts = 0, redirects = 0;
  // The default lies in the past, so a new transfer is due at once.
  std::chrono::steady_clock::time_point due = {};

  Answer answer = {};
  std::shared_ptr<CURL> handle = {};
  std::shared_ptr<curl_slist> headers = {};
};

HostedDatabase::HostedDatabase(std::string address, std::string secret, Post post)
    : _address(std::move(address)), _secret(std::move(secret)), _post(std::move(post)) {
  while (_address.ends_with('/')) _address.pop_back();
  if (!_address.starts_with("http://") && !_address.starts_with("https://"))
    throw DataError("The address of the database must begin with https:// or http://, not " + _address);
  // The thread starts last, since `Run` uses the multi handle from its first round on. The address
  // is checked before there is anything to free.
  _transfers = curl_multi_init();
  curl_multi_setopt(_transfers, CURLMOPT_MAX_HOST_CONNECTIONS, MostConnections);
  _thread = std::thread([this] { Run(); });
}

HostedDatabase::~HostedDatabase() {
  {
    std::lock_guard lock(_mutex);
    _isStopping = true;
  }
  // Ends the poll in `Run` at once. The handle may be cleaned up only after the join, as the
  // thread uses it to the end. Questions that are still open get no answer.
  curl_multi_wakeup(_transfers);
  _thread.join();
  curl_multi_cleanup(_transfers);
}

void HostedDatabase::Ask(Question question, Answered answered) {
  // `answered` goes through `_post` to the server's thread, and may get its turn there when this
  // object is gone: `_life` has then expired, and the answer is dropped.
  Add(std::move(question), [this, life = std::weak_ptr(_life), answered = std::move(answered)](const Answer& answer) {
    _post([life, answered, answer] {
      if (!life.expired()) answered(answer);
    });
  });
}

HostedDatabase::Answer HostedDatabase::AskNow(Question question) {
  // Shared, because a `std::function` must be copyable and a promise isn't. The sending thread
  // fulfils it directly, not by `_post`, so this works while the server's thread isn't running
  // yet.
  auto promise = std::make_shared<std::promise<Answer>>();
  Add(std::move(question), [promise](const Answer& answer) { promise->set_value(answer); });
  Answer answer = promise->get_future().get();
  if (answer.Succeeded()) return answer;
  throw DataError("The database at " + _address + " fails: " +
                  (answer.Status ? "status " + std::to_string(answer.Status) + " " + answer.Body : "no answer"));
}

// Asks page by page, in the order of the keys, until one is not full. `startAt` includes its key,
// so each further page begins with the last child of the one before, and `receive` gets that child
// twice. 250 children come as 100, 100 and 52. An empty place still gives one call.
void HostedDatabase::ReadNow(const DataPath& place, const std::function<void(const DataNode& some)>& receive) {
  constexpr size_t most = 100;
  std::string query = "&orderBy=%22%24key%22&limitToFirst=" + std::to_string(most), from;
  for (size_t count = most; count == most;) {
    const DataNode some = JsonValue::Read(AskNow({.Path = place, .Query = query + from}).Body);
    receive(some);
    count = some.Children().size();
    // The key is written as JSON, with its quotes, and then escaped, since `Begin` appends the
    // query as it stands.
    if (count > 0) from = "&startAt=" + UrlEscape(JsonValue(some.Children().rbegin()->first).Write());
  }
}

void HostedDatabase::Add(Question question, Answered answered) {
  auto transfer = std::make_unique<Transfer>(std::move(question), std::move(answered));
  {
    std::lock_guard lock(_mutex);
    _waiting.push_back(std::move(transfer));
  }
  curl_multi_wakeup(_transfers);
}

// One round takes the due transfers, starts them, lets curl work, finishes what is done, and
// sleeps for at most 100 ms. `running` owns each transfer while curl has its handle.
void HostedDatabase::Run() {
  std::map<CURL*, std::unique_ptr<Transfer>> running;
  for (;;) {
    std::deque<std::unique_ptr<Transfer>> due;
    {
      std::lock_guard lock(_mutex);
      if (_isStopping) break;
      const auto now = std::chrono::steady_clock::now();
      // What isn't due yet goes back into the emptied queue, in the same order.
      for (auto& transfer : std::exchange(_waiting, {}))
        (transfer->due <= now ? due : _waiting).push_back(std::move(transfer));
    }
    for (auto& transfer : due) {
      Begin(*transfer);
      running.emplace(transfer->handle.get(), std::move(transfer));
    }
    int count = 0;
    curl_multi_perform(_transfers, &count);
    while (auto* message = curl_multi_info_read(_transfers, &count)) {
      if (message->msg != CURLMSG_DONE) continue;
      // Copied before the handle is removed, which makes `message` invalid.
      const CURLcode result = message->data.result;
      auto done = running.extract(message->easy_handle);
      // Must come before `Finish`, which may free the handle or queue the transfer to be begun
      // again with a new one.
      curl_multi_remove_handle(_transfers, done.key());
      Finish(std::move(done.mapped()), result);
    }
    // Wakes early for network traffic, `Add` and the destructor. The 100 ms limit brings round the
    // attempts whose pause is over.
    curl_multi_poll(_transfers, nullptr, 0, 100, nullptr);
  }
  // curl has to let go of the handles before `running` frees them.
  for (auto& [handle, transfer] : running) curl_multi_remove_handle(_transfers, handle);
}

void HostedDatabase::Begin(Transfer& transfer) {
  auto& [path, method, body, query, ifMatch] = transfer.question;
  // After a redirect only the scheme and host are replaced; a path that belongs to `_address` is
  // kept.
  std::string url = _host.empty() ? _address : _host + _address.substr(HostOf(_address).size());
  if (path.IsRoot()) url += '/';
  for (auto& key : path.Keys()) url += "/" + UrlEscape(key);
  url += ".json?auth=" + UrlEscape(_secret) + query;
  // A write needs no echo of its data. With a mark to be matched the full answer is wanted.
  if (method != "GET" && ifMatch.empty()) url += "&print=silent";

  // A transfer comes here anew for each attempt. Without this, the new body would be appended to
  // what the last attempt had received.
  transfer.answer = {};
  transfer.handle = {curl_easy_init(), curl_easy_cleanup};
  curl_slist* headers = curl_slist_append(nullptr, "Content-Type: application/json");
  // Keeps curl from announcing a large body with "Expect: 100-continue" and waiting for a reply to
  // that.
  headers = curl_slist_append(headers, "Expect:");
  if (method == "GET" && query.empty()) headers = curl_slist_append(headers, "X-Firebase-ETag: true");
  if (!ifMatch.empty()) headers = curl_slist_append(headers, ("if-match: " + ifMatch).c_str());
  transfer.headers = {headers, curl_slist_free_all};

  auto set = [&](CURLoption option, auto value) { curl_easy_setopt(transfer.handle.get(), option, value); };
  set(CURLOPT_URL, url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_CUSTOMREQUEST, method.c_str());
  set(CURLOPT_HTTPHEADER, headers);
  // curl doesn't copy the body, it reads it from the question while sending. Without the size it
  // would stop at the first zero byte.
  if (!body.empty()) set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body.size()));
  if (!body.empty()) set(CURLOPT_POSTFIELDS, body.c_str());
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_CONNECTTIMEOUT, SilentSeconds);
  set(CURLOPT_LOW_SPEED_LIMIT, 1L);
  set(CURLOPT_LOW_SPEED_TIME, SilentSeconds);
  set(CURLOPT_WRITEFUNCTION, Append);
  set(CURLOPT_WRITEDATA, &transfer.answer.Body);
  set(CURLOPT_HEADERFUNCTION, ReadHeader);
  set(CURLOPT_HEADERDATA, &transfer.answer.ETag);
  curl_multi_add_handle(_transfers, transfer.handle.get());
}

// Owns the transfer from here on: it goes back into `_waiting`, or ends after its answer. Without
// a result from curl the status stays 0, even if part of an answer had come.
void HostedDatabase::Finish(std::unique_ptr<Transfer> transfer, int result) {
  auto& answer = transfer->answer;
  if (result == CURLE_OK) {
    long status = 0;
    curl_easy_getinfo(transfer->handle.get(), CURLINFO_RESPONSE_CODE, &status);
    answer.Status = status;
  }
  auto again = [&] {
    std::lock_guard lock(_mutex);
    _waiting.push_back(std::move(transfer));
  };
  // Not by curl itself, which would ask the first address each time anew, and drop the secret on the way.
  if (answer.Status / 100 == 3 && transfer->redirects++ < MostRedirects) {
    char* location = nullptr;
    curl_easy_getinfo(transfer->handle.get(), CURLINFO_REDIRECT_URL, &location);
    if (location) {
      // Kept for all later questions too, so that only the first ones take the detour. Redirects
      // have their own count and use up no attempts.
      _host = HostOf(location);
      return again();
    }
  }
  // No answer, too many requests, or trouble at the server: these may pass. The second attempt
  // comes after 300 ms, the third 600 ms after that fails, and then the failure is reported.
  const bool isPassing = answer.Status == 0 || answer.Status == 429 || answer.Status >= 500;
  if (isPassing && ++transfer->attempts < MostAttempts) {
    transfer->due = std::chrono::steady_clock::now() + Pause * transfer->attempts;
    return again();
  }
  // 412 says that the value no longer has the mark in `IfMatch`. That is an answer for the caller
  // to act on, not a failure.
  if (!answer.Succeeded() && answer.Status != 412) {
    LogError("The database at " + _address + " fails at " + transfer->question.Path.ToText() + ": " +
             (result != CURLE_OK ? curl_easy_strerror(CURLcode(result))
                                 : "status " + std::to_string(answer.Status) + " " + answer.Body.substr(0, 200)));
  }
  transfer->answered(answer);
}
