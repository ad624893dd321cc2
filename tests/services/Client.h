/*
 * Speaks HTTP/1.1 over one blocking socket to a loopback port. Ask sends a request and reads its
 * answer; the first Write opens the socket, and so does the next one after a Close. Bytes from the
 * server gather in _received, from which Receive cuts head and body. After Listen the answer comes
 * without a body: Next unpacks chunks from _received into _events and cuts one event at a time
 * from there.
 */
#pragma once
#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/data/JsonValue.h"

/// A plain connection to a server on this machine, for tests that count bytes. It stays open from one request to the
/// next; whoever opens an event stream has no further request on it.
class Client {
public:
  struct Answer {
    int Status = 0;  ///< 0 where the server closed without one.
    std::map<std::string, std::string> Headers = {};
    std::string Body = {};
    JsonValue Json() const { return JsonValue::Read(Body); }
  };
  struct Event {
    std::string Name;  ///< After its number, where it has one.
    JsonValue Data;
  };

  /// Of "http://127.0.0.1:41234". This machine has more addresses than one from which to ask: "127.0.0.2" …
  explicit Client(std::string_view address, const char* from = "0.0.0.0")
      : _port(std::atoi(address.substr(address.rfind(':') + 1).data())), _from(inet_addr(from)) {}
  ~Client() { Close(); }
  Client(const Client&) = delete;

  Answer Ask(std::string_view method, std::string_view path, std::string_view body = "",
             std::string_view headers = "") {
    Send(method, path, body, headers);
    return Receive();
  }
  void Send(std::string_view method, std::string_view path, std::string_view body = "", std::string_view headers = "") {
    std::string text(method);
    text.append(" ").append(path).append(" HTTP/1.1\r\nHost: 127.0.0.1\r\n").append(headers);
    if (!body.empty()) text += "Content-Length: " + std::to_string(body.size()) + "\r\n";
    Write(text.append("\r\n").append(body));
  }
  void Write(std::string_view bytes) {
    if (_socket < 0) Connect();
    while (!bytes.empty()) {
      ssize_t sent = send(_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
      // A failed send is not reported here; Receive then finds no answer and leaves Status at 0.
      if (sent <= 0) return;
      bytes.remove_prefix(size_t(sent));
    }
  }

  Answer Receive() {
    Answer answer;
    // Closing drops a half-received head, so the next request starts on a new connection.
    if (!Need("\r\n\r\n")) return Close(), answer;
    std::string head = Take(_received.find("\r\n\r\n") + 4);
    answer.Status = std::atoi(head.c_str() + 9);
    // Starts behind the status line and stops at the blank line. In the 25 characters of "HTTP/1.1
    // 200 OK\r\nA: b\r\n\r\n" the header begins at 17, the next step is 23, and 23 + 2 is no
    // longer below 25.
    for (size_t at = head.find("\r\n") + 2; at + 2 < head.size(); at = head.find("\r\n", at) + 2) {
      size_t colon = head.find(": ", at);
      answer.Headers[head.substr(at, colon - at)] = head.substr(colon + 2, head.find("\r\n", at) - colon - 2);
    }
    if (answer.Headers.contains("Transfer-Encoding")) return answer;  // a stream: see Next
    // Without this header the length is 0 and the body stays empty.
    size_t length = size_t(std::atoll(answer.Headers["Content-Length"].c_str()));
    while (_received.size() < length && Read()) {
    }
    answer.Body = Take(length);
    if (answer.Headers["Connection"] == "close") Close();
    return answer;
  }

  Answer Listen(std::string_view path) { return Ask("GET", path, "", "Accept: text/event-stream\r\n"); }
  /// Nothing where none comes in time, or the stream has ended.
  std::optional<Event> Next(std::chrono::milliseconds patience = std::chrono::seconds(10)) {
    // Fixed once, so that several reads share the patience instead of renewing it.
    auto end = std::chrono::steady_clock::now() + patience;
    size_t size;
    while ((size = _events.find("\n\n")) == _events.npos) {
      if (!TakeChunk() && !Read(end)) return {};
    }
    std::string text = _events.substr(0, size), number;
    _events.erase(0, size + 2);
    // "id: 1\nevent: put\ndata: 3" becomes the name "1 put" with the data 3; "event: " and
    // "\ndata: " have 7 characters each.
    if (text.starts_with("id: ")) {
      number = text.substr(4, text.find('\n') - 4) + " ";
      text.erase(0, text.find('\n') + 1);
    }
    size_t line = text.find("\ndata: ");
    return Event{number + text.substr(7, line - 7), JsonValue::Read(std::string_view(text).substr(line + 7))};
  }

  void Close() {
    if (_socket >= 0) close(_socket);
    _socket = -1;
    // Bytes left over would be taken for the beginning of the next connection's answer.
    _received.clear();
  }

private:
  using Moment = std::chrono::steady_clock::time_point;

  void Connect() {
    sockaddr_in address{.sin_family = AF_INET,
                        .sin_port = htons(uint16_t(_port)),
                        .sin_addr = {htonl(INADDR_LOOPBACK)},
                        .sin_zero = {}};
    _socket = socket(AF_INET, SOCK_STREAM, 0);
    // Bound before connecting, so that the server sees the chosen address; port 0 leaves the port
    // to the system.
    const sockaddr_in from{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {_from}, .sin_zero = {}};
    bind(_socket, reinterpret_cast<const sockaddr*>(&from), sizeof from);
    if (connect(_socket, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) {
      Close();
      throw std::runtime_error("no server at port " + std::to_string(_port));
    }
  }
  // The default is worked out anew at each call, so a long body has 60 seconds for each read, not
  // for the whole.
  bool Read(Moment end = std::chrono::steady_clock::now() + std::chrono::seconds(60)) {
    auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end - std::chrono::steady_clock::now()).count();
    pollfd source{_socket, POLLIN, 0};
    if (left <= 0 || poll(&source, 1, int(left)) <= 0) return false;
    char bytes[65536];
    ssize_t count = recv(_socket, bytes, sizeof bytes, 0);
    if (count <= 0) return false;
    _received.append(bytes, size_t(count));
    return true;
  }
  bool Need(std::string_view text) {
    while (!_received.contains(text)) {
      if (!Read()) return false;
    }
    return true;
  }
  std::string Take(size_t count) {
    std::string taken = _received.substr(0, count);
    _received.erase(0, count);
    return taken;
  }
  // Moves one chunk once it is there as a whole: "5\r\nhello\r\n" has its line end at 1 and the
  // size 5, so it needs 1 + 2 + 5 + 2 = 10 bytes. With fewer it takes nothing, and Next reads on.
  bool TakeChunk() {
    size_t line = _received.find("\r\n");
    if (line == _received.npos) return false;
    size_t size = std::strtoul(_received.c_str(), nullptr, 16);
    if (_received.size() < line + 2 + size + 2) return false;
    Take(line + 2);
    _events += Take(size);
    Take(2);
    return true;
  }

  int _port, _socket = -1;
  in_addr_t _from;
  // An event may be spread over several chunks, so unpacked text is kept apart from raw bytes.
  std::string _received, _events;
};
