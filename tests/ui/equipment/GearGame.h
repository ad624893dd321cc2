/*
 * Gives tests a player who works at the equipment windows, on top of TestGame and Purse. The
 * static shorthands reach the session's user, hero and weapon, while Stored looks a piece up in
 * the repository by its uid, so a test can tell the running state from the kept one. The window
 * helpers close the tip or message they expect, so that the next tap meets the window beneath.
 */
#pragma once
#include "TestGame.h"
#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataItem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Format.h"
#include "engine/core/Task.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/text/Localize.h"
#include "tools/players/SampleGear.h"
#include "ui/Purse.h"
#include "ui/equipment/EquipDetailPopup.h"

enum class E_Localize : int32_t;

/// A player at the equipment windows.
class GearGame : public TestGame, public Purse {
public:
  explicit GearGame(Step start = Starts::NewPlayer) : TestGame({.Start = std::move(start)}) {
    Await(App::Firebase()->Remote()->UpdateAsync(false));
  }

  static Ref<UserDataModel> User() { return PlaySession::CurrentUser(); }
  static Ref<UserCharacterModel> Hero() { return PlaySession::CurrentHero(); }
  static Ref<UserEquipModel> Weapon() { return Hero()->GetEquip(E_EquipSlot::Weapon); }
  // Tests false once the piece has been used up, which is how they see that a material is gone.
  // Writing to the entity changes what later models are made from.
  static Ref<UserEquipEntity> Stored(const Ref<UserEquipModel>& piece) {
    return App::Repository()->Equip()->Get(piece->Uid());
  }
  static int32_t PieceCount() { return App::Repository()->Equip()->Count(); }

  static void Lock(const Ref<UserEquipModel>& piece) {
    piece->SetLock(true);
    New<UserEquipUseCase>()->Update(piece);
  }
  // Adds one ruby level and books the amount on the piece. Nothing is taken from the user's own
  // rubies here.
  static void SpendRubies(const Ref<UserEquipModel>& piece, int32_t rubies) {
    piece->OverLevelUp(rubies);
    New<UserEquipUseCase>()->Update(piece);
  }

  auto OpenWeapons() { return Open<EquipDetailPopup>(E_EquipSlot::Weapon); }
  /// Past its first tip.
  template <class Window>
  auto OpenFor(const Ref<UserEquipModel>& target) {
    // Where the tip has been seen before, use Open, since the tap below expects one to close.
    auto window = Open<Window>(target);
    Tap("ok");
    return window;
  }
  /// The cells of the list by their places.
  void Pick(std::initializer_list<int32_t> places) {
    for (int32_t place : places) Tap(Format("list/cell[{0}]", place));
  }
  void Says(E_Localize message) {
    EXPECT_TRUE(Shows(Localize::Get(message))) << ToText(message);
    Tap("ok");
  }
  /// Also what it is called and where it comes from.
  void SaysThatItLacks(int32_t itemId, E_Localize message) {
    // The amount of 0 plays no part, as just the name and the description are read.
    const DataItem item(itemId, 0);
    Find(Format("{0}\n{1}: {2}", Localize::Get(message), item.Name(), item.Desc()));
    Tap("ok");
  }
  // Back is pressed only if the control still shows after three seconds. Pressed regardless, it
  // could close the window beneath.
  void Dismiss(const std::string& control) {
    WaitUntil([&] { return Shows(control); }, 10, control);
    Wait(3);
    if (Shows(control)) Back();  // plain goods go by themselves
    Wait(1);
  }
  void DismissReward() { Dismiss("dismiss"); }
  /// The piece as an upgrade has left it.
  void DismissResult() { Dismiss("shown"); }
};
