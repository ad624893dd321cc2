#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Ref.h"

/// A field that names something loaded by its path: `Asset<AnimationClip> _animationClip;` is set in a prefab by
/// `animationClip="Animation/Hero/Idle"`. `T` has `static Ref<T> Load(const std::string&)`, which is null, with a
/// report, where there is nothing of this path, and `Path()`.
template <class T>
struct Asset : Ref<T> {
  using Ref<T>::Ref;
  Asset() = default;
  Asset(Ref<T> asset) : Ref<T>(std::move(asset)) {}

  /// The items of a list stand between bars with blanks around them.
  static std::optional<Asset> Parse(std::string_view path) {
    size_t start = path.find_first_not_of(" \n\t");
    if (start == std::string_view::npos) return Asset();
    path = path.substr(start, path.find_last_not_of(" \n\t") - start + 1);
    Asset asset = T::Load(std::string(path));
    return asset ? std::optional(asset) : std::nullopt;
  }
  std::string ToText() const { return *this ? (*this)->Path() : std::string(); }
};
