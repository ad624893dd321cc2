#include "engine/runtime/Options.h"

#include <charconv>

namespace {
template <class T>
bool Read(std::string_view text, T& value) {
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  return error == std::errc() && end == text.data() + text.size();
}

template <class T>
bool ReadInto(std::string_view text, std::optional<T>& value) {
  return Read(text, value.emplace());
}

/// False where the value doesn't fit; nothing where there is no such option.
std::optional<bool> SetValue(Options& options, std::string_view name, std::string_view value) {
  if (name == "--seconds") return ReadInto(value, options.Seconds) && *options.Seconds >= 0;
  if (name == "--seed") return ReadInto(value, options.Seed);
  if (name == "--server") {
    options.Server = value;
    return value.starts_with("http://") || value.starts_with("https://");
  }
  if (name == "--size") {
    const auto size = Options::ParseSize(value);
    options.Size = size.value_or(options.Size);
    return size.has_value();
  }
  if (name == "--screenshot") {
    options.Screenshot = value;
    return !value.empty();
  }
  return {};
}
}  // namespace

std::optional<Int2> Options::ParseSize(std::string_view text) {
  Int2 size;
  const size_t x = text.find('x');
  const bool isSize = x != std::string_view::npos && Read(text.substr(0, x), size.x) &&
                      Read(text.substr(x + 1), size.y) && std::min(size.x, size.y) >= 16 &&
                      std::max(size.x, size.y) <= 8192;
  return isSize ? std::optional(size) : std::nullopt;
}

const char* Options::HelpText() {
  return "Options:\n"
         "  --headless          no window, sound or GPU, as fast as the processor allows\n"
         "  --seconds N         end after N seconds of game time\n"
         "  --seed N            make every run with this number the same\n"
         "  --screenshot FILE   write the last frame as a PNG, drawn without a display\n"
         "  --size WxH          size of the window or picture in pixels (720x1280)\n"
         "  --server ADDRESS    play on this server (http://…), together with others; else the game has its own\n"
         "  --help              this text\n";
}

std::expected<Options, std::string> Options::Parse(std::span<const char* const> arguments) {
  Options options;
  for (size_t i = 0; i < arguments.size(); ++i) {
    std::string name = arguments[i];
    if (name == "--headless") {
      options.Headless = true;
      continue;
    }
    if (name == "--help") {
      options.Help = true;
      continue;
    }
    std::string value = i + 1 < arguments.size() ? arguments[i + 1] : "";
    auto set = SetValue(options, name, value);
    if (!set) return std::unexpected("there is no option " + name);
    if (!*set) return std::unexpected(name + " can't be \"" + value + "\"");
    ++i;
  }
  if (!options.Screenshot.empty() && !options.Seconds) options.Seconds = 1;
  return options;
}
