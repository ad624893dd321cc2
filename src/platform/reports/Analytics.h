#pragma once
#include <string_view>
#include <variant>

#include "platform/reports/ReportFile.h"

/// What players do, for those who tune the game. Cheap enough to be called anywhere; nobody waits for it, and nothing
/// comes back.
///
///   analytics->Send("BuyShopItem", {{"ItemName", shop.Name}, {"ItemId", shop.Id}});
class Analytics : public Object {
public:
  using Value = std::variant<std::string, int64_t>;

  explicit Analytics(std::string folder) : _file(New<ReportFile>(std::move(folder), "analytics")) {}

  void Send(std::string_view event, std::initializer_list<std::pair<std::string_view, Value>> parameters = {});

private:
  Ref<ReportFile> _file;
};
