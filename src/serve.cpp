#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <string>
#include <string_view>

#include "engine/core/DateTime.h"
#include "engine/core/LogTap.h"
#include "engine/core/Trace.h"
#include "engine/data/Files.h"
#include "services/Services.h"
#include "services/players/Rights.h"

namespace {
constexpr const char* help =
    "serve [OPTIONS]: what several players need to play together, until it is stopped\n"
    "  --data FOLDER   where everything lies that players have (default: \"server\" beside this player's own saves)\n"
    "  --host ADDRESS  the address to listen on (default 0.0.0.0: all of this machine)\n"
    "  --port NUMBER   its port (default 8080; 0 takes a free one)\n"
    "  --proxy ADDRESS a proxy on another machine, which tells whom it asks for by X-Forwarded-For; one option each\n"
    "  --rules         prints the rules for a hosted database, and ends\n"
    "OPERATOR_KEY in the environment is a session that may read and write the whole database.\n"
    "DATABASE_SECRET there is the secret of the hosted database that \"Database\" in the folder's settings.json "
    "names; OLD_DATABASE_SECRET that of the one before, from which all is copied.\n"
    "docs/server.md tells how to back up, restore and update, and how to help or ban a player.\n";

/// False where an option isn't known or has no value.
bool Read(int count, char** arguments, Services::Options& options) {
  for (int i = 1; i < count; i += 2) {
    std::string_view name = arguments[i];
    if (i + 1 == count) return false;
    std::string value = arguments[i + 1];
    if (name == "--data") {
      options.DataFolder = value;
    } else if (name == "--host") {
      options.Host = value;
    } else if (name == "--proxy") {
      options.Proxies.push_back(value);
    } else if (name == "--port") {
      char* end = nullptr;
      unsigned long port = std::strtoul(value.c_str(), &end, 10);
      if (value.empty() || *end || port > 65535) return false;
      options.Port = uint16_t(port);
    } else {
      return false;
    }
  }
  return true;
}
}  // namespace

int main(int count, char** arguments) {
  Trace::LogFatalSignals();
  const char* key = std::getenv("OPERATOR_KEY");
  Services::Options options{
      .DataFolder = Files::HomeFolder() + "/server", .Host = "0.0.0.0", .Port = 8080, .OperatorKey = key ? key : ""};
  if (count == 2 && arguments[1] == std::string_view("--help")) {
    std::fputs(help, stdout);
    return 0;
  }
  if (count == 2 && arguments[1] == std::string_view("--rules")) {
    std::fputs(Rights::HostedRules().c_str(), stdout);
    return 0;
  }
  if (!Read(count, arguments, options)) {
    std::fputs(help, stderr);
    return 2;
  }

  const LogTap log([](LogLevel level, const std::string& line) {  // with the time, for whoever looks for a cause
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
    std::fflush(stdout);
    int signal = 0;
    sigwait(&ends, &signal);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The server can't start: %s\n", error.what());
    return 1;
  }
}
