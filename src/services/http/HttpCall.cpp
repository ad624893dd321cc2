/*
 * Takes a request's address apart into path and query, and answers questions about the request
 * from its parts. `Of` fills in only the method, path and query; the rest has to be set before
 * `Token`, `Home` or `Origin` can tell anything. Missing parameters and headers read as empty
 * text.
 */
#include "services/http/HttpCall.h"

#include <algorithm>
#include <cctype>
#include <charconv>

#include "engine/data/JsonValue.h"
#include "services/http/Homes.h"

namespace {
const std::string Empty;

/// Nothing where an escape is cut, no number, or stands for a zero byte, which would end the text for some readers.
std::optional<std::string> Decode(std::string_view text, bool plusIsBlank) {
  std::string decoded;
  decoded.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '+' && plusIsBlank) {
      decoded += ' ';
    } else if (text[i] != '%') {
      decoded += text[i];
    } else {
      unsigned char code = 0;
      auto digits = text.substr(i + 1, 2);
      auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
      // `from_chars` stops at the first character that is no digit, so "%4g" fails by `end`, "%zz"
      // by `error`, and a cut "%4" by the size. "%41" gives "A".
      if (digits.size() != 2 || error != std::errc() || end != digits.data() + 2 || code == 0) return {};
      decoded += char(code);
      i += 2;
    }
  }
  return decoded;
}

bool IsHostCharacter(unsigned char c) {
  // Takes an unsigned char, since `isalnum` is undefined for negative values.
  return std::isalnum(c) || c == '.' || c == '-' || c == ':' || c == '[' || c == ']';
}
}  // namespace

std::optional<HttpCall> HttpCall::Of(std::string_view method, std::string_view address) {
  HttpCall call{.Method = std::string(method)};
  size_t mark = address.find('?');
  // Cut at the "?" before decoding, so that an escaped one stays in the path. A plus sign means a
  // blank only in the query.
  auto path = Decode(address.substr(0, mark), false);
  if (!path || !path->starts_with('/')) return {};
  call.Path = std::move(*path);

  std::string_view rest = mark == address.npos ? "" : address.substr(mark + 1);
  while (!rest.empty()) {
    // Parts are split before they are decoded, so an escaped "&" or "=" stays within its name or
    // value.
    auto part = rest.substr(0, rest.find('&'));
    // Takes the "&" along, except after the last part, which has none.
    rest.remove_prefix(std::min(part.size() + 1, rest.size()));
    size_t equals = part.find('=');
    auto name = Decode(part.substr(0, equals), true);
    auto value = Decode(equals == part.npos ? "" : part.substr(equals + 1), true);
    if (!name || !value) return {};
    // Of equal names the last one counts. "a" without "=" gets an empty value, and a part without
    // a name is passed over.
    if (!name->empty()) call.Query[*name] = *value;
  }
  return call;
}

const std::string& HttpCall::Parameter(std::string_view name) const {
  auto found = Query.find(name);
  return found != Query.end() ? found->second : Empty;
}

const std::string& HttpCall::Header(std::string_view name) const {
  auto found = Headers.find(name);
  return found != Headers.end() ? found->second : Empty;
}

std::string HttpCall::Home() const { return Homes::HomeOf(Peer); }

std::string HttpCall::Token() const {
  if (auto& token = Parameter("auth"); !token.empty()) return token;
  std::string_view header = Header("authorization");
  constexpr std::string_view scheme = "Bearer ";
  return header.starts_with(scheme) ? std::string(header.substr(scheme.size())) : "";
}

std::string HttpCall::Origin() const {
  auto& host = Header("host");
  const char* scheme = Header("x-forwarded-proto") == "https" ? "https://" : "http://";
  // The host is the client's own word and goes into addresses in answers, so one with any other
  // character gives an empty origin.
  return std::ranges::all_of(host, IsHostCharacter) ? scheme + host : "";
}

HttpAnswer HttpAnswer::Error(int status, std::string_view reason) {
  return {.Status = status, .Body = JsonValue(JsonValue::Members{{"error", std::string(reason)}}).Write()};
}
