/*
 * Shows one weapon in a popup and lets the player upgrade it or put it on. OpenAsync leads it
 * through showing, waiting and hiding. The state lives in Belongings: a click changes the level or
 * the worn flag there, and the subscriptions made in ShowAsync redraw the popup.
 */
#include "sample/window/SampleBladePopup.h"

#include "engine/scene/NodeTweens.h"
#include "framework/GameServices.h"
#include "framework/popup/PopupManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/text/L_EquipMaster.h"
#include "master/text/Localize.h"
#include "sample/SampleWorld.h"
#include "sample/saves/Belongings.h"

namespace {
constexpr int32_t blade = 11401;  // in the tables
constexpr int32_t highestLevel = 100;
enum Tab { Materials, Smiths, Story, Offers };

// The price of leaving this level: 12500 at 45, 12778 at 46.
int64_t PriceFrom(int32_t level) { return int64_t(level) * 278 - 10; }
}  // namespace

// Ends only after the popup is hidden, which lets MenuBar wait for it before it sets its tabs
// back.
Task<> SampleBladePopup::OpenAsync() {
  auto popup = co_await SampleWorld::Popups().CreateAsync<SampleBladePopup>();
  co_await popup->ShowAsync();
  co_await popup->WaitInputAsync();
  co_await popup->HideAsync();
}

Task<> SampleBladePopup::ShowAsync() {
  SetTitle(Localize::GetName(L_EquipMaster::Get(blade)));
  Belongings& owned = Belongings::Current();
  owned.BladeLevel.Subscribe(this, [this](int32_t level) { ShowLevel(level); });
  owned.IsBladeWorn.Subscribe(this, [this](bool isWorn) { ShowWorn(isWorn); });
  _upgrade->OnClick().Subscribe(this, [this] { Upgrade(); });
  ButtonClickEventHelper::OnClickEvent(_equip).Subscribe(this, [&owned] { owned.IsBladeWorn.Set(!owned.IsBladeWorn); });
  _tabs->ToggleWithoutSendEvent(0);
  _tabs->OnTab().Subscribe(this, [this](int32_t tab) { FillPage(tab); });
  // The base comes last, so that the contents are bound before it shows the popup.
  co_await PopupBase::ShowAsync();
}

void SampleBladePopup::Upgrade() {
  Belongings& owned = Belongings::Current();
  // Where the coins don't suffice nothing is taken, and the button shakes instead.
  if (!owned.Pay(PriceFrom(owned.BladeLevel))) {
    Shake(&_upgrade->GetNode(), {.Strength = Vec3(14, 0, 0), .Vibrato = 20}, 0.3f).On(Clock::Real);
    return;
  }
  GameServices::Current().PlaySound("se_coin");
  ScaleTo(_cell, 1.15f, 0.1f).Loop(2, true).On(Clock::Real);
  // Setting the level redraws the figures through ShowLevel. Saving comes after it, so that the
  // record holds both the payment and the new level.
  owned.BladeLevel.Set(owned.BladeLevel + 1);
  owned.Save();
}

void SampleBladePopup::ShowLevel(int32_t level) {
  _power->Show(int64_t(level) * 277 + 15);
  _attack->Show(int64_t(level) * 183 + 5);
  _price->Show(PriceFrom(level));
  _level->SetText(Localize::GetWithArgs(E_Localize::CharacterLevelWithMaxFormat, level, highestLevel));
  _cell->Find("level")->Get<Text>()->SetText(Localize::GetWithArgs(E_Localize::LevelUpFormat, level));
  _progress->SetValue(float(level) / float(highestLevel));
  // The limit is kept here, as Upgrade doesn't test it.
  _upgrade->SetInteractable(level < highestLevel);
}

void SampleBladePopup::ShowWorn(bool isWorn) {
  _badge->SetActive(isWorn);
  _equip->GetNode().Find("label")->Get<Text>()->SetText(
      Localize::Get(isWorn ? E_Localize::PetUnEquip : E_Localize::EQUIP));
}

/// Long lists are made when the player first wants to see them: the window opens faster.
void SampleBladePopup::FillPage(int32_t tab) {
  // An empty list counts as not yet made, and a filled one is left alone. The other two tabs need
  // nothing here.
  if (tab == Smiths && _smiths->Count() == 0) _smiths->ShowAll();
  if (tab == Offers && _offers->Items().empty()) _offers->ShowAll();
}
