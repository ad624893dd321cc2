/*
 * Shortens an IPv6 address to its first 64 or 48 bits, so that all addresses of one customer or
 * home give the same text. IPv4 addresses, also mapped ones, and unreadable text come back
 * unchanged.
 */
#include "services/http/Homes.h"

#include <arpa/inet.h>
#include <netinet/in.h>

#include <algorithm>

namespace {
std::string Cut(const std::string& address, size_t bytes) {
  in6_addr whole;
  if (!address.contains(':') || inet_pton(AF_INET6, address.c_str(), &whole) != 1 || IN6_IS_ADDR_V4MAPPED(&whole))
    return address;
  std::fill(whole.s6_addr + bytes, std::end(whole.s6_addr), uint8_t(0));
  char text[INET6_ADDRSTRLEN] = "";
  return inet_ntop(AF_INET6, &whole, text, sizeof text);
}
}  // namespace

std::string Homes::CustomerOf(const std::string& address) { return Cut(address, 8); }
std::string Homes::HomeOf(const std::string& address) { return Cut(address, 6); }
