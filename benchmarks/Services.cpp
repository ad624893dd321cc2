/*
 * Measures the game's server over real sockets on the local machine. The smaller tests run it in
 * this process and speak plain HTTP through Send, Read and Receive: event streams, writes, reads,
 * rankings and logins. The larger one forks the server into a process of its own, so that its
 * processor time and memory can be read apart, and loads it with 3000 players from several
 * threads. WithCrowdedServer lends such a server, already ranked, to other benchmarks.
 */
#include "services/Services.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <poll.h>
#include <sys/epoll.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "engine/core/Calendar.h"
#include "engine/core/Format.h"
#include "engine/data/Files.h"
#include "engine/net/HttpRequest.h"
#include "services/LeagueDraws.h"

namespace {
using Watch = std::chrono::steady_clock;
constexpr const char* key = "benchmark";

/// A server with nothing in it, and plain connections to it.
struct Server {
  // mkdtemp replaces the X's in this very string, so it must be declared before the services,
  // which take their folder from it; the destructor removes the same path.
  std::string folder = (std::filesystem::temp_directory_path() / "bench-XXXXXX").string();
  Services services{{.DataFolder = mkdtemp(folder.data()), .OperatorKey = key}};
  std::vector<int> sockets;

  ~Server() {
    // Sockets from Connect belong to the server, so callers don't close them.
    for (int socket : sockets) close(socket);
    std::filesystem::remove_all(folder);
  }

  int Connect() {
    // The port is what follows the last colon: an address that ends in ":8080" gives 8080.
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
  // Extra headers must each end with their own line break, since Content-Length follows directly.
  std::string text = std::string(method) + " /db/" + path + ".json?auth=" + key + " HTTP/1.1\r\nHost: x\r\n" + headers +
                     "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
  // The socket blocks, so one call takes the whole text unless the connection breaks. MSG_NOSIGNAL
  // makes that an error here instead of a signal that ends the process.
  if (send(socket, text.data(), text.size(), MSG_NOSIGNAL) != ssize_t(text.size())) throw std::runtime_error("cut off");
}

/// Reads what has come; true once it holds the text.
bool Read(int socket, std::string& received, std::string_view wanted) {
  char bytes[4096];
  // Takes one piece and waits if there is none. The wanted text may be split between two pieces,
  // so it is sought in all that has been gathered; clearing that between answers is up to the
  // caller.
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
    // Carries the index instead of the socket, so that the receiver can find its own data for it.
    epoll_event event{.events = EPOLLIN, .data = {.u64 = i}};
    epoll_ctl(events, EPOLL_CTL_ADD, sockets[i], &event);
  }
  for (bool isDone = false; !isDone;) {
    epoll_event ready[256];
    int count = epoll_wait(events, ready, 256, -1);
    // The rest of a batch is still read after one call has said that it's enough. What a call
    // leaves unread is reported again by the next wait, since epoll is level-triggered here.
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
  // Copied before the writer connects, so that the writer isn't among those waited for.
  std::vector<int> listeners = server.sockets;
  std::vector<std::string> received(count);
  // Each stream begins with the empty state of the chat. Waiting for it makes sure that all listen
  // before the first line is written.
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
    // The writer's own answer repeats the line; it's taken off the socket outside the time, before
    // the next round.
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
    // The value keeps its 13 digits: a client's first is 1700000010000, and 40,000 writes can't
    // carry the last five digits past 99,999.
    Send(server.sockets[i], "PUT", "1/offline/" + std::to_string(i), "17000000" + std::to_string(10000 + counts[i]++));
  };
  for (size_t i = 0; i < clients; ++i) server.Connect();
  auto start = Watch::now();
  // One write for each client starts the load. From then on a client writes again as soon as it's
  // answered, so about 200 writes are under way at any time.
  for (size_t i = 0; i < clients; ++i) write(i);
  size_t done = 0;
  ReadAll(server.sockets, [&](size_t i) {
    // The blank line before the digits ties the match to the start of the body, which repeats the
    // number written.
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
    // Without this the name from the answer before would end the wait at once.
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
  // The length is looked for in the whole text but counts only if it stands in the head; without
  // one the body is taken as empty. With a head of 120 bytes and "Content-Length: 42", whose name
  // takes 16 characters, the answer is complete at 162.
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
      // The factor shares no divisor with the prime 10,007, so no two of the 10,000 players tie.
      // Player 7 has 5398 in round 0 and 6375 in round 1. In the ranking across servers the names
      // carry the server's number.
      rows.emplace_back(
          Format(place.starts_with('u') ? "player{0}_1" : "player{0}", player),
          JsonValue::Members{{"Nick", "Ann"}, {"Score", (player * 7919 + round * 977) % 10'007}, {"Season", 1}});
    }
    Send(socket, "PATCH", place, JsonValue(std::move(rows)).Write());
    // Waits for the answer, so that the writes don't overlap and the socket is clean for the next
    // request.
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
    // Twelve seconds of small reads therefore take in at least one ranking. A read that has to
    // wait for it shows up as the longest.
    for (auto start = Watch::now(); SecondsSince(start) < 12;) {  // rankings are made every 10 s
      const auto asked = Watch::now();
      Send(socket, "GET", "1/ranked_defence/player7");
      Receive(socket);
      longest = std::max(longest, SecondsSince(asked));
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
  // The rank in the output shows that rankings were really made meanwhile.
  Send(socket, "GET", "1/ranked_defence/player7/Rank");
  std::printf("%.1f ms; one of them has rank %s\n", longest * 1000, Receive(socket).c_str());
}

void BenchLogins() {
  Server server;
  const int socket = server.Connect();
  WriteScores(socket, 0);
  const std::string late = JsonValue::Read(Files::Read("tests/tools/players/LatePlayer.json").value()).Write();
  std::vector<std::string> tokens;
  // Each account needs its token before it can create a player, and its id before the save can be
  // put in its place.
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
  // The 50 accounts take turns, 20 logins each, one after another on a single connection. Post
  // returns the body alone, so the size leaves out the heads.
  for (int i = 0; i < count; ++i)
    bytes += Post(socket, "/game/live_qv/login", tokens[i % tokens.size()], R"({"Common":{"Server":1}})").size();
  std::printf("%.0f a second, of %zu KB each\n", count / SecondsSince(start), bytes / count / 1000);
}

namespace {
/// A server in a process of its own, as in play: beside a stepped calendar it would do all that is due within one
/// frame.
class ServerProcess {
public:
  // The child sends its address only after the preparation, and the constructor waits for it, so
  // whoever holds the object has a server that is ready. A fork copies just the calling thread, so
  // it belongs before the start of other threads.
  explicit ServerProcess(const std::function<void(Server&)>& prepare) {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0) throw std::runtime_error("no way to a server");
    _id = fork();
    if (_id == 0) {
      // If the child kept its copy of the parent's end, its read below would never see that end
      // close.
      close(ends[0]);
      {
        // Has a scope of its own, because _exit runs no destructors: the server must stop and
        // remove its folder before that.
        Server server;
        prepare(server);
        const std::string address = server.services.Address();
        char none;
        (void)!write(ends[1], address.data(), address.size());
        (void)!read(ends[1], &none, 1);  // until the other end closes
      }
      // Leaves without the exit handlers and output buffers copied from the parent, which would
      // otherwise run and print twice.
      _exit(0);
    }
    // With this end closed here, a child that dies early makes the read return 0 instead of
    // waiting forever.
    close(ends[1]);
    _end = ends[0];
    // Filled with zeros and read one byte short, so the text is always terminated.
    char address[100] = "";
    if (read(_end, address, sizeof address - 1) <= 0) throw std::runtime_error("no server");
    _address = address;
  }
  ~ServerProcess() {
    // Closing wakes the child from its read, and waitpid then stays until it has cleaned up and
    // gone.
    close(_end);
    waitpid(_id, nullptr, 0);
  }
  // A copy would close the same socket and wait for the same child a second time.
  ServerProcess(const ServerProcess&) = delete;

  const std::string& Address() const { return _address; }
  /// Of processor time.
  double Seconds() const {
    std::ifstream fields("/proc/" + std::to_string(_id) + "/stat");
    std::string skipped;
    // Skips 13 fields to reach the user and system time, the 14th and 15th, in clock ticks. This
    // counts on a program name without spaces. At 100 ticks a second, 1500 and 500 make 20
    // seconds.
    for (int i = 1; i < 14; ++i) fields >> skipped;
    double user = 0, system = 0;
    fields >> user >> system;
    return (user + system) / double(sysconf(_SC_CLK_TCK));
  }
  double Megabytes() const {
    std::ifstream fields("/proc/" + std::to_string(_id) + "/statm");
    double all = 0, resident = 0;
    // The second number is the resident memory in pages: 25,000 pages of 4096 bytes are 102.4 MB.
    fields >> all >> resident;
    return resident * double(sysconf(_SC_PAGESIZE)) / 1e6;
  }

private:
  pid_t _id = 0;
  int _end = -1;
  std::string _address;
};

int ConnectTo(const std::string& address) {
  sockaddr_in place{.sin_family = AF_INET,
                    .sin_port = htons(uint16_t(std::atoi(address.substr(address.rfind(':') + 1).c_str()))),
                    .sin_addr = {htonl(INADDR_LOOPBACK)},
                    .sin_zero = {}};
  const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
  if (connect(socket, reinterpret_cast<sockaddr*>(&place), sizeof place) != 0) throw std::runtime_error("no server");
  // The caller owns the socket and has to close it.
  return socket;
}

/// As a game connects: one stream for all to which it listens, and a connection for what it asks, which is closed when
/// it has nothing to ask for half a minute.
struct CrowdPlayer {
  std::string uid, token, openId, nick;
  int stream;
};

void Write(int socket, const std::string& method, const std::string& path, const std::string& token,
           const std::string& body) {
  // The silent form asks for an answer without the data, so that a whole save isn't sent back.
  const std::string text = method + " /db/" + path + ".json?print=silent&auth=" + token +
                           " HTTP/1.1\r\nHost: x\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
  // A save may not go out in one call, so what is left is sent until nothing remains.
  for (std::string_view rest = text; !rest.empty();) {
    const ssize_t sent = send(socket, rest.data(), rest.size(), MSG_NOSIGNAL);
    if (sent <= 0) throw std::runtime_error("cut off");
    rest.remove_prefix(size_t(sent));
  }
}

CrowdPlayer Join(const std::string& address, int number, const std::string& save) {
  CrowdPlayer player{
      .uid = "", .token = "", .openId = "", .nick = Format("Player{0}", number), .stream = ConnectTo(address)};
  const int questions = ConnectTo(address);
  const auto account = JsonValue::Read(Post(questions, "/auth/accounts:signUp", "", "{}"));
  // The steps build on each other: signing up gives the id and the token, creating the player
  // needs the token, and the save goes under the id.
  player.uid = account["localId"].ToString();
  player.token = account["idToken"].ToString();
  const auto created = JsonValue::Read(Post(questions, "/game/live_qv/create", player.token,
                                            R"({"Common":{"Server":1},"Nick":")" + player.nick + "\"}"));
  player.openId = created["SupportId"].ToString();
  Write(questions, "PUT", "1/userinfo/" + player.uid, player.token, save);
  Receive(questions);
  // The connection for questions ends here, while the stream stays open for as long as the player
  // is in use.
  close(questions);

  JsonValue::List places;
  for (const char* place : {"push/PLAYER", "push_all", "1/chat/Eng", "1/raid_notify", "account/PLAYER/chat_block",
                            "account/PLAYER/server_status", "1/gift/PLAYER", "1/gift_all", "1/device/PLAYER",
                            "1/doctor/PLAYER", "1/ranked_stage/PLAYER"}) {
    std::string path = place;
    if (const size_t at = path.find("PLAYER"); at != path.npos) path.replace(at, 6, player.uid);
    JsonValue::Members wish{{"path", path}};
    // Lists that grow, the pushes, the chat and the raid notices, are followed by their last three
    // entries. The other seven places are followed whole; "chat_block" has no slash after "chat"
    // and is one of them.
    if (path.starts_with("push") || path.contains("chat/") || path.ends_with("notify"))
      wish.insert(wish.end(), {{"orderBy", "\"$key\""}, {"limitToLast", "3"}});
    places.emplace_back(std::move(wish));
  }
  // One request names all the places as an escaped JSON list. Its answer isn't read here but left
  // for the thread that listens to all streams.
  const std::string text = "GET /db/.streams?auth=" + player.token + "&to=" + UrlEscape(JsonValue(places).Write()) +
                           " HTTP/1.1\r\nHost: x\r\nAccept: text/event-stream\r\n\r\n";
  (void)!send(player.stream, text.data(), text.size(), MSG_NOSIGNAL);
  return player;
}

double OneOf(std::vector<double>& times, double part) {
  std::ranges::sort(times);
  // Sorts the caller's list in place and needs at least one time in it. With 600 times, a part of
  // 0.99 takes index 593.
  return times[size_t(double(times.size() - 1) * part)];
}
}  // namespace

/// Late players, each of whom saves and sends a log every five minutes, and sets a score every minute. Somebody chats
/// every two seconds.
void BenchCrowdedServer() {
  constexpr int count = 3000;
  constexpr double seconds = 60;
  const std::string save = JsonValue::Read(Files::Read("tests/tools/players/LatePlayer.json").value()).Write();
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  // Thousands of streams need more open files than the usual limit. It's raised before the fork,
  // so the server's process inherits it.
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
  const ServerProcess server([](Server&) {});
  std::vector<CrowdPlayer> players;
  for (int i = 0; i < count; ++i) players.push_back(Join(server.Address(), i, save));

  std::atomic<bool> isOver = false;
  // Reads and drops whatever the streams bring, so that the server never has to hold it back for a
  // slow reader. The wait ends after 100 ms at the latest, to look whether all is over.
  std::jthread listening([&] {
    const int events = epoll_create1(0);
    for (auto& player : players) {
      epoll_event event{.events = EPOLLIN, .data = {.fd = player.stream}};
      epoll_ctl(events, EPOLL_CTL_ADD, player.stream, &event);
    }
    char bytes[1 << 16];
    epoll_event ready[256];
    while (!isOver) {
      const int number = epoll_wait(events, ready, 256, 100);
      for (int i = 0; i < number; ++i) (void)!recv(ready[i].data.fd, bytes, sizeof bytes, 0);
    }
    close(events);
  });
  // Starts a thread that acts at fixed times counted from its start, so a slow answer doesn't
  // shift those after it; an act that is late follows at once. Interval and act are copied, since
  // the thread outlives the call, while the players and the flag are shared.
  auto each = [&](double interval, const std::function<void(CrowdPlayer&, int)>& act) {
    return std::jthread([&, interval, act] {
      const auto start = Watch::now();
      for (int i = 0; !isOver; ++i) {
        std::this_thread::sleep_until(
            start + std::chrono::duration_cast<Watch::duration>(std::chrono::duration<double>(interval * i)));
        // 7919 shares no divisor with 3000, so 3000 acts reach each player once, in scattered
        // order: 0, 1919, 838 and so on.
        act(players[size_t(i) * 7919 % players.size()], i);
      }
    });
  };
  std::this_thread::sleep_for(std::chrono::seconds(15));  // the first rankings
  // Each list is filled by one thread and read after that thread has been joined, so neither needs
  // a lock.
  std::vector<double> saves, writes;
  // Joining and the first rankings lie before this, so they don't count as load.
  const double before = server.Seconds();
  {
    auto ask = [&](CrowdPlayer& player, const std::string& path, const std::string& body) {
      // A new connection for each question, so a save's time includes connecting.
      const int socket = ConnectTo(server.Address());
      Write(socket, "PUT", path, player.token, body);
      Receive(socket);
      close(socket);
    };
    // 3000 players at one save in 300 seconds make one every 0.1 s, about 600 in the minute;
    // scores come every 0.02 s.
    auto saving = each(300.0 / count, [&](CrowdPlayer& player, int) {
      const auto start = Watch::now();
      ask(player, "1/userinfo/" + player.uid, save);
      saves.push_back(SecondsSince(start) * 1000);
    });
    auto scoring = each(60.0 / count, [&](CrowdPlayer& player, int i) {
      ask(player, "1/user_stage_score/" + player.uid,
          R"({"Season":1,"HeroId":11,"Score":)" + player.nick.substr(6) + std::to_string(100'000 + i) + "}");
    });
    auto logging = each(300.0 / count, [&](CrowdPlayer& player, int i) {
      ask(player, Format("1/log_db/{0}/phone/{1}", player.uid, i), '"' + std::string(1500, 'x') + '"');
    });
    auto chatting = each(2, [&](CrowdPlayer& player, int) {
      const JsonValue line = JsonValue::Members{{"uid", player.openId}, {"nick", player.nick}, {"msg", "hello"}};
      ask(player, "1/chat/Eng/" + DatabaseHost::NewKey(), line.Write());
    });
    // Writes the same save to a plain file and flushes it, ten times a second, to show what the
    // disk alone takes under this load.
    auto writing = each(0.1, [&](CrowdPlayer&, int i) {
      const std::string name = (std::filesystem::temp_directory_path() / Format("bare-{0}", i)).string();
      const auto start = Watch::now();
      const int file = open(name.c_str(), O_WRONLY | O_CREAT, 0600);
      (void)!write(file, save.data(), save.size());
      fsync(file);
      writes.push_back(SecondsSince(start) * 1000);
      close(file);
      std::filesystem::remove(name);
    });
    std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
    // The threads notice this after their current sleep and act; the end of the block then joins
    // them, the one that chats after up to two seconds.
    isOver = true;
  }
  double load = 0;
  (void)!getloadavg(&load, 1);
  std::printf(
      "%.0f %% of a core, %.2f MB each; a save %.0f ms, 99 of 100 within %.0f; a bare write %.0f, 99 of 100 within "
      "%.0f; "
      "load %.0f\n",
      (server.Seconds() - before) / seconds * 100, server.Megabytes() / count, OneOf(saves, 0.5), OneOf(saves, 0.99),
      OneOf(writes, 0.5), OneOf(writes, 0.99), load);
  for (auto& player : players) close(player.stream);
}

void WithCrowdedServer(const std::function<void(const std::string& address)>& use) {
  // Runs in the server's process, and the constructor waits for it, so the rankings are there
  // before use is called. The server stops when use returns.
  const ServerProcess server([](Server& crowded) {
    WriteScores(crowded.Connect(), 0);
    std::this_thread::sleep_for(std::chrono::seconds(12));  // rankings are made every 10 s
  });
  use(server.Address());
}
