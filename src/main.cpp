#include <cstdio>
#include <exception>
#include <optional>

#include "app/start/Game.h"
#include "engine/core/Format.h"
#include "engine/runtime/Engine.h"
#include "framework/save/TemporaryHome.h"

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
    SetNumberSigns(NumberSigns::OfDevice());
    Game::KeepApart(options->Server);
    std::optional<Game> game;  // outlives the engine
    Engine engine(*options);
    game.emplace(options->Server);
    return engine.Run() ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The game can't start: %s\n", error.what());
    return 1;
  }
}
