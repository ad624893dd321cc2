/*
 * Keeps one transfer at a time open to a server and cuts its bytes into lines, the lines into
 * events. Connect starts a transfer, Read and ReadLine take what it brings, and at its end
 * ConnectAgain either closes the stream for good or connects once more after a pause. The last id
 * outlives the connection and goes along with the next request; a half-read line or event is
 * dropped.
 */
#include "engine/net/EventStream.h"

#include <charconv>

#include "engine/core/Waits.h"

namespace {
constexpr float longestPause = 30;
constexpr float silence = 75;  // servers send a sign of life every 15 to 30 seconds
}  // namespace

EventStream::EventStream(std::string url, Headers headers) : _url(std::move(url)), _headers(std::move(headers)) {
  _headers.emplace_back("Accept", "text/event-stream");
  Connect();
}

EventStream::~EventStream() { Close(); }

void EventStream::Close() {
  _isClosed = true;
  _pauseEnd.Dispose();
  if (auto transfer = std::exchange(_transfer, nullptr)) transfer->Cancel();
}

void EventStream::Hurry() {
  // The flag is set only after an end with status 0, and Connect clears it, so no second transfer
  // starts beside a running one.
  if (_isOutOfReach && !_isClosed) Connect();
}

void EventStream::Connect() {
  _isOutOfReach = false;
  _pauseEnd.Dispose();
  HttpRequest request{.Url = _url, .Headers = _headers, .Silence = silence};
  if (!_lastId.empty()) request.Headers.emplace_back("Last-Event-ID", _lastId);
  request.OnData = [stream = Handle<EventStream>(this)](std::string_view bytes) {
    if (stream) stream->Read(bytes);
  };
  _line.clear();
  _event = {};
  _hasData = false;
  _transfer = HttpTransfer::Start(std::move(request));
  WaitForEnd(this, _transfer).Forget();
}

Task<> EventStream::WaitForEnd(Handle<EventStream> stream, Ref<HttpTransfer> transfer) {
  auto answer = co_await transfer->End();
  // The stream may be gone when the transfer ends, so the handle is asked before anything of it is
  // touched.
  if (stream && !stream->_isClosed) stream->ConnectAgain(answer);
}

void EventStream::ConnectAgain(Ref<HttpResponse> answer) {
  _transfer = nullptr;
  bool isPassing = answer->Status == 408 || answer->Status == 429;  // too slow, too often: no word on the stream itself
  if (answer->Status == 204 || (answer->Status >= 400 && answer->Status < 500 && !isPassing)) {
    _isClosed = true;
    _subjectEnd.Send(answer);
    return;
  }
  _isOutOfReach = answer->Status == 0;
  _pauseEnd = Timer(_nextPause, Clock::Real).Subscribe(this, [this] { Connect(); });
  // With no byte in between, the pauses are 1, 2, 4, 8, 16 and then 30 seconds; Read sets them
  // back.
  _nextPause = std::min(_nextPause * 2, longestPause);
}

void EventStream::Read(std::string_view bytes) {
  Handle<EventStream> self(this);
  _nextPause = _pause;
  for (char c : bytes) {
    // Of "\r\n" the first sign ends the line and the second is skipped, even where the two come in
    // separate pieces.
    bool endsPair = c == '\n' && _afterReturn;
    _afterReturn = c == '\r';
    if (endsPair) continue;
    if (c != '\n' && c != '\r') {
      _line += c;
      continue;
    }
    ReadLine(std::exchange(_line, {}));
    if (!self || _isClosed) return;  // whoever heard the event may have dropped the stream
  }
}

void EventStream::ReadLine(std::string_view line) {
  if (line.empty()) {
    auto event = std::exchange(_event, {});
    event.Id = _lastId;
    if (std::exchange(_hasData, false)) _subjectEvent.Send(event);
    return;
  }
  std::string_view name = line.substr(0, line.find(':'));
  // A line without a colon is all name with an empty value; one that begins with a colon has no
  // name and is passed over.
  std::string_view value = line.substr(std::min(line.size(), name.size() + 1));
  if (value.starts_with(' ')) value.remove_prefix(1);

  if (name == "event") {
    _event.Name = value;
  } else if (name == "data") {
    if (std::exchange(_hasData, true)) _event.Data += '\n';
    _event.Data += value;
  } else if (name == "id") {
    _lastId = value;
  } else if (int32_t milliseconds;
             name == "retry" && std::from_chars(value.begin(), value.end(), milliseconds).ec == std::errc()) {
    _pause = _nextPause = float(milliseconds) / 1000;
  }
}
