#pragma once
#include "engine/core/Fields.h"

/// A bundle on the server's list, "ResourceList.msgpack": a map from file name to these. The list names every bundle,
/// the file `Config::ContentBundleInfoFileName`, and itself; its own version rises with each change of any bundle.
struct ContentBundleEntry : Record {
  int32_t Version = 0;
  int32_t Size = 0;  ///< In bytes.
  FIELDS(Version, Size)
};

/// What a bundle holds, in `Config::ContentBundleInfoFileName`: a map from bundle name to these.
struct ContentBundleData : Record {
  List<std::string> Assets;        ///< Paths with their endings.
  List<std::string> Dependencies;  ///< Other bundles that it needs.
  FIELDS(Assets, Dependencies)
};
