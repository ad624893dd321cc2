/*
 * Answers the framework's questions for texts, settings, sounds and tips from the game's tables
 * and services.
 */
#include "base/BaseServices.h"

#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "framework/util/WeightedChoice.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/text/Localize.h"
#include "master/text/TipMaster.h"

std::string BaseServices::Text(std::string_view key, std::string_view absent) const {
  return Localize::Get(std::string(key), absent);
}

int32_t BaseServices::Setting(std::string_view key, int32_t absent) const {
  return GlobalConfigMaster::GetInt(std::string(key), absent);
}

void BaseServices::PlaySound(std::string_view name) const {
  // Without a sound manager the request is dropped silently.
  if (App::Sound()) App::Sound()->PlaySe(std::string(name));
}

std::string BaseServices::Tip(std::string_view tipType) const {
  WeightedChoice<Ref<TipMaster>> tips;
  auto add = [&](std::string_view type) {
    for (auto& tip : TipMaster::By<&TipMaster::TipType>(type)) tips.Add(tip, tip->Prob);
  };
  add(tipType);
  // "Common" isn't added twice, and "First" takes the common tips only where it has none itself.
  if (tipType != "Common" && (tipType != "First" || !tips.Any())) add("Common");
  // A sum of 0 means no tips or only weightless ones, so nothing is drawn.
  return tips.Sum() > 0 ? Localize::GetDesc(tips.Choice().first) : "";
}
