#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "services/http/HttpCall.h"

struct MHD_Connection;
class HttpServer;

/// One request and its answer, which may come at once or later, or be a stream that stays open. To be used on the
/// server's thread. A client that has gone makes every further word a no-op.
class HttpExchange : public std::enable_shared_from_this<HttpExchange> {
public:
  explicit HttpExchange(HttpServer& server) : _server(server) {}

  const HttpCall& Call() const { return _call; }

  void Answer(HttpAnswer answer);
  /// For an operator, who may ask for everything at once. Others are cut where their home holds too much.
  void AllowAnySize() { _mayHoard = true; }

  /// Begins an answer without an end. `closed` is called once, when the client or the server has ended it.
  void OpenStream(std::string contentType, std::function<void()> closed);
  /// Texts are shared, as many streams send the same. A client that reads far too slowly is cut off.
  void Send(std::shared_ptr<const std::string> text);
  void CloseStream();

private:
  friend class HttpServer;
  friend struct HttpCallbacks;
  void Suspend();
  void Resume();
  void CutStream();
  /// The bytes that it keeps in memory.
  size_t Held() const { return _call.Body.size() + _answerSize + _waitingSize; }

  HttpServer& _server;
  std::string _address;  // as it stood in the request
  HttpCall _call;
  MHD_Connection* _connection = nullptr;  // null once the exchange is over
  std::optional<HttpAnswer> _answer;
  size_t _answerSize = 0;
  bool _isBegun = false, _isHandled = false, _isSuspended = false, _isTooLarge = false, _mayHoard = false;

  bool _isStream = false, _isEnding = false, _isWoken = false;
  std::function<void()> _closed;
  std::deque<std::shared_ptr<const std::string>> _waiting;
  size_t _sent = 0, _waitingSize = 0;  // bytes of the first text that are out; bytes of all texts
};
