#pragma once
#include <set>
#include <string>
#include <vector>

class EnumMembers;

/// The members of an enumeration that some sources name outside their comments: as `E_Kind::Member`, through an alias,
/// or plainly where `using enum` allows it. A source ends with "/" for all in a folder, or begins the names of files.
std::set<std::string> NamedMembers(const EnumMembers& members, const std::string& code,
                                   const std::vector<std::string>& sources);
