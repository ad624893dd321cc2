/*
 * A small proxy on the loopback address that carries bytes between the game and a local server and
 * spoils chosen requests on the way. One thread does the accepting, polling and forwarding in Run,
 * and PassOn decides for each piece whether it goes through, is swallowed or ends the connection.
 * Spoil is called from other threads, so word and fault are shared under the mutex, while the
 * counter and the stop flag are atomic.
 */
#include "app/FaultyLine.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <unistd.h>

#include <list>
#include <vector>

#include "engine/net/Network.h"

// Owns both sockets: taking it off the list hangs up on both sides at once. The list keeps it in
// place, so no copy closes them early.
struct FaultyLine::Connection {
  int game, server;
  bool hangs = false, losesAnswer = false;
  ~Connection() {
    close(game);
    close(server);
  }
};

namespace {
const double UsualPatience = Network::DeadServerSeconds;

sockaddr_in Loopback(int port) {
  return {.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
}

int WithoutDelay(int socket) {
  const int yes = 1;
  setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
  return socket;
}

// MSG_NOSIGNAL turns a write to a closed peer into an error instead of a signal that would end the
// process. A partial send counts as failure.
bool SendAll(int socket, std::string_view bytes) {
  return send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL) == ssize_t(bytes.size());
}
}  // namespace

FaultyLine::FaultyLine(const std::string& server)
    : _listener(socket(AF_INET, SOCK_STREAM, 0)), _serverPort(std::stoi(server.substr(server.rfind(':') + 1))) {
  // Port 0 lets the system pick a free one, which getsockname then reads back.
  sockaddr_in address = Loopback(0);
  socklen_t size = sizeof address;
  if (bind(_listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(_listener, 64) != 0)
    throw std::runtime_error("no port");
  getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
  _address = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
  _thread = std::thread([this] { Run(); });
}

FaultyLine::~FaultyLine() {
  // The patience is shared by the whole process, so it must not outlast this line.
  Network::DeadServerSeconds = UsualPatience;
  _isStopping = true;
  _thread.join();
  close(_listener);
}

void FaultyLine::Spoil(std::string word, Fault fault) {
  // A hanging request is given up after two seconds, so that tests need not sit out the usual
  // time.
  Network::DeadServerSeconds = fault == Fault::Hang ? 2 : UsualPatience;
  std::lock_guard lock(_mutex);
  _word = std::move(word);
  _fault = fault;
}

void FaultyLine::Run() {
  std::list<Connection> connections;
  while (!_isStopping) {
    std::vector<pollfd> sources{{_listener, POLLIN, 0}};
    for (auto& each : connections) sources.insert(sources.end(), {{each.game, POLLIN, 0}, {each.server, POLLIN, 0}});
    // The timeout of 10 ms bounds how long the destructor waits for the loop to notice the stop.
    poll(sources.data(), sources.size(), 10);
    auto source = sources.begin() + 1;
    connections.remove_if([&](Connection& each) {
      // Connection n has entries 1 + 2n and 2 + 2n, in list order. Both are read before either is
      // used, or the iterator would fall out of step.
      const bool gameSpeaks = source++->revents, serverSpeaks = source++->revents;
      return (gameSpeaks && !PassOn(each, true)) || (serverSpeaks && !PassOn(each, false));
    });
    if (!sources[0].revents) continue;
    auto& added = connections.emplace_back(WithoutDelay(accept(_listener, nullptr, nullptr)),
                                           WithoutDelay(socket(AF_INET, SOCK_STREAM, 0)));
    const sockaddr_in server = Loopback(_serverPort);
    if (connect(added.server, reinterpret_cast<const sockaddr*>(&server), sizeof server) != 0) connections.pop_back();
  }
}

bool FaultyLine::PassOn(Connection& connection, bool fromGame) {
  char buffer[1 << 16];
  const ssize_t count = recv(fromGame ? connection.game : connection.server, buffer, sizeof buffer, 0);
  if (count <= 0) return false;
  const std::string_view bytes(buffer, size_t(count)), firstLine = bytes.substr(0, bytes.find("\r\n"));
  if (connection.hangs) return true;
  if (connection.losesAnswer && !fromGame) return false;
  std::unique_lock lock(_mutex);
  // Bytes that do not open a request, such as the rest of a body, pass unspoiled.
  if (!fromGame || _word.empty() || !firstLine.ends_with("HTTP/1.1") || !firstLine.contains(_word)) {
    lock.unlock();
    return SendAll(fromGame ? connection.server : connection.game, bytes);
  }
  ++_spoiled;
  if (_fault == Fault::LoseAnswer) {
    connection.losesAnswer = true;
    return SendAll(connection.server, bytes);
  }
  if (_fault == Fault::Rubbish)
    SendAll(connection.game, "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: 14\r\n\r\n<html>Welcome!");
  if (_fault == Fault::ServerDown)
    SendAll(connection.game, "HTTP/1.1 502 Bad Gateway\r\nConnection: close\r\nContent-Length: 0\r\n\r\n");
  // Only a hang keeps the connection; Cut, Rubbish and ServerDown end it here.
  return connection.hangs = _fault == Fault::Hang;
}
