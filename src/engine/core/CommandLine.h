#pragma once
#include <charconv>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Vector.h"

/// The options of a program, each told once: for who reads them, and for `--help`.
///
///   CommandLine line("serve [OPTIONS]: what several players need to play together");
///   line.Add("--port NUMBER", "its port (default 8080)", options.Port);
///   if (auto end = line.Read(count, arguments)) return *end;
class CommandLine {
public:
  /// False where the option can't have this value.
  using Reader = std::function<bool(std::string_view value)>;

  explicit CommandLine(std::string about) : _about(std::move(about)) {}

  /// "--port NUMBER" takes a value, "--quick[=Kor]" may have one behind the sign, and "--late" has none.
  void Add(std::string_view form, std::string about, Reader read);
  template <class T>
  void Add(std::string_view form, std::string about, T& value) {
    Add(form, std::move(about), Reader([&value](std::string_view text) { return ReadInto(text, value); }));
  }
  /// Takes what stands there without being an option.
  void AddWord(Reader read) { _readWord = std::move(read); }

  /// The program's exit code where it has to end at once: after `--help`, or after it has told what is wrong.
  std::optional<int> Read(int count, const char* const* arguments) const;

private:
  struct Option {
    std::string Form, Name, About;
    bool NeedsValue = false, MayHaveValue = false;
    Reader Read;
  };

  static bool ReadInto(std::string_view, bool& value) { return value = true; }
  static bool ReadInto(std::string_view text, std::string& value) { return !(value = text).empty(); }
  /// "720x1280": the size of a picture.
  static bool ReadInto(std::string_view text, Int2& value);
  template <class T>
  static bool ReadInto(std::string_view text, std::optional<T>& value) {
    return ReadInto(text, value.emplace());
  }
  template <class Number>
    requires std::is_arithmetic_v<Number>
  static bool ReadInto(std::string_view text, Number& value) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
  }

  std::string Help() const;
  /// What is wrong, or nothing.
  std::string ReadAll(const std::vector<std::string>& arguments) const;

  std::string _about;
  std::vector<Option> _options;
  Reader _readWord;
};
