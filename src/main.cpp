#include <cstdio>
#include <exception>
#include <optional>

#include "engine/runtime/Engine.h"
#include "framework/save/TemporaryHome.h"
#include "sample/SampleCloud.h"
#include "sample/SampleWorld.h"

int main(int count, char** arguments) {
  auto options = Options::Parse({arguments + 1, size_t(count - 1)});
  if (!options) {
    std::fprintf(stderr, "%s\n%s", options.error().c_str(), Options::HelpText());
    return 2;
  }
  if (options->Help) {
    std::fputs(Options::HelpText(), stdout);
    return 0;
  }
  try {
    std::optional<TemporaryHome> home;
    if (options->Headless || !options->Screenshot.empty()) home.emplace();
    Engine engine(*options);
    SampleWorld::Open(New<SampleCloud>(options->Server));
    return engine.Run() ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The game can't start: %s\n", error.what());
    return 1;
  }
}
