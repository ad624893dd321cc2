#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// What a client asked, whole: handlers see no request before its last byte has come.
struct HttpCall {
  std::string Method;
  std::string Path;  ///< Decoded, begins with "/".
  std::map<std::string, std::string, std::less<>> Query;
  std::map<std::string, std::string, std::less<>> Headers;  ///< Names in lower case.
  std::string Body;
  /// The client's address: as a proxy on this machine has passed it on, and empty for a client on this machine. Of an
  /// IPv6 address the half that tells customers apart.
  std::string Peer;

  /// Takes the address apart as it stood in the request; nothing where its escapes are broken.
  static std::optional<HttpCall> Of(std::string_view method, std::string_view address);

  /// Empty where there is none.
  const std::string& Parameter(std::string_view name) const;
  const std::string& Header(std::string_view name) const;

  /// The session that the request carries: "?auth=", or "Authorization: Bearer".
  std::string Token() const;
  /// See `Homes`.
  std::string Home() const;
  /// Tells clients apart: by their homes, and those on this machine by their session.
  std::string Sender() const { return Peer.empty() ? Token() : Home(); }
  /// "http://" and the name under which this client reaches the server, for addresses in answers; "https://" where a
  /// proxy says so.
  std::string Origin() const;
};

struct HttpAnswer {
  int Status = 200;
  std::string Body;
  std::string ContentType = "application/json; charset=utf-8";
  std::vector<std::pair<std::string, std::string>> Headers;
  std::string File;  ///< The path of a file whose content is the body.

  /// {"error": reason}
  static HttpAnswer Error(int status, std::string_view reason);
};
