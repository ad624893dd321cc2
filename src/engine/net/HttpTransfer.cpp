/*
 * Carries one request from start to end, through a curl handle or by reading a local file, and
 * fills its response. For a server, Network drives it: curl calls ReceiveHeader and Receive,
 * HandOver passes on once a frame what has gathered, and Finish settles the result. A local file
 * goes through Receive and Finish at once, without Network. OnData and OnProgress are called from
 * HandOver, not from within curl's callbacks.
 */
#include "engine/net/HttpTransfer.h"

#include <curl/curl.h>
#include <unistd.h>

#include <filesystem>

#include "engine/core/Calendar.h"
#include "engine/data/Files.h"
#include "engine/net/Network.h"

Ref<HttpTransfer> HttpTransfer::Start(HttpRequest request) {
  auto transfer = New<HttpTransfer>(std::move(request));
  const std::string& url = transfer->_request.Url;
  if (url.starts_with("file://")) {
    transfer->ReadFile(url.substr(7));
  } else if (url.find("://") == std::string::npos) {
    transfer->ReadFile(url);
  } else {
    transfer->Prepare();
    Network::Add(transfer);
  }
  return transfer;
}

HttpTransfer::~HttpTransfer() { Close(); }

void HttpTransfer::Cancel() {
  if (!IsRunning()) return;
  // Network's reference may be the last one, and Remove drops it.
  Ref<HttpTransfer> keep(this);
  // curl wants a handle taken out of the multi handle before Close cleans it up.
  Network::Remove(*this);
  Close();
  _end.Cancel();
}

void HttpTransfer::ReadFile(const std::string& path) {
  if (auto content = Files::Read(path)) {
    // The status comes first, since Receive chooses by it where the bytes go.
    _response->Status = 200;
    Finish(Receive(*content) ? CURLE_OK : CURLE_WRITE_ERROR);
  } else {
    _response->Status = 404;
    _response->Error = "there is no file " + path;
    // No curl error, or Finish would turn the 404 into status 0.
    Finish(CURLE_OK);
  }
}

void HttpTransfer::Prepare() {
  _curl = curl_easy_init();
  auto set = [this](CURLoption option, auto value) { curl_easy_setopt(static_cast<CURL*>(_curl), option, value); };

  set(CURLOPT_URL, _request.Url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, 10L);
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_PRIVATE, this);

  // curl writes into this buffer as long as the handle lives, so the string must not be resized
  // again before Close.
  _error.resize(CURL_ERROR_SIZE);
  set(CURLOPT_ERRORBUFFER, _error.data());

  // The method is set so that a redirected POST becomes a GET, as browsers do it.
  if (_request.Method == "POST") {
    set(CURLOPT_POST, 1L);
  } else if (_request.Method == "HEAD") {
    set(CURLOPT_NOBODY, 1L);
  } else if (_request.Method != "GET") {
    set(CURLOPT_CUSTOMREQUEST, _request.Method.c_str());
  }
  // curl keeps a pointer to the body and doesn't copy it; _request holds it until the end. An
  // empty POST needs it set too, or curl would read a body from standard input.
  if (!_request.Body.empty() || _request.Method == "POST" || _request.Method == "PUT" || _request.Method == "PATCH") {
    set(CURLOPT_POSTFIELDS, _request.Body.c_str());
    set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(_request.Body.size()));
  }

  // A name without a value takes back a header that curl would add.
  for (const char* header : {"Expect:", "Content-Type:"}) _headers = curl_slist_append(_headers, header);
  for (auto& [name, value] : _request.Headers) {
    // With curl "Name;" sends a header with an empty value, while "Name:" would take it out.
    _headers = curl_slist_append(_headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
  }
  set(CURLOPT_HTTPHEADER, _headers);

  set(CURLOPT_HEADERDATA, this);
  set(
      CURLOPT_HEADERFUNCTION, +[](char* data, size_t, size_t size, void* transfer) {
        static_cast<HttpTransfer*>(transfer)->ReceiveHeader({data, size});
        return size;
      });
  set(CURLOPT_WRITEDATA, this);
  set(
      CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, void* transfer) {
        // Any count other than the given size makes curl break off with a write error.
        return static_cast<HttpTransfer*>(transfer)->Receive({data, size}) ? size : 0;
      });
}

void HttpTransfer::ReceiveHeader(std::string_view line) {
  while (!line.empty() && (line.back() == '\n' || line.back() == '\r')) line.remove_suffix(1);
  if (line.starts_with("HTTP/")) {  // a new answer begins: before it came a redirect or "go on"
    _response->Headers.clear();
    // "HTTP/1.1 404 Not Found" leaves "404 Not Found" as the text and 404 as the status. Without a
    // space, npos + 1 is 0 and the whole line stays.
    _response->Error = line.substr(std::min(line.size(), line.find(' ') + 1));
    _response->Status = std::atoi(_response->Error.c_str());
  } else if (size_t colon = line.find(':'); colon != std::string_view::npos) {
    std::string_view value = line.substr(colon + 1);
    value.remove_prefix(std::min(value.size(), value.find_first_not_of(" \t")));
    _response->Headers.emplace_back(line.substr(0, colon), value);
  }
}

bool HttpTransfer::Receive(std::string_view bytes) {
  _received += int64_t(bytes.size());
  // The body of an error status stays in the response, so that it reaches neither the file nor
  // OnData.
  if (_response->IsStatusError()) {
    _response->Body += bytes;
  } else if (!_request.File.empty()) {
    return WriteDraft(bytes);
  } else if (_request.OnData) {
    // Only gathered here; HandOver calls OnData later, when it may cancel this transfer.
    _arrived += bytes;
  } else {
    _response->Body += bytes;
  }
  return true;
}

// Opens the draft at the first call. CompleteFile calls it with no bytes, so that an empty body
// makes an empty file.
bool HttpTransfer::WriteDraft(std::string_view bytes) {
  if (!_draft) {
    std::error_code error;
    auto folder = std::filesystem::path(_request.File).parent_path();
    if (!folder.empty()) std::filesystem::create_directories(folder, error);
    // The draft lies in the folder of the file itself, so the rename stays within one file system
    // and replaces the older file in one step.
    _draftPath = _request.File + "." + std::to_string(InstanceId()) + ".part";  // two may load the same file
    _draft = std::fopen(_draftPath.c_str(), "wbe");
  }
  return _draft && std::fwrite(bytes.data(), 1, bytes.size(), _draft) == bytes.size();
}

/// Empty, or why it isn't there.
std::string HttpTransfer::CompleteFile() {
  if (_request.File.empty()) return "";
  // "No content", "not modified" and a redirect to nowhere are no errors, and bring no file.
  if (_response->Status != 200) return "no file came but \"" + _response->Error + "\"";
  // Without the sync a power failure could leave the new name with no content behind it.
  bool isWritten = WriteDraft("") && std::fflush(_draft) == 0 && fsync(fileno(_draft)) == 0;
  // Returning early leaves _draftPath set, by which Close deletes the draft.
  if (isWritten && _request.Accept && !_request.Accept(_draftPath)) return "what came is not " + _request.File;
  if (!isWritten || std::rename(_draftPath.c_str(), _request.File.c_str()) != 0) return "can't write " + _request.File;
  _draftPath.clear();
  return "";
}

bool HttpTransfer::IsOverdue() {
  auto now = Calendar::Steady();
  if (_request.Timeout > 0) return now - _start > std::chrono::duration<float>(_request.Timeout);
  curl_off_t sent = 0;
  curl_easy_getinfo(static_cast<CURL*>(_curl), CURLINFO_SIZE_UPLOAD_T, &sent);
  // Bytes in either direction count as life: after 500 sent, another 200 received make 700, and
  // the silence is measured anew from this look.
  if (_moved != sent + _received) {
    _moved = sent + _received;
    _lastMove = now;
  }
  return now - _lastMove > std::chrono::duration<float>(_request.Silence);
}

void HttpTransfer::HandOver(bool isComplete) {
  if (!_arrived.empty()) Guard([&] { _request.OnData(std::exchange(_arrived, {})); });
  // OnData may just have cancelled the transfer, hence IsRunning is asked after it.
  if (!_request.OnProgress || !IsRunning() || _response->IsStatusError()) return;
  double length = std::atof(_response->Header("Content-Length").c_str());
  // 300 of 1200 bytes give 0.25. A missing length reads as 0 and gives 0 until the end.
  float part = isComplete ? 1 : length > 0 ? std::min(1.0f, float(double(_received) / length)) : 0;
  Guard([&] { _request.OnProgress(part, _received); });
}

void HttpTransfer::Finish(int32_t curlCode) {
  if (curlCode != CURLE_OK) {
    // The buffer is empty for a local file and starts with a zero where curl wrote nothing; then
    // the general text for the code serves.
    Fail(!_error.empty() && _error[0] ? _error.c_str() : curl_easy_strerror(CURLcode(curlCode)));
  } else if (_response->Succeeded()) {
    if (auto why = CompleteFile(); !why.empty()) Fail(why);
  }
  // Until here it held the status text, such as "200 OK", which CompleteFile quotes.
  if (_response->Succeeded()) _response->Error.clear();
  // Before the end is set, as HandOver reports progress only while the transfer runs.
  HandOver(_response->Succeeded());
  Close();
  _end.Set(_response);
}

void HttpTransfer::Fail(std::string why) {
  _response->Status = 0;
  _response->Error = std::move(why);
  _response->Body.clear();
}

// Finish, Cancel and the destructor all come here; what is released is also reset, so a second
// call does nothing. The handle goes first, because it still uses the header list.
void HttpTransfer::Close() {
  if (_curl) curl_easy_cleanup(static_cast<CURL*>(std::exchange(_curl, nullptr)));
  curl_slist_free_all(std::exchange(_headers, nullptr));
  if (_draft) std::fclose(std::exchange(_draft, nullptr));
  if (!_draftPath.empty()) std::remove(_draftPath.c_str());
  _draftPath.clear();
}
