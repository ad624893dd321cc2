/*
 * Registers the shows of equipment: details, upgrades, scenes, runes and fusion. Steps first give
 * or put on the gear a window needs, or fetch the remote settings, then open the window and tap to
 * the wanted state. Small helpers return or serve as such steps, so that shows differ by a few
 * arguments. Work on the player happens when a step runs, not when it is added.
 */
#include "app/scene/SceneMove.h"
#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/item/EquipMaster.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "tools/players/SampleGear.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/equipment/EquipListPopup.h"
#include "ui/equipment/SelectEquipListPopup.h"
#include "ui/equipment/SellConfirmPopup.h"
#include "ui/equipment/fusion/EquipFusionPanel.h"
#include "ui/equipment/rune/EquipRunePopup.h"
#include "ui/equipment/upgrade/EquipChangeSkillPopup.h"
#include "ui/equipment/upgrade/EquipGradeUpPopups.h"
#include "ui/equipment/upgrade/EquipRubyUpgradePopup.h"
#include "ui/main/PanelManager.h"

namespace {
Ref<UserEquipModel> WornWeapon() { return PlaySession::CurrentHero()->GetEquip(E_EquipSlot::Weapon); }

/// The switches of the features come with them.
void FetchSettings(Driver& game) { game.Await(App::Firebase()->Remote()->UpdateAsync(false)); }

void OpenWeapons(Driver& game) {
  // The settings must be there before the popup opens, as they carry the switches of features.
  FetchSettings(game);
  game.Open<EquipDetailPopup>(E_EquipSlot::Weapon);
}

/// For a sword of this over grade, past the tip, with the first of some bows picked.
template <class Window>
Driver::Step AtTheAnvil(int32_t overGrade, int32_t materialOverGrade) {
  // The returned step copies both grades, since it runs long after this call. The order counts:
  // bows into the bag, sword put on, window opened, tip closed by "ok", first bow picked.
  return [=](Driver& game) {
    SampleGear::Give(SampleGear::EpicBow, 6, materialOverGrade);
    game.Open<Window>(SampleGear::Wear(SampleGear::EpicSword, overGrade));
    game.Tap("ok");
    game.Tap("list/cell[0]");
  };
}

// Makes a piece that no player owns and gives it a default skill, so the popup has one to show.
Ref<DataEquip> PieceOnOffer(int32_t id) {
  auto piece = DataEquip::Create(id, 1);
  piece->DefaultSkillForDisplay();
  return piece;
}

// Awaits the panel, so callers can tap its controls right after.
void OpenFusion(Driver& game) { game.Await(PanelManager::Instance()->Show<EquipFusionPanel>(nullptr)); }

void OpenRunes(Driver& game) { game.Open<EquipRunePopup>(0); }

void AddEquipDetailShows(Gallery& gallery) {
  gallery.Add("EquipDetailPopup", OpenWeapons);
  gallery.Add("EquipDetailPopup-First", OpenWeapons, Starts::NewPlayer);
  gallery.Add("EquipDetailPopup-Stronger", [](Driver& game) {
    // Put on before the window opens, so that the popup starts with this sword as the weapon worn.
    SampleGear::Wear(SampleGear::CommonSword);
    OpenWeapons(game);
  });
  gallery.Add("EquipDetailPopup-Spare", [](Driver& game) {
    OpenWeapons(game);
    game.Tap("boots");
    // Picks the second cell of the list after the slot has been switched to boots.
    game.Tap("list/cell[1]");
  });
  gallery.Add(
      "EquipDetailPopup-Empty",
      [](Driver& game) {
        // Opens at the weapon and goes to the necklace by a tap. The start as a new player is what
        // leaves that slot bare.
        OpenWeapons(game);
        game.Tap("necklace");
      },
      Starts::NewPlayer);
  gallery.Add("EquipDetailPopup-Offer",
              [](Driver& game) { game.Open<EquipDetailPopup>(PieceOnOffer(SampleGear::EpicBow), true); });
  gallery.Add("SellConfirmPopup", [](Driver& game) {
    game.Open<SellConfirmPopup>(Localize::Get(E_Localize::EquipSellPopupTitle), Localize::Get(E_Localize::AskEquipSell),
                                New<DataRewardItem>(E_ItemType::Coin, 1200));
  });
  gallery.Add("SelectEquipListPopup", [](Driver& game) {
    // Keeps the rows of grade 4 that are not hidden from selection. The rows are master data, so
    // each is then turned into a piece for show.
    const auto rows = EquipMaster::GetList().Where([](auto& row) { return row->Grade == 4 && !row->HideForSelect; });
    game.Open<SelectEquipListPopup>(rows.Select([](auto& row) { return PieceOnOffer(row->id); }),
                                    Localize::Get(E_Localize::SelecteEquipListTitle),
                                    Localize::Get(E_Localize::SelecteEquipListTip));
    game.Tap("list/cell[2]");
  });
  gallery.Add("EquipListPopup", [](Driver& game) {
    const auto weapons = New<UserEquipUseCase>()->GetAll(E_EquipType::Weapon);
    // The negative key sorts from high to low: grades 2, 5 and 4 have the keys -2, -5 and -4 and
    // come out as 5, 4, 2. The list is sorted in place.
    weapons.SortBy([](const Ref<UserEquipModel>& piece) { return -piece->DataEquip()->Grade(); });
    // The second list holds the ids of pieces and not the pieces; here it is just the weapon now
    // worn.
    game.Open<EquipListPopup>(weapons, List<uint32_t>{WornWeapon()->Uid()});
  });
}

void AddEquipUpgradeShows(Gallery& gallery) {
  gallery.Add("EquipGradeUpPopup", AtTheAnvil<EquipGradeUpPopup>(0, 0));
  // The first number is the over grade of the sword, the second that of the bows: here a sword of
  // 1 with six bows of 0.
  gallery.Add("EquipGradeUpPopup-Reroll", AtTheAnvil<EquipGradeUpPopup>(1, 0));
  gallery.Add("EquipGradeUpMythicPopup", AtTheAnvil<EquipGradeUpMythicPopup>(1, 1));
  gallery.Add("EquipGradeUpAbyssPopup", AtTheAnvil<EquipGradeUpAbyssPopup>(2, 2));
  gallery.Add("EquipGradeUpAbyssPopup-Reroll", AtTheAnvil<EquipGradeUpAbyssPopup>(3, 2));
  gallery.Add("EquipRenewalPopup", AtTheAnvil<EquipRenewalPopup>(0, 0));
  gallery.Add("EquipChangeSkillPopup", AtTheAnvil<EquipChangeSkillPopup>(3, 2));
  gallery.Add("EquipRubyUpgradePopup", [](Driver& game) {
    // Needed before this popup too, as for the weapon details.
    FetchSettings(game);
    game.Open<EquipRubyUpgradePopup>(WornWeapon());
  });
  gallery.Add("RubyResetPopup", [](Driver& game) { game.Open<RubyResetPopup>(WornWeapon(), 500); });
}

void AddGearSceneShows(Gallery& gallery) {
  // Wraps a change of scene into a step: it starts the move, gives it a second and then lets the
  // game settle, so that the new scene is what shows.
  auto after = [](auto move) {
    return [move](Driver& game) {
      move();
      game.Wait(1);
      game.Settle();
    };
  };
  gallery.Add("ScItem", after(SceneMove::ToItem));
  // The lambda puts off the look at the worn weapon until the step runs; while shows are being
  // added there need not be a player.
  gallery.Add("ScFusion", after([] { SceneMove::ToFusion(WornWeapon()); }));
  gallery.Add("ScEquipList", after([] { SceneMove::ToEquipList(); }));
}
}  // namespace

void AddEquipmentShows(Gallery& gallery) {
  AddEquipDetailShows(gallery);
  AddEquipUpgradeShows(gallery);
  AddGearSceneShows(gallery);
  gallery.Add("EquipRunePopup", OpenRunes);
  gallery.Add(
      "EquipRunePopup-Selling",
      [](Driver& game) {
        // Given before the popup opens, so that its list has cells to tap.
        SampleGear::Give(17101, 5);
        OpenRunes(game);
        // The switch to "many" comes first, so that both cells, the first and the third, are
        // picked together.
        for (const char* control : {"many", "list/cell[0]", "list/cell[2]"}) game.Tap(control);
      },
      Starts::NewPlayer);
  gallery.Add("EquipFusionPanel", [](Driver& game) {
    OpenFusion(game);
    for (const char* control : {"list/cell[0]", "list/cell[2]"}) game.Tap(control);
  });
  gallery.Add("EquipFusionPanel-Multi", [](Driver& game) {
    OpenFusion(game);
    // Order matters: the multiple mode is chosen first, then the grade, and the automatic filling
    // works on both.
    for (const char* control : {"multi", "grade2", "autoFill"}) game.Tap(control);
  });
}
