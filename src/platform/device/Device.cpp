/*
 * Answers questions about the machine through SDL and the system's list of network interfaces, and
 * passes small requests on to it. Nothing is stored, so each call asks anew. Where the system
 * can't tell, the answers fall back to fixed ones, and a failed copy or link ends in a warning in
 * the log.
 */
#include "platform/device/Device.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <algorithm>
#include <memory>

#include "engine/core/Log.h"
#include "engine/net/Network.h"

namespace {
constexpr std::string_view linkKinds[] = {"http://", "https://", "mailto:", "market://", "itms-apps://"};

bool HasNetwork() {
  ifaddrs* list = nullptr;
  if (getifaddrs(&list) != 0) return true;  // whoever can't tell, tries
  // Frees the list on every way out of the loop.
  std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> keep(list, freeifaddrs);
  for (auto* network = list; network; network = network->ifa_next) {
    // An interface may come without an address.
    int family = network->ifa_addr ? network->ifa_addr->sa_family : AF_UNSPEC;
    bool isUp = (network->ifa_flags & IFF_RUNNING) && !(network->ifa_flags & IFF_LOOPBACK);
    // A running interface counts only with an IPv4 or IPv6 address, and loopback never does.
    if (isUp && (family == AF_INET || family == AF_INET6)) return true;
  }
  return false;
}
}  // namespace

DeviceKind Device::Kind() {
  std::string_view name = SDL_GetPlatform();
  return name == "Android" ? DeviceKind::Android : name == "iOS" ? DeviceKind::IPhone : DeviceKind::Other;
}

std::string Device::Language() {
  // SDL hands out all locales in one block, so a single free is enough. Only the first, the most
  // preferred, is read.
  std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(), SDL_free);
  if (!locales || !locales->language) return "en";
  std::string language = locales->language, country = locales->country ? locales->country : "";
  if (language != "zh" || country.empty()) return language;
  // Only Chinese needs the country, to choose the script: "zh" with "HK" gives "zh-Hant", with
  // "CN" "zh-Hans".
  return country == "TW" || country == "HK" || country == "MO" ? "zh-Hant" : "zh-Hans";
}

Battery Device::GetBattery() {
  int percent = -1;
  auto state = SDL_GetPowerInfo(nullptr, &percent);
  bool isCharging = state == SDL_POWERSTATE_CHARGING || state == SDL_POWERSTATE_CHARGED;
  // SDL reports -1 where it doesn't know the charge; otherwise 50 becomes 0.5. A full battery on
  // the plug counts as charging, too.
  return {percent < 0 ? -1.0f : float(percent) / 100, isCharging};
}

bool Device::CanReach(const std::string& address) {
  if (!Network::HasSignal()) return false;
  size_t host = address.find("://");
  std::string_view rest = std::string_view(address).substr(host == std::string::npos ? 0 : host + 3);
  bool isOwn =
      rest.starts_with("/") || rest.starts_with("127.") || rest.starts_with("localhost") || rest.starts_with("[::1]");
  return isOwn || HasNetwork();
}

void Device::Copy(const std::string& text) {
  if (!text.empty() && SDL_SetClipboardText(text.c_str()) != 0)
    LogWarning("can't copy: " + std::string(SDL_GetError()));
}

void Device::Open(const std::string& link) {
  bool isKnown = std::ranges::any_of(linkKinds, [&](auto kind) { return link.starts_with(kind); });
  if (!isKnown) {
    LogWarning("won't open " + link);
  } else if (SDL_OpenURL(link.c_str()) != 0) {
    LogWarning("can't open " + link + ": " + SDL_GetError());
  }
}

void Device::KeepAwake() { SDL_DisableScreenSaver(); }
