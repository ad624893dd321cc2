/*
 * Offers the player's options on the command line, each tied to its field; those for programs that
 * drive the engine aren't among them.
 */
#include "engine/runtime/Options.h"

#include "engine/core/CommandLine.h"

void Options::AddTo(CommandLine& line) {
  line.Add("--headless", "no window, sound or GPU, as fast as the processor allows", Headless);
  line.Add("--seconds N", "end after N seconds of game time", Seconds);
  line.Add("--seed N", "make every run with this number the same", Seed);
  line.Add("--screenshot FILE", "write the last frame as a PNG, drawn without a display", Screenshot);
  line.Add("--size WxH", "size of the window or picture in pixels (720x1280)", Size);
  // The function keeps a pointer to these options, so they must stay in place for as long as the
  // line may call it.
  line.Add("--server ADDRESS", "play on this server (http://…), together with others; else the game has its own",
           [this](std::string_view address) {
             Server = address;
             return address.starts_with("http://") || address.starts_with("https://");
           });
}
