#pragma once
#include <string>

#include "engine/core/Ref.h"
#include "engine/data/JsonValue.h"

/// Lines of JSON in a folder, one file a day: "analytics-2026-12-26.jsonl". They are gathered in memory and written
/// every few seconds, so that adding one costs next to nothing. Files of the last two weeks are kept.
class ReportFile : public Object {
public:
  ReportFile(std::string folder, std::string name);
  ~ReportFile() override { Flush(); }

  /// The time is put in front.
  void Add(JsonValue::Members line);
  void Flush();

private:
  void DeleteOld() const;

  std::string _folder, _name, _path;
  std::string _waiting;
};
