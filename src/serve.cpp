/*
 * Runs the services from the command line until SIGINT or SIGTERM arrives. The options overwrite
 * the defaults, both signals are blocked, and only then does Services start, while the main thread
 * sleeps in sigwait. Leaving the try block destroys Services; an exception there ends the program
 * with code 1.
 */
#include <arpa/inet.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <string>
#include <string_view>

#include "engine/core/CommandLine.h"
#include "engine/core/DateTime.h"
#include "engine/core/LogTap.h"
#include "engine/core/Trace.h"
#include "engine/data/Files.h"
#include "services/Services.h"
#include "services/players/Rights.h"

namespace {
constexpr const char* about =
    "serve [OPTIONS]: what several players need to play together, until it is stopped\n\n"
    "OPERATOR_KEY in the environment is a session that may read and write the whole database.\n"
    "DATABASE_SECRET there is the secret of the hosted database that \"Database\" in the folder's settings.json "
    "names; OLD_DATABASE_SECRET that of the one before, from which all is copied.\n"
    "docs/server.md tells how to back up, restore and update, and how to help or ban a player.";

/// As the system writes that of a client; empty where it is none.
std::string PlainAddress(std::string_view text) {
  // Sixteen bytes hold an IPv6 address; an IPv4 one fills the first four.
  unsigned char bytes[16];
  char plain[INET6_ADDRSTRLEN];
  // Reading and printing again brings different spellings, such as capital digits or written-out
  // zeros in IPv6, to one form that can be compared as text.
  for (int family : {AF_INET, AF_INET6})
    if (inet_pton(family, std::string(text).c_str(), bytes) == 1) return inet_ntop(family, bytes, plain, sizeof plain);
  return "";
}
}  // namespace

int main(int count, char** arguments) {
  Trace::LogFatalSignals();
  const char* key = std::getenv("OPERATOR_KEY");
  // getenv returns null for a missing variable, and no string may be made from null; the key is
  // empty then.
  Services::Options options{
      .DataFolder = Files::HomeFolder() + "/server", .Host = "0.0.0.0", .Port = 8080, .OperatorKey = key ? key : ""};
  bool printsRules = false;
  CommandLine line(about);
  line.Add("--data FOLDER",
           "where everything lies that players have (default: \"server\" beside this player's own saves)",
           options.DataFolder);
  line.Add("--host ADDRESS", "the address to listen on (default 0.0.0.0: all of this machine)", options.Host);
  line.Add("--port NUMBER", "its port (default 8080; 0 takes a free one)", options.Port);
  // emplace_back returns the new element, so one expression stores the address and tests it: text
  // that is no numeric address gives false.
  line.Add("--proxy ADDRESS",
           "a proxy on another machine, which tells whom it asks for by X-Forwarded-For; one option each",
           [&](std::string_view address) { return !options.Proxies.emplace_back(PlainAddress(address)).empty(); });
  line.Add("--rules", "prints the rules for a hosted database, and ends", printsRules);
  if (auto end = line.Read(count, arguments)) return *end;
  if (printsRules) {
    std::fputs(Rights::HostedRules().c_str(), stdout);
    return 0;
  }

  // It needs a name to live until main returns. Declared before Services, it is destroyed after
  // them and still hears their last lines.
  const LogTap log([](LogLevel level, const std::string& line) {  // with the time, for whoever looks for a cause
    // Indexed by the level's number, so the order must be that of LogLevel.
    static constexpr const char* levels[] = {"debug", "info", "warning", "error"};
    const std::string now = DateTime::UtcNow().ToText("yyyy-MM-dd HH:mm:ss");
    std::fprintf(stderr, "%s %s: %s\n", now.c_str(), levels[int(level)], line.c_str());
    return false;
  });

  // Before any thread begins, so that all of them leave these signals to this one.
  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  try {
    Services services(options);
    std::printf("Serving at %s, data in %s\n", services.Address().c_str(), options.DataFolder.c_str());
    // Into a pipe or a file, stdout is buffered, and the line would stay unseen while the program
    // waits below.
    std::fflush(stdout);
    int signal = 0;
    // As the signals are blocked, one that came while Services started is still pending and is
    // taken here at once.
    sigwait(&ends, &signal);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The server can't start: %s\n", error.what());
    return 1;
  }
}
