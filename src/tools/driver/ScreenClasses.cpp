/*
 * Finds out which screens the game has, by holding the names of the built-in prefabs and scenes
 * against the registered types, and tells the class name of a component at hand. A fixed table
 * beside it gives the reasons why some of these classes can't be reached in play.
 */
#include "tools/driver/ScreenClasses.h"

#include <cxxabi.h>

#include <filesystem>
#include <memory>

#include "app/GameTypes.h"
#include "engine/data/Content.h"
#include "engine/scene/Component.h"

// The types must be registered before `Create` is asked for them. A file counts only if it lies
// directly in its folder and a type of its name can be created; for a scene "ScLobby" that is
// "ScLobbyPresenter".
std::vector<std::string> ScreenClasses() {
  RegisterGameTypes();
  std::vector<std::string> classes;
  for (std::string place : {"Prefab/Popup", "Prefab/Panel", "Scene"}) {
    for (std::filesystem::path file : Content::ListBuiltIn(place)) {
      std::string name = file.stem().string() + (place == "Scene" ? "Presenter" : "");
      if (file.parent_path() == place && TypeRegistry::Shared().Create(name)) classes.push_back(name);
    }
  }
  std::erase(classes, "ScEntryPresenter");  // it shows nothing, and has gone before anybody could look
  std::ranges::sort(classes);
  return classes;
}

// Class names are spelled as `ScreenClasses` gives them, scenes with "Presenter" at the end. The
// table is built at the first call and lives on, so the reference stays valid.
const std::map<std::string, std::vector<std::string>>& ClassesWithoutWayIn() {
  static const std::map<std::string, std::vector<std::string>> classes{
      {"nothing in the game opens it",
       {"ActiveSkillDetailPopup",
        "AscendShopPopup",
        "BattleContinuePopup",
        "BattleResultView",
        "BattleStartConfirmPopup",
        "CharacterGetPopup",
        "CharacterLevelUpPopup",
        "EquipListPopup",
        "FastClearConfirmPopup",
        "GraphicsListPopup",
        "ItemGetPopup",
        "LanguageSelectPopup",
        "LeagueRankingPopup",
        "LogPopup",
        "MainSkillListViewPopup",
        "RelicDetailPopup",
        "ResolutionListPopup",
        "ScCharacterEvolutionAnimationPresenter",
        "ScCharacterPresenter",
        "ScEquipListPresenter",
        "ScFusionPresenter",
        "ScItemPresenter",
        "ScLoadingPresenter",
        "ScLobbyPresenter",
        "ScTeamEditPresenter",
        "SpecialAbilitySelectPanel"}},
      {"only one of those opens it", {"AbilityInfoPopup", "RecoveryChargePopup", "SelectButtonListPopup"}},
      {"upgrades are sold by the slider instead", {"BuyConfirmPayPopup"}},
      {"the window for coupons takes its place", {"InputNumberSimplePopup"}},
  };
  return classes;
}

// The demangler allocates its result with malloc, so `std::free` has to release it. The string
// returned is a copy.
std::string ClassOf(const Component& component) {
  std::unique_ptr<char, decltype(&std::free)> name(
      abi::__cxa_demangle(typeid(component).name(), nullptr, nullptr, nullptr), std::free);
  return name.get();
}
