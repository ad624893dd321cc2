#include "services/data/HostedDatabase.h"

#include <curl/curl.h>

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/JsonValue.h"
#include "engine/net/HttpRequest.h"

namespace {
constexpr size_t MostRequests = 1000;  // in line
constexpr long SilentSeconds = 10;

size_t Append(char* data, size_t, size_t size, void* text) {
  static_cast<std::string*>(text)->append(data, size);
  return size;
}
}  // namespace

HostedDatabase::HostedDatabase(std::string address, std::string secret, Worker::Post post)
    : _address(std::move(address)),
      _secret(std::move(secret)),
      _curl(curl_easy_init(), curl_easy_cleanup),
      _worker(std::move(post), MostRequests) {
  while (_address.ends_with('/')) _address.pop_back();
}

void HostedDatabase::Read(std::vector<DataPath> places, Found found) {
  auto job = [this, places = std::move(places), found]() -> Worker::Rest {
    try {
      std::vector<DataChange> nodes;
      for (auto& place : places) nodes.push_back({place, JsonValue::Read(Ask("GET", place, ""))});
      return [found, nodes = std::move(nodes)]() mutable { found(std::move(nodes)); };
    } catch (const DataError& error) {
      LogError(error.what());
      return [found] { found({}); };
    }
  };
  if (!_worker.Add(std::move(job))) found({});
}

void HostedDatabase::Update(std::string json, std::function<void(bool)> done) {
  auto job = [this, json = std::move(json), done]() -> Worker::Rest {
    try {
      UpdateNow(json);
      return [done] { done(true); };
    } catch (const DataError& error) {
      LogError(error.what());
      return [done] { done(false); };
    }
  };
  if (!_worker.Add(std::move(job))) done(false);
}

std::string HostedDatabase::Ask(const char* method, const DataPath& path, const std::string& body) {
  std::string url = _address + (path.IsRoot() ? "/" : ""), answer;
  for (auto& key : path.Keys()) url += "/" + UrlEscape(key);
  url += ".json?auth=" + UrlEscape(_secret) + (body.empty() ? "" : "&print=silent");

  auto set = [this](CURLoption option, auto value) { curl_easy_setopt(_curl.get(), option, value); };
  curl_easy_reset(_curl.get());
  set(CURLOPT_URL, url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_CUSTOMREQUEST, method);
  if (!body.empty()) set(CURLOPT_POSTFIELDS, body.c_str());
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_CONNECTTIMEOUT, SilentSeconds);
  set(CURLOPT_LOW_SPEED_LIMIT, 1L);
  set(CURLOPT_LOW_SPEED_TIME, SilentSeconds);
  set(CURLOPT_WRITEFUNCTION, Append);
  set(CURLOPT_WRITEDATA, &answer);

  CURLcode result = curl_easy_perform(_curl.get());
  long status = 0;
  curl_easy_getinfo(_curl.get(), CURLINFO_RESPONSE_CODE, &status);
  if (result == CURLE_OK && status / 100 == 2) return answer;
  throw DataError("The database at " + _address +
                  " fails: " + (result == CURLE_OK ? "status " + std::to_string(status) : curl_easy_strerror(result)));
}
