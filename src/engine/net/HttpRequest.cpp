/*
 * Sends a request as a transfer of its own, and escapes text for addresses byte by byte.
 */
#include "engine/net/HttpRequest.h"

#include "engine/net/HttpTransfer.h"

Task<Ref<HttpResponse>> HttpRequest::SendAsync() const { return HttpTransfer::Start(*this)->End(); }

std::string UrlEscape(std::string_view text) {
  std::string escaped;
  // Unsigned, as isalnum takes no negative values. A space, 0x20, becomes %20.
  for (unsigned char c : text) {
    if (std::isalnum(c) || std::string_view("-._~").find(char(c)) != std::string_view::npos) {
      escaped += char(c);
    } else {
      escaped += '%';
      for (int digit : {c >> 4, c & 15}) escaped += "0123456789ABCDEF"[digit];
    }
  }
  return escaped;
}
