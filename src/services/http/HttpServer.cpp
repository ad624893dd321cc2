/*
 * Serves HTTP with libmicrohttpd on one thread, which polls, runs jobs and timers, gives clients
 * their turns and lets the library work. The library calls `HttpCallbacks`: a connection becomes a
 * `Visitor`, each request on it an `HttpExchange`, and a complete request goes through `_turns` to
 * the handler. Without an answer the connection is suspended until one comes. Other threads reach
 * in only through `Post`, `CatchUp` and `Stop`, which leave something under `_mutex` and wake the
 * poll by `_wake`. Once a second, slow visitors and homes that hold too much memory are cut.
 */
#include "services/http/HttpServer.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <microhttpd.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <cstring>
#include <system_error>

#include "engine/core/Calendar.h"
#include "engine/core/Log.h"
#include "services/http/Homes.h"

using SocketClock = std::chrono::steady_clock;

/// A client's connection, which serves one exchange after the other.
struct HttpServer::Visitor {
  int socket;
  // `home` is computed from `peer`, which therefore has to stand before it. An empty peer is this
  // machine or a proxy, whose connections aren't counted.
  std::string peer, home = Homes::HomeOf(peer);
  SocketClock::time_point since = SocketClock::now();  ///< When it came, or when its last exchange began or was over.
  // Null between two requests; the exchange itself belongs to the library's context.
  HttpExchange* exchange = nullptr;
  // The connection is shut down, but the library may still call for it; `Access` then refuses.
  bool isCut = false;
};

namespace {
constexpr size_t LargeBytes = 32 << 10;       // smaller exchanges are bounded by the number of connections
constexpr size_t StreamsARound = 16;          // that are told something, while others ask: half a millisecond
constexpr int MostRuns = 50;                  // of the library in a row
constexpr size_t ConnectionBytes = 12 << 10;  // each takes this much, also an idle stream; a request's head has to fit

[[noreturn]] void Fail(int error, const std::string& what) {
  throw std::system_error(error, std::generic_category(), what);
}

int Listen(const std::string& address, uint16_t port) {
  addrinfo hints{.ai_flags = AI_PASSIVE | AI_NUMERICSERV, .ai_socktype = SOCK_STREAM}, *found = nullptr;
  if (getaddrinfo(address.c_str(), std::to_string(port).c_str(), &hints, &found) != 0 || !found) {
    Fail(EADDRNOTAVAIL, "no such address: " + address);
  }
  int socket = ::socket(found->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  int yes = 1;
  // Lets a restarted server take the port while old connections on it are still fading out.
  setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  bool works = socket >= 0 && bind(socket, found->ai_addr, found->ai_addrlen) == 0 && listen(socket, 4096) == 0;
  // Kept at once, as the calls below may overwrite `errno`.
  int error = errno;
  freeaddrinfo(found);
  if (works) return socket;
  if (socket >= 0) close(socket);
  Fail(error, "port " + std::to_string(port) + " of " + address + " can't be used");
}

// Asks the socket itself: for port 0 the system has chosen one.
uint16_t PortOf(int socket) {
  sockaddr_storage address{};
  socklen_t size = sizeof address;
  char port[8] = "0";
  getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
  getnameinfo(reinterpret_cast<sockaddr*>(&address), size, nullptr, 0, port, sizeof port, NI_NUMERICSERV);
  return uint16_t(std::atoi(port));
}

/// Empty for this machine, and for a proxy.
std::string PeerOf(int socket, const std::vector<std::string>& proxies) {
  sockaddr_storage address{};
  socklen_t size = sizeof address;
  char text[NI_MAXHOST] = "";
  getpeername(socket, reinterpret_cast<sockaddr*>(&address), &size);
  getnameinfo(reinterpret_cast<sockaddr*>(&address), size, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
  std::string peer = text;
  // A socket for both protocols shows IPv4 clients as mapped IPv6 addresses. Without the prefix
  // they compare equal to the plain form in `proxies`.
  if (constexpr std::string_view mapped = "::ffff:"; peer.starts_with(mapped)) peer.erase(0, mapped.size());
  const bool isPassedOn = peer == "127.0.0.1" || peer == "::1" || std::ranges::count(proxies, peer) > 0;
  return isPassedOn ? "" : Homes::CustomerOf(peer);
}

/// Each open stream is a file to the system, which gives a process few of them unless it asks for more. Some are left
/// for true files.
size_t MostConnections() {
  rlimit limit{};
  if (getrlimit(RLIMIT_NOFILE, &limit) != 0) return 500;
  // A process may raise its own soft limit up to the hard one. 1,024 files then leave 960
  // connections; the lower bound of 128 leaves 64.
  rlimit more{limit.rlim_max, limit.rlim_max};
  if (setrlimit(RLIMIT_NOFILE, &more) == 0) limit = more;
  return std::max<rlim_t>(limit.rlim_cur, 128) - 64;
}

/// Whether a byte has come within this time. The library tells of a request only when its first line is whole.
bool HasSent(int socket, SocketClock::duration time) {
  tcp_info state{};
  socklen_t size = sizeof state;
  return getsockopt(socket, IPPROTO_TCP, TCP_INFO, &state, &size) == 0 &&
         std::chrono::milliseconds(state.tcpi_last_data_recv) < time;
}

std::string Lower(std::string_view text) {
  std::string lower(text);
  std::ranges::transform(lower, lower.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  return lower;
}
}  // namespace

/// What the HTTP library calls; its pointers are an `HttpServer` and a shared `HttpExchange`.
struct HttpCallbacks {
  using Shared = std::shared_ptr<HttpExchange>;

  // The visitor that `Connected` has stored for this connection. It lives until the connection is
  // closed, so longer than any exchange on it.
  static HttpServer::Visitor& VisitorOf(MHD_Connection* connection) {
    auto* info = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_SOCKET_CONTEXT);
    return *static_cast<HttpServer::Visitor*>(info->socket_context);
  }

  // The library calls this when a connection begins and again when it ends. In between,
  // `_visitors` and the other sets hold plain pointers to the visitor that is made here.
  static void Connected(void* server, MHD_Connection* connection, void** context, MHD_ConnectionNotificationCode code) {
    auto& self = *static_cast<HttpServer*>(server);
    if (code == MHD_CONNECTION_NOTIFY_STARTED) {
      const int socket = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
      auto* visitor = new HttpServer::Visitor{.socket = socket, .peer = PeerOf(socket, self._limits.Proxies)};
      *context = *self._visitors.insert(visitor).first;
      // From the first moment on, so that somebody who connects and says nothing is cut in time,
      // too.
      self._asking.insert(visitor);
      // One above the limit has been counted as well, and is counted out when the library notices
      // the shutdown and reports the end.
      if (!self.CountIn(*visitor)) shutdown(socket, SHUT_RDWR);
    } else {
      auto* visitor = static_cast<HttpServer::Visitor*>(*context);
      self.CountOut(*visitor);
      // No set may keep the pointer beyond the `delete`.
      for (auto* visitors : {&self._visitors, &self._asking, &self._hoarding}) visitors->erase(visitor);
      delete visitor;
    }
  }

  // Called as soon as the request's first line is there, with the address still escaped. What it
  // returns becomes the context of `Access` and `Completed`; the latter deletes it.
  static void* Begun(void* server, const char* address, MHD_Connection* connection) {
    auto exchange = std::make_shared<HttpExchange>(*static_cast<HttpServer*>(server));
    exchange->_address = address;
    exchange->_connection = connection;
    auto& visitor = VisitorOf(connection);
    visitor.exchange = exchange.get();
    // The time allowed for a request starts anew with each one, however long the connection has
    // been open.
    visitor.since = SocketClock::now();
    return new Shared(std::move(exchange));
  }

  static void Completed(void* self, MHD_Connection* connection, void** context, MHD_RequestTerminationCode) {
    // Takes over what `Begun` has made. Others, such as a handler that answers later, may hold the
    // exchange longer.
    std::unique_ptr<Shared> exchange(static_cast<Shared*>(std::exchange(*context, nullptr)));
    if (!exchange) return;
    auto& server = *static_cast<HttpServer*>(self);
    auto& visitor = VisitorOf(connection);
    visitor.exchange = nullptr;
    visitor.since = SocketClock::now();
    // An idle connection counts as asking again, so it is closed if no further request comes in
    // time.
    server._asking.insert(&visitor);
    // `CutHoarders` relies on each visitor in `_hoarding` having an exchange.
    server._hoarding.erase(&visitor);
    (*exchange)->_connection = nullptr;
    // Comes after the connection is set to null, so that whatever `closed` sends or closes has no
    // effect. The exchange of the pointer makes sure that it is called once.
    if (auto closed = std::exchange((*exchange)->_closed, nullptr)) closed();
  }

  static MHD_Result AddHeader(void* headers, MHD_ValueKind, const char* name, const char* value) {
    (*static_cast<decltype(HttpCall::Headers)*>(headers))[Lower(name)] = value ? value : "";
    return MHD_YES;
  }

  /// Called when the head of a request is there, for each piece of its body, at its end, and after each suspension.
  static MHD_Result Access(void* self, MHD_Connection* connection, const char*, const char* method, const char*,
                           const char* data, size_t* size, void** context) {
    auto& server = *static_cast<HttpServer*>(self);
    // A share of its own keeps the exchange alive throughout this call.
    Shared exchange = *static_cast<Shared*>(*context);
    if (VisitorOf(connection).isCut) return MHD_NO;
    if (!exchange->_isBegun) return Begin(server, *exchange, method);

    if (*size > 0) {
      auto& body = exchange->_call.Body;
      // Once too large, always too large: the emptied body would otherwise begin to grow again.
      exchange->_isTooLarge |= body.size() + *size > server._limits.Body;
      // `swap` gives the memory back at once. The rest of the body is still received, and dropped,
      // before the 413 is sent.
      exchange->_isTooLarge ? std::string().swap(body) : (void)body.append(data, *size);
      server.Grow(*exchange, *size);
      *size = 0;
      return MHD_YES;
    }
    if (exchange->_isTooLarge) exchange->Answer(HttpAnswer::Error(413, "The body is too large."));

    if (!exchange->_answer && !exchange->_isHandled) {
      // After each suspension the library calls here again; without this mark the handler would
      // get the request twice.
      exchange->_isHandled = true;
      // The request is whole. How long its answer takes is no fault of the client, so the time
      // limit ends here.
      server._asking.erase(&VisitorOf(connection));
      // Runs the handler now, or in a later round if the client still owes rest. Until then the
      // job keeps the exchange alive.
      server._turns.Do(exchange->_call.Sender(), [&server, exchange] { server.Handle(exchange); });
    }
    if (exchange->_answer) return Respond(*exchange);
    // Nobody has answered yet. `Answer` and `OpenStream` resume the connection, and the library
    // comes back here to find `_answer` set.
    exchange->Suspend();
    return MHD_YES;
  }

  // Looks at the head alone, and refuses what can be refused before the body is received.
  static MHD_Result Begin(HttpServer& server, HttpExchange& exchange, const char* method) {
    exchange._isBegun = true;
    auto call = HttpCall::Of(method, exchange._address);
    if (!call) {
      exchange.Answer(HttpAnswer::Error(400, "Invalid address."));
      return Respond(exchange);
    }
    exchange._call = std::move(*call);
    MHD_get_connection_values(exchange._connection, MHD_HEADER_KIND, AddHeader, &exchange._call.Headers);
    auto& forwarded = exchange._call.Header("x-forwarded-for");  // the proxy's own word comes last
    auto& peer = VisitorOf(exchange._connection).peer;
    // The header is believed only where the connection itself comes from this machine or a known
    // proxy. Of "a, b" this takes "b"; without a comma `npos + 1` is 0, which takes the whole
    // text.
    exchange._call.Peer = peer.empty() ? Homes::CustomerOf(forwarded.substr(forwarded.find_last_of(", ") + 1)) : peer;

    auto& length = exchange._call.Header("content-length");
    size_t announced = 0;
    // A length that is missing or can't be read counts as 0. `Access` adds up the true bytes in
    // any case.
    std::from_chars(length.data(), length.data() + length.size(), announced);
    if (announced <= server._limits.Body) return MHD_YES;
    exchange.Answer(HttpAnswer::Error(413, "The body is too large."));
    return Respond(exchange);
  }

  static MHD_Response* CreateResponse(HttpExchange& exchange, HttpAnswer& answer) {
    // The library gets a plain pointer, as the request's context holds the exchange until
    // `Completed`.
    if (exchange._isStream) return MHD_create_response_from_callback(MHD_SIZE_UNKNOWN, 1024, Read, &exchange, nullptr);
    if (!answer.File.empty()) {
      int file = open(answer.File.c_str(), O_RDONLY | O_CLOEXEC);
      struct stat state{};
      // A directory can be opened for reading as well, so the kind is checked.
      if (file >= 0 && fstat(file, &state) == 0 && S_ISREG(state.st_mode)) {
        // The response now owns the file and closes it.
        return MHD_create_response_from_fd64(uint64_t(state.st_size), file);
      }
      if (file >= 0) close(file);
      // Replaces the answer as a whole. `Respond` reads status and headers from it only after this
      // call, so the client sees the 404.
      answer = HttpAnswer::Error(404, "No such file");
    }
    // The library sends from this memory without a copy, and calls `free` when it is done. The
    // answer's own text is empty from here on, which is why the exchange keeps `_answerSize`
    // apart.
    auto* body = new std::string(std::move(answer.Body));
    auto free = [](void* text) { delete static_cast<std::string*>(text); };
    auto* response = MHD_create_response_from_buffer_with_free_callback_cls(body->size(), body->data(), free, body);
    if (!response) delete body;
    return response;
  }

  static MHD_Result Respond(HttpExchange& exchange) {
    auto& answer = *exchange._answer;
    // Also for answers that `Begin` gives, which the handler must not see.
    exchange._isHandled = true;
    exchange._server._asking.erase(&VisitorOf(exchange._connection));
    auto* response = CreateResponse(exchange, answer);
    if (!response) return MHD_NO;
    // 204 means that there is no content, so it has no type either.
    if (answer.Status != 204) MHD_add_response_header(response, "Content-Type", answer.ContentType.c_str());
    std::string date = Calendar::UtcNow().ToText("ddd, dd MMM yyyy HH:mm:ss") + " GMT";
    MHD_add_response_header(response, "Date", date.c_str());
    for (auto& [name, value] : answer.Headers) MHD_add_response_header(response, name.c_str(), value.c_str());
    auto result = MHD_queue_response(exchange._connection, unsigned(answer.Status), response);
    // Gives up only our own reference; the queued response keeps another.
    MHD_destroy_response(response);
    return result;
  }

  /// Hands out what a stream has to say, or puts it to sleep until there is more.
  static ssize_t Read(void* context, uint64_t, char* buffer, size_t size) {
    auto& exchange = *static_cast<HttpExchange*>(context);
    auto& waiting = exchange._waiting;
    if (waiting.empty()) {
      // Asked only when nothing waits, so whatever was sent before `CloseStream` still goes out.
      if (exchange._isEnding) return MHD_CONTENT_READER_END_OF_STREAM;
      // With 0 alone the library would ask again and again. `Send` lists the stream in `_woken`,
      // and `Resume` lets it go on.
      exchange.Suspend();
      return 0;
    }
    size_t count = 0;
    // Fills the buffer from as many texts as fit. With 1,024 bytes of room a text of 1,500 goes
    // out as 1,024 and, in the next call, 476, followed by the beginning of the next text.
    while (count < size && !waiting.empty()) {
      auto part = std::string_view(*waiting.front()).substr(exchange._sent, size - count);
      std::memcpy(buffer + count, part.data(), part.size());
      count += part.size();
      exchange._sent += part.size();
      if (exchange._sent < waiting.front()->size()) break;
      // A text counts as waiting with its full size until its last byte is out.
      exchange._waitingSize -= waiting.front()->size();
      exchange._sent = 0;
      waiting.pop_front();
    }
    return ssize_t(count);
  }
};

HttpServer::HttpServer(const std::string& address, uint16_t port, Limits limits)
    : _limits(limits),
      _socket(Listen(address, port)),
      _wake(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)),
      _port(PortOf(_socket)) {
  _limits.AllConnections = std::min(_limits.AllConnections, MostConnections());
  Every(std::chrono::seconds(1), [this] {
    CutSlowVisitors();
    CutHoarders();
  });
}

HttpServer::~HttpServer() {
  Stop();
  // A daemon closes the listening socket itself when it is stopped.
  if (!_daemon) close(_socket);
  close(_wake);
}

void HttpServer::Start(Handler handler) {
  _handler = std::move(handler);
  // No flag asks for threads of the library's own, so it works only while `Run` calls it. All
  // callbacks therefore come on the server's thread, and share its state without a lock.
  _daemon = MHD_start_daemon(MHD_USE_EPOLL | MHD_ALLOW_SUSPEND_RESUME, 0, nullptr, nullptr, HttpCallbacks::Access, this,
                             MHD_OPTION_LISTEN_SOCKET, _socket, MHD_OPTION_CONNECTION_LIMIT,
                             unsigned(_limits.AllConnections), MHD_OPTION_CONNECTION_TIMEOUT, 60u,
                             MHD_OPTION_CONNECTION_MEMORY_LIMIT, ConnectionBytes, MHD_OPTION_URI_LOG_CALLBACK,
                             HttpCallbacks::Begun, this, MHD_OPTION_NOTIFY_CONNECTION, HttpCallbacks::Connected, this,
                             MHD_OPTION_NOTIFY_COMPLETED, HttpCallbacks::Completed, this, MHD_OPTION_END);
  if (!_daemon) Fail(EIO, "the HTTP server can't start");
  _thread = std::thread([this] { Run(); });
}

void HttpServer::Stop() {
  // Never started, or already stopped: a second call does nothing. It has to come from another
  // thread, as none can join itself.
  if (!_thread.joinable()) return;
  {
    std::lock_guard lock(_mutex);
    _isStopping = true;
  }
  eventfd_write(_wake, 1);
  _thread.join();
}

void HttpServer::Post(std::function<void()> job) {
  {
    std::lock_guard lock(_mutex);
    // Jobs are refused from here on. Those that came before are still run: `Run` sees the flag
    // under the same lock, and takes the jobs after that in its last round.
    if (_isStopping) return;
    _jobs.push_back(std::move(job));
  }
  eventfd_write(_wake, 1);
}

// The first run comes after one interval. `_timers` has no lock, so this belongs before `Start` or
// on the server's thread.
void HttpServer::Every(std::chrono::seconds interval, std::function<void()> job) {
  _timers.push_back({interval, std::move(job), Calendar::SteadyThroughSleep() + interval});
}

// Blocks until the server has done a whole round that began after this call, with everything that
// streams had to say. On the server's own thread it would wait for itself.
void HttpServer::CatchUp() {
  std::future<void> done;
  {
    std::lock_guard lock(_mutex);
    // Nobody would fulfil the promise any more, or not yet. One added before the flag is set is
    // fulfilled in the last round.
    if (_isStopping || !_daemon) return;
    done = _catchUps.emplace_back().get_future();
  }
  eventfd_write(_wake, 1);
  done.wait();
}

void HttpServer::Run() {
  int events = MHD_get_daemon_info(_daemon, MHD_DAEMON_INFO_EPOLL_FD)->epoll_fd;
  for (bool isStopping = false; !isStopping;) {
    MHD_UNSIGNED_LONG_LONG wait = 0;
    // The library has nothing planned. A second at most is slept anyway, for the sake of the
    // timers.
    if (MHD_get_timeout(_daemon, &wait) != MHD_YES) wait = 1000;
    // A client's turn comes with time, not with an event that could end the poll.
    if (_turns.IsAnyoneWaiting()) wait = std::min<MHD_UNSIGNED_LONG_LONG>(wait, 1);
    // Some streams were left over from the round before.
    if (!_woken.empty()) wait = 0;
    pollfd sources[] = {{events, POLLIN, 0}, {_wake, POLLIN, 0}};
    poll(sources, 2, int(std::min<MHD_UNSIGNED_LONG_LONG>(wait, 1000)));
    eventfd_t count;
    // Sets the counter back to zero; otherwise each later poll would return at once. It doesn't
    // block when nobody has written.
    eventfd_read(_wake, &count);
    std::vector<std::promise<void>> catchUps;
    {
      std::lock_guard lock(_mutex);
      // Taken under the same lock as `_isStopping`, so none is left behind when the loop ends.
      catchUps.swap(_catchUps);
      isStopping = _isStopping;
    }
    // A stepped calendar says itself when its timers run, so that they run at the same frame each time.
    RunJobs(!Calendar::IsStepped() || !catchUps.empty());
    _turns.DoDue();  // right before the library runs: nothing else would wake it to send the answers
    // Only a few streams a round, so that news for thousands of them doesn't hold up new requests.
    // A catch-up wants them all.
    ResumeStreams(catchUps.empty() ? StreamsARound : SIZE_MAX);
    MHD_run(_daemon);
    // What has come goes first: a save takes thirty runs, between each of which other work would keep it waiting.
    for (int run = 0; run < MostRuns && MHD_get_timeout(_daemon, &wait) == MHD_YES && wait == 0; ++run) {
      if (_isHoarding) CutHoarders();
      MHD_run(_daemon);
    }
    if (_isHoarding) CutHoarders();
    if (!catchUps.empty()) {  // what the first round had to say goes out in the second
      ResumeStreams(SIZE_MAX);
      MHD_run(_daemon);
    }
    for (auto& catchUp : catchUps) catchUp.set_value();
  }
  // The library must not be stopped while connections are suspended. This resumes them all, also
  // those that wait for a plain answer.
  for (auto* visitor : _visitors) {
    if (visitor->exchange) visitor->exchange->CloseStream();
  }
  MHD_stop_daemon(_daemon);
}

void HttpServer::ResumeStreams(size_t most) {
  for (; !_woken.empty() && most > 0; --most) {
    // Those that have ended, or were resumed in the meantime, are merely taken off the list.
    if (auto exchange = _woken.front().lock()) exchange->Resume();
    _woken.pop_front();
  }
}

void HttpServer::RunJobs(bool withTimers) {
  std::vector<std::function<void()>> jobs;
  {
    std::lock_guard lock(_mutex);
    // Run without the lock, so that a job may call `Post` itself; what it posts has its turn in
    // the next round.
    jobs.swap(_jobs);
  }
  auto now = Calendar::SteadyThroughSleep();
  for (auto& timer : _timers) {
    if (!withTimers || timer.next > now) continue;
    // Counted from now, not from the time that was due: after ten seconds of delay a timer of one
    // second runs once, not ten times.
    timer.next = now + timer.interval;
    // A copy, run after this loop, so that a job may add timers.
    jobs.push_back(timer.job);
  }
  for (auto& job : jobs) {
    // A job that fails doesn't keep the others from running.
    try {
      job();
    } catch (const std::exception& error) {
      LogError(std::string("A job of the server failed: ") + error.what());
    }
  }
}

void HttpServer::Handle(const std::shared_ptr<HttpExchange>& exchange) {
  if (exchange->_isEnding) return;  // it was cut while it waited
  // Recognized by its header before the handler sees it, as a stream would keep its connection for
  // long.
  if (exchange->Call().Header("accept").contains("text/event-stream") && !HasRoomForStreams()) {
    auto refusal = HttpAnswer::Error(503, "Too many listen.");
    refusal.Headers = {{"Connection", "close"}};
    return exchange->Answer(std::move(refusal));
  }
  try {
    _handler(exchange);
  } catch (const std::exception& error) {
    LogError(exchange->_call.Method + " " + exchange->_call.Path + " failed: " + error.what());
    // Has no effect if the handler had already answered before it failed.
    exchange->Answer(HttpAnswer::Error(500, "Internal error."));
  }
  // The body was counted while it came in; now the answer is added.
  Grow(*exchange, exchange->_answerSize);
}

bool HttpServer::CountIn(const Visitor& visitor) {
  if (visitor.peer.empty()) return true;
  // Of an IPv4 address customer and home are the same text. The blank before the one keeps the two
  // counts apart in the same map.
  const size_t ofPeer = ++_connections[' ' + visitor.peer], ofHome = ++_connections[visitor.home];
  // With a limit of 10 the eleventh connection of a customer is refused, and the twenty-first of a
  // home.
  return ofPeer <= _limits.Connections && ofHome <= _limits.Connections * Homes::CustomersAHome;
}

void HttpServer::CountOut(const Visitor& visitor) {
  if (visitor.peer.empty()) return;
  // Must undo exactly what `CountIn` did, also for a visitor who was refused. Names that reach
  // zero are removed, or the map would grow with each new address.
  for (auto& name : {' ' + visitor.peer, visitor.home}) {
    if (--_connections[name] == 0) _connections.erase(name);
  }
}

/// They are looked at each second, and at once for a home that grows quickly.
void HttpServer::Grow(const HttpExchange& exchange, size_t bytes) {
  // Small exchanges are passed over, as their sum is bounded by the number of connections.
  if (exchange.Held() <= LargeBytes || !exchange._connection) return;
  _hoarding.insert(&HttpCallbacks::VisitorOf(exchange._connection));
  // With 40 MB allowed, a home that adds more than 10 since the last look has `Run` look again at
  // once, and not only when the second is over.
  _isHoarding |= (_growth[exchange._call.Home()] += bytes) > _limits.Held / 4;
}

/// The oldest go, not the newest: whoever shares a home with a hoarder still gets
/// through.
void HttpServer::CutHoarders() {
  std::map<std::string, std::vector<Visitor*>> large;
  // Who has shrunk, was cut or may hold any amount is no longer watched. `Grow` enters a visitor
  // again when it sends or receives more.
  std::erase_if(_hoarding, [](auto* visitor) {
    return visitor->isCut || visitor->exchange->_mayHoard || visitor->exchange->Held() <= LargeBytes;
  });
  for (auto* visitor : _hoarding) large[visitor->exchange->_call.Home()].push_back(visitor);
  _growth.clear();
  _isHoarding = false;
  for (auto& [home, visitors] : large) {
    size_t held = 0;
    for (auto* visitor : visitors) held += visitor->exchange->Held();
    // Newest first, so the oldest stands at the end, where `pop_back` takes it.
    std::ranges::sort(visitors, std::greater(), &Visitor::since);
    // If the oldest holds 6 MB and two others 5 and 4, a limit of 10 cuts only the first: 15
    // becomes 9. Somebody who exceeds the limit alone is cut as well.
    for (; held > _limits.Held; visitors.pop_back()) {
      Visitor& oldest = *visitors.back();
      held -= oldest.exchange->Held();
      oldest.isCut = true;
      // Frees the memory now, and not only when the library gets round to closing the connection.
      std::string().swap(oldest.exchange->_call.Body);
      oldest.exchange->CutStream();
      // Makes the library notice the end and clean up by its usual callbacks.
      shutdown(oldest.socket, SHUT_RDWR);
    }
  }
}

/// Streams stay for hours. Without some connections for everything else, nobody could save or sign in any more.
bool HttpServer::HasRoomForStreams() {
  // Bounded by `all`, since an unsigned difference below zero would look like plenty of room.
  const size_t all = _limits.AllConnections, left = all - std::min(_visitors.size(), all);
  // Of 1,000 connections the last 100 are kept from streams. The warning can come again only after
  // more than 200 were free, so it isn't repeated with each connection that comes and goes around
  // the limit.
  if (left > all / 5) _hasWarned = false;
  if (left > all / 10) return true;
  if (!std::exchange(_hasWarned, true)) {
    LogWarning("No more streams are opened, as most of the " + std::to_string(all) +
               " connections are taken. There are as many as this process may open files: see ulimit -n.");
  }
  return false;
}

/// The library's own limit is for silent clients; one that sends a byte a second is never silent.
void HttpServer::CutSlowVisitors() {
  static const std::string body = HttpAnswer::Error(408, "The request took too long.").Body;
  static const std::string text =
      "HTTP/1.1 408 Request Timeout\r\nContent-Type: application/json\r\nConnection: close\r\nContent-Length: " +
      std::to_string(body.size()) + "\r\n\r\n" + body;
  auto now = SocketClock::now();
  // In this set nobody has been given an answer to the present request, so the text below can't
  // end up in the middle of one.
  for (auto* visitor : _asking) {
    auto* exchange = visitor->exchange;
    // Whoever sends much gets longer: a second more for each 10,000 bytes that have come, so 100
    // seconds for a million.
    auto allowed = _limits.Request + std::chrono::seconds(exchange ? exchange->_call.Body.size() / 10'000 : 0);
    if (now - visitor->since < allowed) continue;
    // One that only stood idle is closed without a word, which its client would take for the answer to the next
    // request.
    bool isAsking = exchange || HasSent(visitor->socket, (now - visitor->since) * 9 / 10);
    // Written past the library, straight to the socket. The flags keep a full buffer from blocking
    // the server's thread, and a closed connection from raising a signal.
    if (isAsking) (void)!send(visitor->socket, text.data(), text.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
    shutdown(visitor->socket, SHUT_RDWR);
  }
}
