#pragma once
#include <map>
#include <set>

#include "engine/core/ContentName.h"
#include "engine/ui/paint/Icons.h"

/// The names that content may use. While it lives it is the judge of `KnownNames`.
class ExistingNames {
public:
  /// Layers are those of `SceneNames` and those that code has named by now.
  explicit ExistingNames(std::set<std::string> textKeys);
  ~ExistingNames();
  ExistingNames(const ExistingNames&) = delete;

  void Add(NameKind kind, std::string name) { _names[kind].insert(std::move(name)); }

private:
  bool Has(NameKind kind, const std::string& name);

  std::map<NameKind, std::set<std::string>> _names;
  Icons _icons;
};
