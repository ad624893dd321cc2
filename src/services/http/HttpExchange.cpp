/*
 * Holds the state of one request between the handler, which answers or sends, and the HTTP
 * library, which fetches that when its connection is resumed. The first `Answer` or `OpenStream`
 * decides, and later ones are ignored.
 */
#include "services/http/HttpExchange.h"

#include <microhttpd.h>

#include "services/http/HttpServer.h"

namespace {
constexpr size_t MostWaiting = 1 << 20;  // of one stream, in bytes: nobody who reads at all falls so far behind
}

void HttpExchange::Answer(HttpAnswer answer) {
  if (_answer || _isStream) return;
  _answerSize = answer.Body.size();
  _answer = std::move(answer);
  Resume();
}

void HttpExchange::OpenStream(std::string contentType, std::function<void()> closed) {
  if (_answer || _isStream) return;
  _isStream = true;
  _call.Body = {};  // streams stay for hours
  _closed = std::move(closed);
  _answer = HttpAnswer{.ContentType = std::move(contentType), .Headers = {{"Cache-Control", "no-cache"}}};
  Resume();
}

void HttpExchange::Send(std::shared_ptr<const std::string> text) {
  if (!_connection || _isEnding || text->empty()) return;
  const size_t size = text->size();
  _waitingSize += size;
  _waiting.push_back(std::move(text));
  // A single text may have any size, such as a large first one. Another that queues behind it
  // while more than 1 MiB waits ends the stream.
  if (_waiting.size() > 1 && _waitingSize > MostWaiting) return CutStream();
  _server.Grow(*this, size);
  // `_isWoken` keeps a stream from being listed twice. The server resumes the listed ones in
  // portions, and the weak pointer allows for those that end before.
  if (_isSuspended && !std::exchange(_isWoken, true)) _server._woken.push_back(weak_from_this());
}

void HttpExchange::CutStream() {
  _waiting.clear();
  _sent = _waitingSize = 0;
  CloseStream();
}

void HttpExchange::CloseStream() {
  _isEnding = true;
  Resume();
}

void HttpExchange::Suspend() {
  _isSuspended = true;
  MHD_suspend_connection(_connection);
}

void HttpExchange::Resume() {
  // An answer given within the handler finds nothing suspended, and `Access` sends it right after.
  if (!_isSuspended || !_connection) return;
  _isSuspended = _isWoken = false;
  MHD_resume_connection(_connection);
}
