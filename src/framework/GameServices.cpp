/*
 * Holds the one set of game services, made plain at first use, and lets texts look up their keys
 * in it.
 */
#include "framework/GameServices.h"
#include "engine/ui/widgets/Text.h"

namespace {
Ref<GameServices>& Services() {
  static Ref<GameServices> services = New<GameServices>();
  return services;
}
}  // namespace

GameServices& GameServices::Current() { return *Services(); }

void GameServices::Set(Ref<GameServices> services) {
  // Null brings back the plain services. The dictionary asks Current() at each lookup, so it
  // follows a later change.
  Services() = services ? services : New<GameServices>();
  ::Text::SetDictionary([](const std::string& key) { return Current().Text(key); });
}

std::string GameServices::Text(std::string_view key, std::string_view absent) const {
  return absent.empty() ? "[" + std::string(key) + "]" : std::string(absent);
}
