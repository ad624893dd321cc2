/*
 * Matches a program's arguments with the options registered by `Add` and hands each value to that
 * option's reader, which stores or refuses it. `Read` is the entry: it answers `--help` first,
 * then lets `ReadAll` go from left to right and stop at the first mistake. Readers run as their
 * arguments are met, so what came before a mistake is already stored.
 */
#include "engine/core/CommandLine.h"

#include <algorithm>
#include <cstdio>

void CommandLine::Add(std::string_view form, std::string about, Reader read) {
  // Without a blank or bracket the search gives npos, and the smaller of the two is then the whole
  // form: "--late" is its own name, while "--quick[=Kor]" is named "--quick".
  const size_t end = std::min(form.find_first_of(" ["), form.size());
  _options.push_back({std::string(form), std::string(form.substr(0, end)), std::move(about), form.contains(' '),
                      form.contains('['), std::move(read)});
}

std::optional<int> CommandLine::Read(int count, const char* const* arguments) const {
  const std::vector<std::string> given(arguments + 1, arguments + count);
  if (std::ranges::count(given, "--help") > 0) {
    std::fputs(Help().c_str(), stdout);
    return 0;
  }
  const std::string wrong = ReadAll(given);
  if (wrong.empty()) return {};
  std::fprintf(stderr, "%s; --help tells all options\n", wrong.c_str());
  return 2;
}

std::string CommandLine::ReadAll(const std::vector<std::string>& arguments) const {
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string& argument = arguments[i];
    if (!argument.starts_with('-')) {
      if (!_readWord || !_readWord(argument)) return "\"" + argument + "\" is no option";
      continue;
    }
    const size_t sign = argument.find('=');
    const std::string name = argument.substr(0, sign);
    const auto option = std::ranges::find(_options, name, &Option::Name);
    if (option == _options.end()) return "there is no option " + name;

    const bool isAttached = sign != std::string::npos;
    if (isAttached && !option->NeedsValue && !option->MayHaveValue) return name + " takes no value";
    std::string value = isAttached ? argument.substr(sign + 1) : "";
    if (!isAttached && option->NeedsValue) {
      // The next argument is taken whatever it looks like, so "--port -5" hands "-5" to the
      // reader.
      if (++i == arguments.size()) return option->Form + " lacks its value";
      value = arguments[i];
    }
    if (!option->Read(value)) return name + " can't be \"" + value + "\"";
  }
  return "";
}

std::string CommandLine::Help() const {
  size_t width = 0;
  for (auto& option : _options) width = std::max(width, option.Form.size());
  std::string text = _about + "\n";
  if (!_options.empty()) text += "\n";
  for (auto& option : _options)
    text += "  " + option.Form + std::string(width + 3 - option.Form.size(), ' ') + option.About + "\n";
  return text;
}

bool CommandLine::ReadInto(std::string_view text, Int2& value) {
  constexpr int smallest = 16, largest = 8192;
  const size_t x = text.find('x');
  // What follows the first 'x' has to be one whole number, so "720x1280x2" is refused.
  return x != std::string_view::npos && ReadInto(text.substr(0, x), value.x) && ReadInto(text.substr(x + 1), value.y) &&
         std::min(value.x, value.y) >= smallest && std::max(value.x, value.y) <= largest;
}
