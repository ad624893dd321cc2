#pragma once
#include <string>

/// Whoever has an IPv6 line has very many addresses. One customer is the first half of an address; but many providers
/// give each home 256 or 65,536 of these halves, which then have the first 48 bits in common. Other addresses are both.
namespace Homes {
std::string CustomerOf(const std::string& address);
std::string HomeOf(const std::string& address);

/// So many times the allowance of one customer may a home have: phones of one provider can have the same 48 bits, too.
constexpr int CustomersAHome = 2;
}  // namespace Homes
