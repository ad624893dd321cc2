#include "services/Services.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <poll.h>
#include <sys/epoll.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "engine/core/Calendar.h"
#include "engine/data/Files.h"
#include "services/LeagueDraws.h"

namespace {
using Watch = std::chrono::steady_clock;
constexpr const char* key = "benchmark";

/// A server with nothing in it, and plain connections to it.
struct Server {
  std::string folder = (std::filesystem::temp_directory_path() / "bench-XXXXXX").string();
  Services services{{.DataFolder = mkdtemp(folder.data()), .OperatorKey = key}};
  std::vector<int> sockets;

  ~Server() {
    for (int socket : sockets) close(socket);
    std::filesystem::remove_all(folder);
  }

  int Connect() {
    int port = std::atoi(services.Address().substr(services.Address().rfind(':') + 1).c_str());
    sockaddr_in address{
        .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    int socket = ::socket(AF_INET, SOCK_STREAM, 0);
    if (connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0)
      throw std::runtime_error("no server");
    return sockets.emplace_back(socket);
  }
};

void Send(int socket, const char* method, const std::string& path, const std::string& body = "",
          const char* headers = "") {
  std::string text = std::string(method) + " /db/" + path + ".json?auth=" + key + " HTTP/1.1\r\nHost: x\r\n" + headers +
                     "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
  if (send(socket, text.data(), text.size(), MSG_NOSIGNAL) != ssize_t(text.size())) throw std::runtime_error("cut off");
}

/// Reads what has come; true once it holds the text.
bool Read(int socket, std::string& received, std::string_view wanted) {
  char bytes[4096];
  ssize_t count = recv(socket, bytes, sizeof bytes, 0);
  if (count <= 0) throw std::runtime_error("cut off");
  received.append(bytes, size_t(count));
  return received.contains(wanted);
}

/// Calls for each socket that has something to read, until the function says that it's enough.
template <class Receive>
void ReadAll(const std::vector<int>& sockets, Receive receive) {
  int events = epoll_create1(0);
  for (size_t i = 0; i < sockets.size(); ++i) {
    epoll_event event{.events = EPOLLIN, .data = {.u64 = i}};
    epoll_ctl(events, EPOLL_CTL_ADD, sockets[i], &event);
  }
  for (bool isDone = false; !isDone;) {
    epoll_event ready[256];
    int count = epoll_wait(events, ready, 256, -1);
    for (int i = 0; i < count; ++i) isDone |= receive(size_t(ready[i].data.u64));
  }
  close(events);
}

double SecondsSince(Watch::time_point start) { return std::chrono::duration<double>(Watch::now() - start).count(); }
}  // namespace

void BenchListeners() {
  constexpr size_t count = 1000;
  Server server;
  for (size_t i = 0; i < count; ++i) Send(server.Connect(), "GET", "1/chat/Eng", "", "Accept: text/event-stream\r\n");
  std::vector<int> listeners = server.sockets;
  std::vector<std::string> received(count);
  for (size_t i = 0; i < count; ++i) {
    while (!Read(listeners[i], received[i], "\"data\":null}\n\n")) {
    }
  }

  int writer = server.Connect();
  std::vector<double> times;
  for (int round = 0; round < 20; ++round) {
    std::string text = "line " + std::to_string(round) + ".";
    for (auto& stream : received) stream.clear();
    auto start = Watch::now();
    Send(writer, "PUT", "1/chat/Eng/" + std::to_string(round), "{\"msg\":\"" + text + "\"}");
    size_t reached = 0;
    ReadAll(listeners, [&](size_t i) {
      reached += Read(listeners[i], received[i], text);
      return reached == count;
    });
    times.push_back(SecondsSince(start) * 1000);
    std::string answer;
    while (!Read(writer, answer, text)) {
    }
  }
  std::ranges::sort(times);
  std::printf("%.1f ms until the last one has it, %.1f ms at worst\n", times[times.size() / 2], times.back());
}

void BenchWrites() {
  constexpr size_t clients = 200, writes = 40'000;
  Server server;
  std::vector<std::string> received(clients);
  std::vector<int> counts(clients);
  auto write = [&](size_t i) {
    Send(server.sockets[i], "PUT", "1/offline/" + std::to_string(i), "17000000" + std::to_string(10000 + counts[i]++));
  };
  for (size_t i = 0; i < clients; ++i) server.Connect();
  auto start = Watch::now();
  for (size_t i = 0; i < clients; ++i) write(i);
  size_t done = 0;
  ReadAll(server.sockets, [&](size_t i) {
    if (!Read(server.sockets[i], received[i], "\r\n\r\n17000000")) return false;
    received[i].clear();
    write(i);
    return ++done >= writes;
  });
  std::printf("%.0f a second\n", double(writes) / SecondsSince(start));
}

void BenchReads() {
  constexpr int count = 5000;
  Server server;
  int socket = server.Connect();
  std::string answer;
  Send(socket, "PUT", "1/userinfo/x", R"({"UserData":{"Level":7,"Nickname":"Ann"}})");
  while (!Read(socket, answer, "Ann")) {
  }
  auto start = Watch::now();
  for (int i = 0; i < count; ++i) {
    answer.clear();
    Send(socket, "GET", "1/userinfo/x");
    while (!Read(socket, answer, "Ann")) {
    }
  }
  std::printf("%.3f ms\n", SecondsSince(start) * 1000 / count);
}

namespace {
/// Waits for the whole answer to what was sent last.
std::string Receive(int socket) {
  std::string answer;
  while (!Read(socket, answer, "\r\n\r\n")) {
  }
  const size_t head = answer.find("\r\n\r\n") + 4, length = answer.find("Content-Length: ");
  const size_t size = head + (length < head ? std::strtoul(&answer[length + 16], nullptr, 10) : 0);
  while (answer.size() < size) Read(socket, answer, "");
  return answer.substr(head);
}

std::string Post(int socket, const std::string& path, const std::string& token, const std::string& body) {
  const std::string text =
      Format("POST {0} HTTP/1.1\r\nHost: x\r\nAuthorization: Bearer {1}\r\nContent-Length: {2}\r\n\r\n", path, token,
             int64_t(body.size())) +
      body;
  send(socket, text.data(), text.size(), MSG_NOSIGNAL);
  return Receive(socket);
}

/// Scores in all rankings, in a new order for each round.
void WriteScores(int socket, int round) {
  const std::string league = "pvp_score/" + LeagueDraws::WeekOf(Calendar::UnixSeconds()).ToText();
  for (const std::string& place :
       std::vector<std::string>{"1/user_stage_score", "1/user_defence_score", "1/user_nodieboss_score",
                                "union/user_nodieboss_score", "1/" + league}) {
    JsonValue::Members rows;
    for (int64_t player = 0; player < 10'000; ++player) {
      rows.emplace_back(
          Format(place.starts_with('u') ? "player{0}_1" : "player{0}", player),
          JsonValue::Members{{"Nick", "Ann"}, {"Score", (player * 7919 + round * 977) % 10'007}, {"Season", 1}});
    }
    Send(socket, "PATCH", place, JsonValue(std::move(rows)).Write());
    Receive(socket);
  }
}
}  // namespace

void BenchRankingWait() {
  Server server;
  const int socket = server.Connect();
  double longest = 0;
  for (int round = 0; round < 2; ++round) {
    WriteScores(socket, round);
    std::this_thread::sleep_for(std::chrono::milliseconds(500));  // the writer's own rest is no wait for a ranking
    for (auto start = Watch::now(); SecondsSince(start) < 12;) {  // rankings are made every 10 s
      const auto asked = Watch::now();
      Send(socket, "GET", "1/ranked_defence/player7");
      Receive(socket);
      longest = std::max(longest, SecondsSince(asked));
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
  Send(socket, "GET", "1/ranked_defence/player7/Rank");
  std::printf("%.1f ms; one of them has rank %s\n", longest * 1000, Receive(socket).c_str());
}

void BenchLogins() {
  Server server;
  const int socket = server.Connect();
  WriteScores(socket, 0);
  const std::string late = JsonValue::Read(Files::Read("tests/tools/players/LatePlayer.json").value()).Write();
  std::vector<std::string> tokens;
  for (int i = 0; i < 50; ++i) {
    const auto account = JsonValue::Read(Post(socket, "/auth/accounts:signUp", "", "{}"));
    tokens.push_back(account["idToken"].ToString());
    Post(socket, "/game/live_qv/create", tokens.back(),
         R"({"Common":{"Server":1},"Nick":"Ann)" + std::to_string(i) + "\"}");
    Send(socket, "PUT", "1/userinfo/" + account["localId"].ToString(), late);
    Receive(socket);
  }
  constexpr int count = 1000;
  size_t bytes = 0;
  const auto start = Watch::now();
  for (int i = 0; i < count; ++i)
    bytes += Post(socket, "/game/live_qv/login", tokens[i % tokens.size()], R"({"Common":{"Server":1}})").size();
  std::printf("%.0f a second, of %zu KB each\n", count / SecondsSince(start), bytes / count / 1000);
}

/// In a process of its own, as in play: beside a stepped calendar it would rank everybody within one frame.
void WithCrowdedServer(const std::function<void(const std::string& address)>& use) {
  int ends[2];
  if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0) throw std::runtime_error("no way to a server");
  const pid_t host = fork();
  if (host == 0) {
    close(ends[0]);
    {
      Server server;
      WriteScores(server.Connect(), 0);
      std::this_thread::sleep_for(std::chrono::seconds(12));  // rankings are made every 10 s
      const std::string address = server.services.Address();
      char none;
      (void)!write(ends[1], address.data(), address.size());
      (void)!read(ends[1], &none, 1);  // until the other end closes
    }
    _exit(0);
  }
  close(ends[1]);
  char address[100] = "";
  if (read(ends[0], address, sizeof address - 1) <= 0) throw std::runtime_error("no server");
  use(address);
  close(ends[0]);
  waitpid(host, nullptr, 0);
}
