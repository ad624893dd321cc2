#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

struct DistanceField;

/// The icon set, by name: "broadsword", "two-coins". Its file is read over once, at the first question; a path is read
/// when its icon is first drawn.
class Icons {
public:
  static constexpr float Texels = 112;  ///< The side of an icon's square in its distance field.

  /// A number for the icon, the same for all its names; -1 where there is none.
  int Find(std::string_view name);
  DistanceField MakeField(int icon);

private:
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };
  void ReadNames();

  std::string _path;
  bool _read = false;
  std::unordered_map<std::string, int, Hash, std::equal_to<>> _places;  // where the icon's body stands in the file
};
