/*
 * Registers the pictures of the hero side: the hero panel in a battle, popups opened on their own,
 * whole scenes, and the tag buttons for two heroes. Small helpers hold the steps that the shows
 * share, and the registrations add the window, the controls to tap and the kind of player to start
 * from. The steps run when a show is played, long after registration, so they ask the session for
 * the current hero only then. Whatever a window is to display is put into the user's data before
 * that window opens.
 */
#include "app/scene/SceneMove.h"
#include "app/side/ScCharacterPresenter.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/preset/UserPresetUseCase.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/Box.h"
#include "framework/scene/SceneManager.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Starts.h"
#include "tools/gallery/Gallery.h"
#include "ui/hero/PetSelectPopup.h"
#include "ui/hero/PresetPopup.h"
#include "ui/hero/VarkelUpgradePopup.h"
#include "ui/hero/select/CharacterDetailPopup.h"
#include "ui/hero/select/CharacterGetPopup.h"
#include "ui/hero/select/CharacterInfoPopup.h"
#include "ui/hero/select/CharacterLevelUpPopup.h"
#include "ui/hero/select/CharacterSelectPopup.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/HeroTagButtonsView.h"

namespace {

// The names are tapped in the order given, after the hero tab has had half a second to open. An
// empty list shows the panel as it comes up. The closure keeps its own copy of the list because
// the caller's is gone by the time the show runs.
void AddInHeroPanel(Gallery& gallery, std::string name, std::vector<std::string> taps,
                    Driver::Step start = Starts::LateBattle) {
  gallery.Add(
      std::move(name),
      [taps](Driver& game) {
        Starts::SkipStory(game);
        game.Tap("heroTab");
        game.Wait(0.5);
        for (auto& name : taps) game.Tap(name);
        game.Wait(0.5);
      },
      std::move(start));
}

// An instance of this template has the signature of a show, so it can be registered directly or
// called as the first step of a longer one.
template <class Window>
void OpenWithoutMore(Driver& game) {
  game.Open<Window>();
  game.Wait(0.5);
}

// The hero is looked up when the show runs, so the same function serves different starts, such as
// the default and the first-world player.
template <class Window>
void OpenForHero(Driver& game) {
  game.Open<Window>(PlaySession::CurrentHero());
  game.Wait(0.5);
}

void AddHeroWindows(Gallery& gallery) {
  gallery.Add("CharacterSelectPopup", [](Driver& game) {
    OpenWithoutMore<CharacterSelectPopup>(game);
    game.Tap("list/hero[1]");
  });
  gallery.Add(
      "CharacterSelectPopup-Purchase",
      [](Driver& game) {
        OpenWithoutMore<CharacterSelectPopup>(game);
        // The order matters: the hero is chosen first, and the buy button then acts on that
        // choice.
        for (const char* control : {"list/hero[2]", "buy"}) game.Tap(control);
      },
      Starts::NewPlayer);
  gallery.Add(
      "CharacterSelectPopup-ForSale",
      [](Driver& game) {
        OpenWithoutMore<CharacterSelectPopup>(game);
        game.Tap("list/hero[3]");
      },
      Starts::NewPlayer);
  gallery.Add("CharacterDetailPopup", OpenForHero<CharacterDetailPopup>);
  gallery.Add("CharacterDetailPopup-FirstWorld", OpenForHero<CharacterDetailPopup>, Starts::FirstWorldPlayer);
  gallery.Add("CharacterLevelUpPopup", OpenForHero<CharacterLevelUpPopup>);
  gallery.Add("CharacterInfoPopup",
              [](Driver& game) { game.Open<CharacterInfoPopup>(PlaySession::CurrentHero()->DataCharacter()); });
  gallery.Add("CharacterGetPopup", [](Driver& game) {
    // The task is let go, not awaited, so the picture falls 0.3 seconds into the showing whether
    // or not it has finished.
    PanelManager::Instance()->Make<CharacterGetPopup>()->ShowAsync(31).Forget();
    game.Wait(0.3);
  });
  gallery.Add("PetSelectPopup", [](Driver& game) { game.Open<PetSelectPopup>(0); });
  gallery.Add("PetSelectPopup-Flyer", [](Driver& game) {
    game.Open<PetSelectPopup>(0);
    game.Tap("list/pet[1]");
  });
  gallery.Add("PresetPopup", [](Driver& game) {
    auto presets = New<UserPresetUseCase>();
    // The preset is filled from the current hero before the popup gets the same use case object,
    // so slot 1 has something in it.
    presets->Set(1, PlaySession::CurrentHero(), PlaySession::CurrentUser());
    game.Open<PresetPopup>(1, presets);
  });
  gallery.Add("VarkelUpgradePopup", OpenWithoutMore<VarkelUpgradePopup>);
  gallery.Add("VarkelUpgradePopup-Poor", [](Driver& game) {
    auto user = PlaySession::CurrentUser();
    // Taking away exactly what is there leaves nothing: a user with 300 gems loses 300. The rune
    // points below go the same way and are then handed back through Update. The window opens last,
    // when both are used up.
    user->RemoveGem(user->Gem());
    auto items = New<UserItemUseCase>();
    auto points = items->GetModel(GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelUpgradeRuneId));
    points->Remove(points->Count());
    items->Update(points);
    OpenWithoutMore<VarkelUpgradePopup>(game);
  });
  gallery.Add("VarkelUpgradePopup-Traits", [](Driver& game) {
    OpenWithoutMore<VarkelUpgradePopup>(game);
    game.Tap("traitTab");
  });
}

// The opener has only to start the change of scene; settling and the last half second are done
// here for all of them. The hero's uid is read before the opener runs, and openers that don't need
// it leave the parameter unnamed.
void AddHeroScene(Gallery& gallery, std::string name, std::function<void(Driver&, uint32_t heroUid)> open) {
  gallery.Add(std::move(name), [open](Driver& game) {
    open(game, PlaySession::CurrentHero()->Uid());
    game.Settle();
    game.Wait(0.5);
  });
}

void AddHeroScenes(Gallery& gallery) {
  AddHeroScene(gallery, "ScLobby", [](Driver&, uint32_t) { SceneMove::ToLobby(); });
  AddHeroScene(gallery, "ScCharacter", [](Driver&, uint32_t uid) { SceneMove::ToCharacter(uid); });
  AddHeroScene(gallery, "ScTeamEdit", [](Driver& game, uint32_t) {
    SceneMove::ToTeamEdit();
    // This tap comes after the move to the scene and before the common settling, so the picture
    // shows what the tap has opened.
    game.Tap("subHero/change");
  });
  AddHeroScene(gallery, "ScCharacterEvolutionAnimation", [](Driver&, uint32_t uid) {
    using Presenter = ScCharacterEvolutionAnimationPresenter;
    // The inner function runs once the scene is there, which may be after this opener has
    // returned, so it holds the uid by value.
    SceneManager::LoadSceneAsync<Presenter>([uid](Handle<Presenter> scene) {
      return scene->InitializeAsync(uid);
    }).Forget();
  });
  AddHeroScene(gallery, "LobbyPages", [](Driver&, uint32_t) {
    // No scene is loaded here. A prefab is hung under the panel manager's node, and the helper is
    // used for its settling and waiting.
    Prefab::Load("Prefab/UI/LobbyPages")->CopyTo(PanelManager::Instance()->GetNode());
  });
}

void ShowTagButtons(Driver& game) {
  Starts::SkipStory(game);
  auto players = BattleManager::Instance()->PlayerManager();
  auto main = players->ControlHero();
  // The second hero is created two units beside the first, and awaited because the button pair is
  // initialized with both. The cooldown is set last, on the button that is current once the pair
  // knows its heroes.
  auto sub = game.Await(players->CreateHeroAsync(DataCharacterHero::CreateHeroForIcon(21),
                                                 main->GetNode().Position() + Vec3(2, 0, 0), false));
  auto pair =
      Prefab::Load("Prefab/UI/HeroTagButtons")->CopyTo(*BattleUI::Instance()->IngameRoot())->Get<HeroTagButtonsView>();
  pair->Get<Box>()->SetPosition({260, -260});
  game.Await(pair->InitializeAsync(main, sub));
  pair->CurrentButton()->CoolTime(0.6f, 2.7f);
}

}  // namespace

void AddHeroShows(Gallery& gallery) {
  AddInHeroPanel(gallery, "CharacterPanel", {});
  AddInHeroPanel(gallery, "CharacterPanel-FirstWorld", {}, Starts::FirstWorldBattle);
  AddInHeroPanel(gallery, "CharacterPanel-Caps", {"caps"});
  AddHeroWindows(gallery);
  AddHeroScenes(gallery);
  gallery.Add("HeroTagButtons", ShowTagButtons, Starts::FirstWorldBattle);
}
