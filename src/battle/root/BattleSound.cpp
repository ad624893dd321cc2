/*
 * Sets the volume of field sounds by whether a menu covers the field and whether the game's time
 * stands still.
 */
#include "battle/root/BattleSound.h"

#include "battle/root/BattleManager.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
bool IsFieldCovered() { return BattleManager::IsExist() && !BattleManager::Instance()->IsBattleScreenMode(); }
float CoveredShare() { return GlobalConfigMaster::GetFloat(E_GlobalConfig::OutGameReduceVolume); }
}  // namespace

void SoundExtension::PlayBattleSe(const std::string& name, float volume) {
  if (IsFieldCovered()) volume *= CoveredShare();
  if (App::Sound()) App::Sound()->PlaySe(name, volume);  // a field in the gallery is silent
}

void SoundExtension::PlayBattleSeLoop(const std::string& name, float volume) {
  // Passes the full volume on, as `PlayBattleSe` lowers it itself; otherwise the share would count
  // twice.
  if (IsFieldCovered()) return PlayBattleSe(name, volume);
  App::Sound()->PlaySeLoop(name, volume);
}

void SoundExtension::FitBattleLoops() {
  // A halted game goes first: at scale 0 loops are silent, menu or not.
  if (App::Sound()) App::Sound()->ScaleSeLoops(Time::Scale() == 0 ? 0 : IsFieldCovered() ? CoveredShare() : 1);
}
