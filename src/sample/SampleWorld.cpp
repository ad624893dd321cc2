/*
 * Brings up the sample world in one of two ways. Open starts it from nothing: it sets the
 * services, the saves and a popup manager of its own, then fetches tables while the scene loads.
 * Enter puts it in place of the running game's scene and borrows the popup manager of App. Both
 * register the types before a scene is loaded, and both hide the change behind a screen fader. The
 * popup manager they choose is shared through one variable, which Popups reads.
 */
#include "sample/SampleWorld.h"

#include "app/GameTypes.h"
#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/data/MessagePack.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "framework/assets/FileDownloader.h"
#include "framework/assets/MultiFileDownloader.h"
#include "framework/assets/ResourcesAssetLoader.h"
#include "framework/config/Config.h"
#include "framework/fader/ScreenFader.h"
#include "framework/input/DefaultInputBlocker.h"
#include "framework/master/MasterListEntry.h"
#include "framework/master/MasterLoader.h"
#include "framework/popup/PopupManager.h"
#include "framework/save/SaveDataManager.h"
#include "framework/serializer/JsonUtilitySerializer.h"
#include "sample/SampleCloud.h"
#include "sample/SampleServices.h"
#include "sample/battle/Arena.h"
#include "sample/battle/BeamAttack.h"
#include "sample/battle/BladeAttack.h"
#include "sample/battle/BlastAttack.h"
#include "sample/battle/Campaign.h"
#include "sample/battle/FighterLook.h"
#include "sample/battle/FighterMotion.h"
#include "sample/battle/FlyingShot.h"
#include "sample/battle/HealingHands.h"
#include "sample/battle/HeroPlace.h"
#include "sample/battle/LinePoints.h"
#include "sample/battle/MissileAttack.h"
#include "sample/battle/Props.h"
#include "sample/battle/RiseAgain.h"
#include "sample/battle/ShotFit.h"
#include "sample/battle/ShownJolt.h"
#include "sample/battle/SquadFocus.h"
#include "sample/battle/StageTurn.h"
#include "sample/battle/VanishOnFall.h"
#include "sample/hud/AutoCast.h"
#include "sample/hud/BattleNumbers.h"
#include "sample/hud/CountingNumber.h"
#include "sample/hud/HealthBar.h"
#include "sample/hud/HealthBars.h"
#include "sample/hud/MenuBar.h"
#include "sample/hud/PlayerCard.h"
#include "sample/hud/PurseView.h"
#include "sample/hud/RisingNumber.h"
#include "sample/hud/SkillButton.h"
#include "sample/hud/StageView.h"
#include "sample/minds/Approach.h"
#include "sample/minds/FireBeam.h"
#include "sample/minds/GoToPlace.h"
#include "sample/minds/HasFoe.h"
#include "sample/minds/IsSomeoneHurt.h"
#include "sample/minds/KeepAway.h"
#include "sample/minds/Strike.h"
#include "sample/saves/Belongings.h"
#include "sample/skills/BurstSkill.h"
#include "sample/skills/HealSkill.h"
#include "sample/sounds/ShownSound.h"
#include "sample/window/SampleBladePopup.h"
#include "sample/window/SampleOptionPopup.h"

namespace {
// Null until Open or Enter has run. Open fills it with a new manager, Enter with the one of App.
Ref<PopupManager> popups;

// Runs after RegisterGameTypes and before either way in loads the scene, so a type added here is
// known by then.
void RegisterSample() {
  TypeRegistry& types = TypeRegistry::Shared();
  types.Add<Arena, Props, Campaign, MonsterGroup, HeroPlace, SquadFocus, ShotFit, ShownJolt>();
  types.Add<Fighter, FighterMotion, FighterLook, StageTurn, RiseAgain, VanishOnFall>();
  types.Add<BladeAttack, MissileAttack, BlastAttack, BeamAttack, HealingHands, FlyingShot, LinePoints>();
  types.Add<HealthBar, HealthBars, RisingNumber, BattleNumbers>();
  types.Add<Belongings, PurseView, CountingNumber, PlayerCard, StageView, MenuBar>();
  types.Add<SoundBox, ShownSound>();
  types.Add<SkillButton, AutoCast, BurstSkill, HealSkill>();
  types.Add<SampleBladePopup, SmithList, SmithRow, SampleOffers, SampleOfferCard, SampleOptionPopup>();
  types.Add<HasFoe, IsSomeoneHurt, Approach, KeepAway, Strike, FireBeam, GoToPlace>();
}

// Open calls this before it loads the scene, so that whatever reads a save there finds the key,
// the serializer and the prefix in place.
void OpenSaves() {
  auto config = Config::Instance();
  SaveDataManager::SetCrypto(config->SaveDataCryptoKeyLive, config->DefaultCryptoOption);
  SaveDataManager::SetSerializer(New<JsonUtilitySerializer>());
  SaveDataManager::SetSaveKeyPrefix("SAMPLE");
}

// Goes from the package folder to a folder beside it: "/out/package" gives "/out/store/Master/".
// The package path must not end with a slash, or the result would lie inside the package.
std::string BuiltTables() {
  const std::string& package = Files::PackageFolder();
  return package.substr(0, package.rfind('/')) + "/store/Master/";
}

/// Empty where the server gives none that can be read.
Task<Map<std::string, Ref<MasterListEntry>>> FetchTableListAsync(std::string url) {
  Map<std::string, Ref<MasterListEntry>> entries;
  auto bytes = co_await FileDownloader::DownloadAsync(url, {});
  try {
    // Without bytes the list stays empty. Then no table is fetched and the game goes on with what
    // the device has.
    if (bytes) entries = MessagePack::Read<decltype(entries)>(*bytes);
  } catch (const DataError& error) {
    LogError(url + ": " + error.what());
  }
  // A null map is replaced by an empty one, so that the caller can look up names without a check.
  co_return entries ? entries : decltype(entries)();
}

/// What the device has already isn't fetched again, and stays until the listed file has come.
Task<> FetchTablesAsync(std::string source) {
  // The source must end with a slash, since file names are put right behind it.
  auto entries = co_await FetchTableListAsync(source + MasterListEntry::FileName);
  std::vector<std::string> files;
  for (auto table : {"LocalizeMaster", "L_EquipMaster"}) {
    // The name is what follows the last slash; it is the key in the list and the end of the
    // address.
    const std::string path = MasterLoader::PathOf(table), name = path.substr(path.rfind('/') + 1);
    // A table that the list doesn't name is left alone, as is one whose file on the device already
    // matches its entry.
    if (auto entry = entries.Get(name); entry && !entry->Matches(path)) files.push_back(source + name);
  }
  if (files.empty()) co_return;
  auto downloader = New<MultiFileDownloader>(4);
  // The test that chose the files also judges what has come. Each file asked for has an entry, so
  // the result of the lookup is used directly.
  downloader->Accept = [entries](auto& name, auto& path) { return entries[name]->Matches(path); };
  co_await downloader->DownloadAsync(files, Files::DataFolder() + "/" + MasterLoader::DirectoryName);
  // Tables read before the download may still be in the cache; after this they are read from the
  // new files. When nothing had to be fetched, the cache stays.
  MasterLoader::ClearCacheAll();
}

// Copies a prefab into the permanent scene, so that it isn't tied to the scene being shown, and
// returns the wanted component of the copy.
template <class T>
Handle<T> Keep(const std::string& prefab) {
  return Prefab::Load("Prefab/" + prefab)->CopyTo(Scenes::Permanent()->Top())->Get<T>();
}

// The screen is covered before the first wait and uncovered after the last. Open must have set the
// popup manager by then.
Task<> StartAsync(Ref<SampleCloud> cloud) {
  Keep<DefaultInputBlocker>("DefaultInputBlocker");
  auto fader = Keep<ScreenFader>("ScreenFader");
  fader->FadeInImmediate();
  co_await popups->InitailzeAsync(New<ResourcesAssetLoader>());
  // Tables and scene load side by side, so neither may count on the other being done. The screen
  // stays covered until both are.
  co_await WhenAll(FetchTablesAsync(cloud ? cloud->TablesUrl() : BuiltTables()), Scenes::LoadAsync("SampleWorld"));
  // Nobody waits for the sign-in: a slow or silent server doesn't hold up the game.
  if (cloud) cloud->EnterAsync().Forget();
  co_await fader->FadeOut();
}

Task<> EnterAsync() {
  co_await App::ScreenFader()->FadeIn();
  // Remembered before the new scene becomes the active one; afterwards it couldn't be found
  // through Active. The old scene is unloaded only when the new one has taken its place.
  auto before = Scenes::Active();
  Scenes::SetActive(co_await Scenes::LoadAsync("SampleWorld"));
  co_await Scenes::UnloadAsync(before);
  App::Sound()->StopBgm();
  co_await App::ScreenFader()->FadeOut();
}
}  // namespace

// Leaves the game's services and save settings as they are, and fetches no tables. App has to be
// running, as its popups, fader and sound are used.
void SampleWorld::Enter() {
  RegisterTypes();
  popups = App::Popup();
  EnterAsync().Forget();
}

void SampleWorld::RegisterTypes() {
  RegisterGameTypes();
  RegisterSample();
  Layers::Mask({"Hero", "Monster", "MonsterMissile", "HeroMissile"});
}

void SampleWorld::Open(Ref<SampleCloud> cloud) {
  RegisterTypes();
  // Set before the start, because windows and buttons can ask for texts and sounds as soon as they
  // are loaded.
  GameServices::Set(New<SampleServices>());
  OpenSaves();
  popups = New<PopupManager>();
  StartAsync(std::move(cloud)).Forget();
}

// May be called only after Open or Enter, since the pointer isn't checked.
PopupManager& SampleWorld::Popups() { return *popups; }
