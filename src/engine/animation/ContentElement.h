#pragma once
#include <pugixml.hpp>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/scene/PrefabFiles.h"

/// An element of a clip's or a controller's file, which knows its place for reports.
struct ContentElement {
  const PrefabFile& File;
  pugi::xml_node Xml;

  std::string_view Name() const { return Xml.name(); }
  std::string Where() const;
  void Report(const std::string& what) const;
  std::vector<ContentElement> Children() const;

  std::string Text(const char* attribute) const { return Xml.attribute(attribute).value(); }
  /// Leaves the value as it is where there is no such attribute, or, with a report, where that doesn't fit.
  template <class T>
  void Get(const char* attribute, T& value) const {
    auto found = Xml.attribute(attribute);
    if (found && !SetFromText(&value, TypeOf<T>(), found.value())) ReportBad(attribute);
  }
  void ReportBad(const char* attribute) const;
};
