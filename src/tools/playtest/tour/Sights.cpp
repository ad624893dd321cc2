/*
 * Keeps one set of the names there are and one of those seen, and reports the difference. Screen
 * classes go in at construction, world types at the first look at a battle that is past its
 * preparation.
 */
#include "tools/playtest/tour/Sights.h"

#include "battle/root/BattleManager.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "master/define/StageEnums.h"
#include "master/stage/WorldMaster.h"
#include "tools/driver/ScreenClasses.h"
#include "tools/playtest/tour/View.h"

namespace {
// A screen that shows for fewer than ten frames can be missed.
constexpr int64_t FramesBetweenLooks = 10;

// The prefix keeps world types apart from class names in the same set.
std::string NameOfWorld(const std::string& type) { return "the world type " + type; }
}  // namespace

Sights::Sights() {
  for (auto& name : ScreenClasses()) _all.insert(name);
  for (auto& [reason, names] : ClassesWithoutWayIn()) {
    for (auto& name : names) _all.erase(name);
  }
  _all.erase("SelectRandomAbilityPopup");  // only a fully grown hero gets it
}

void Sights::Look() {
  if (Time::Frame() % FramesBetweenLooks != 0) return;
  _seen.merge(View::ClassesInSight());
  auto& battle = BattleManager::Instance();
  if (!battle || battle->Phase() == BattlePhase::Preparing) return;
  if (!std::exchange(_knowsWorlds, true)) {
    for (auto& world : WorldMaster::GetList()) _all.insert(NameOfWorld(world->WorldType));
  }
  _seen.insert(NameOfWorld(ToText(battle->DataWorld()->WorldType())));
}

bool Sights::Report() const {
  bool isComplete = true;
  for (auto& name : _all) {
    if (!_seen.contains(name)) std::printf("never seen: %s\n", name.c_str()), isComplete = false;
  }
  // The opposite check: a class listed as having no way in was seen after all, and this too makes
  // the result false.
  for (auto& [reason, names] : ClassesWithoutWayIn()) {
    for (auto& name : names) {
      if (_seen.contains(name)) std::printf("seen, though %s: %s\n", reason.c_str(), name.c_str()), isComplete = false;
    }
  }
  return isComplete;
}

std::string Sights::Summary() const {
  const auto count = std::ranges::count_if(_all, [&](auto& name) { return _seen.contains(name); });
  return Format("{0} of {1} screens seen", int64_t(count), int64_t(_all.size()));
}
