/*
 * Turns an event and its parameters into one JSON line, the event first, and hands it to a
 * ReportFile to be written.
 */
#include "platform/reports/Analytics.h"

void Analytics::Send(std::string_view event, std::initializer_list<std::pair<std::string_view, Value>> parameters) {
  JsonValue::Members line{{"Event", std::string(event)}};
  for (auto& [name, value] : parameters) {
    line.emplace_back(name, std::visit([](auto& content) { return JsonValue(content); }, value));
  }
  _file->Add(std::move(line));
}
