#pragma once
#include <cstdint>
#include <string>
#include <string_view>

/// The name of a skill property ("Fire", "AutoCast") as a small number, so that bonuses by property are places in an
/// array. The tables decide which names there are; a name keeps its number for the whole run.
class SkillPropertyId {
public:
  SkillPropertyId() = default;  ///< That of the empty name.
  explicit SkillPropertyId(std::string_view name);

  size_t Index() const { return _index; }
  const std::string& Name() const;
  bool operator==(const SkillPropertyId&) const = default;

private:
  uint32_t _index = 0;
};
