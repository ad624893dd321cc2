/*
 * One thread accepts connections and gives each its own thread, which reads a single request,
 * records it, lets the given function answer and shuts the socket down. The system picks the port,
 * so tests take the address from Url(). The answer function can run on several threads at once.
 * Descriptors stay open until the server ends, and the destructor waits for all visits.
 */
#pragma once
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <mutex>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

/// A server on this machine's loopback for tests. Each request goes to a function, which sends the answer byte by byte
/// as it likes; afterwards the connection is closed.
class LocalServer {
public:
  // Handed to the answer function, which may write to the socket but must not close it, as Serve
  // does that.
  struct Visit {
    std::string Request;  ///< Head and body as they came.
    int Socket;

    // One call may take only a part of the bytes, hence the loop. MSG_NOSIGNAL turns a client that
    // has gone into an error; the signal would end the whole test program.
    void Send(std::string_view bytes) const {
      while (!bytes.empty()) {
        ssize_t sent = send(Socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (sent <= 0) return;
        bytes.remove_prefix(size_t(sent));
      }
    }
    // Each extra header must bring its own line end, such as "ETag: x\r\n", because the empty line
    // that ends the head follows directly.
    void Answer(std::string_view status, std::string_view body, std::string_view headers = "") const {
      Send("HTTP/1.1 " + std::string(status) + "\r\nConnection: close\r\nContent-Length: " +
           std::to_string(body.size()) + "\r\n" + std::string(headers) + "\r\n" + std::string(body));
    }
    /// Says nothing more until the other side gives up.
    void Hang() const {
      char rest[64];
      // Ends when the client closes the connection or when Serve shuts the socket down.
      while (recv(Socket, rest, sizeof rest, 0) > 0) {
      }
    }
  };

  explicit LocalServer(std::function<void(const Visit&)> answer) : _answer(std::move(answer)) {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    if (bind(_socket, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(_socket, 16) != 0) {
      throw std::runtime_error("no port for a test server");
    }
    // Port 0 let the system choose, so the real number has to be read back.
    getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
    _url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
    // Started in the body, when all members exist. The mutex and the list of requests are declared
    // after the thread and would not be ready in its initializer.
    _thread = std::thread([this] { Serve(); });
  }

  ~LocalServer() {
    // Wakes the thread waiting in accept, which then fails and leaves its loop. Closing comes
    // after the join, so the number can't go to another file while Serve still uses it.
    shutdown(_socket, SHUT_RDWR);
    _thread.join();
    close(_socket);
  }

  const std::string& Url() const { return _url; }

  /// All requests so far.
  std::vector<std::string> Requests() {
    std::lock_guard lock(_mutex);
    return _requests;
  }

private:
  void Serve() {
    std::vector<std::thread> visits;
    std::vector<int> sockets;
    for (int visitor; (visitor = accept(_socket, nullptr, nullptr)) >= 0;) {
      sockets.push_back(visitor);
      visits.emplace_back([this, visitor] {
        Visit visit{Read(visitor), visitor};
        {
          std::lock_guard lock(_mutex);
          // Recorded before the answer, so a test that has its answer also finds the request.
          _requests.push_back(visit.Request);
        }
        _answer(visit);
        // Shut down but not closed: the loops at the end of Serve still use this number, which
        // must not belong to something else by then.
        shutdown(visitor, SHUT_RDWR);
      });
    }
    // The order matters: shutting down wakes visits that hang in recv, only then can they be
    // joined, and only after that are their sockets closed.
    for (int socket : sockets) shutdown(socket, SHUT_RDWR);
    for (auto& visit : visits) visit.join();
    for (int socket : sockets) close(socket);
  }

  // Reads until the length is known and reached. An early end of the connection returns what came
  // so far.
  static std::string Read(int socket) {
    std::string request;
    size_t length = std::string::npos;
    char part[4096];
    while (request.size() < length) {
      ssize_t count = recv(socket, part, sizeof part, 0);
      if (count <= 0) break;
      request.append(part, size_t(count));
      size_t head = request.find("\r\n\r\n");
      if (length != std::string::npos || head == std::string::npos) continue;
      size_t field = request.find("Content-Length: ");
      // With the head's end at 100 and a Content-Length of 7 the whole is 111 bytes. A field found
      // behind the head belongs to the body and doesn't count; without one, the request ends with
      // its head.
      length = head + 4 + (field < head ? std::stoul(request.substr(field + 16)) : 0);
    }
    return request;
  }

  std::function<void(const Visit&)> _answer;
  int _socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  std::string _url;
  std::thread _thread;
  std::mutex _mutex;
  std::vector<std::string> _requests;
};
