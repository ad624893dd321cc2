/*
 * Reads the command line, then runs the game on the engine; the exit code is 0 when the run
 * succeeds and 1 when it fails or throws a std::exception.
 */
#include <cstdio>
#include <exception>
#include <optional>

#include "app/start/Game.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Format.h"
#include "engine/runtime/Engine.h"
#include "framework/save/TemporaryHome.h"

int main(int count, char** arguments) {
  Options options;
  CommandLine line("game [OPTIONS]");
  options.AddTo(line);
  if (auto end = line.Read(count, arguments)) return *end;
  if (!options.Screenshot.empty() && !options.Seconds) options.Seconds = 1;
  try {
    std::optional<TemporaryHome> home;
    if (options.Headless || !options.Screenshot.empty()) home.emplace();
    SetNumberSigns(NumberSigns::OfDevice());
    Game::KeepApart(options.Server);
    // Declared before the engine but filled after it: locals die in reverse order, and the game is
    // still built with the engine there.
    std::optional<Game> game;  // outlives the engine
    Engine engine(options);
    game.emplace(options.Server);
    return engine.Run() ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The game can't start: %s\n", error.what());
    return 1;
  }
}
