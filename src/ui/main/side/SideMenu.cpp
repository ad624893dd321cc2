/*
 * Side buttons stay hidden until a feature asks for their clicks. The menu looks them up by node
 * name in a map filled at the first call, and gives each lock below it the control of its content,
 * to be checked again at every game start. The sub menu is initialized before the button that
 * opens it is wired.
 */
#include "ui/main/side/SideMenu.h"

#include "battle/root/BattleManager.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/ContentsControlMaster.h"
#include "master/define/E_Contents.h"
#include "ui/main/side/ContentsButton.h"
#include "ui/main/side/SideSubMenuBox.h"

namespace {

/// The dungeon button opens with the first of its two contents.
E_Contents FirstDungeonOf(const ContentsControlManager& contents) {
  // An unlocked content wins, Challenge before Dungeon. With both locked the smaller Param1
  // decides: 30 against 50 gives Challenge, while a tie or a missing Challenge control gives
  // Dungeon.
  if (contents.IsUnlock(E_Contents::Challenge)) return E_Contents::Challenge;
  if (contents.IsUnlock(E_Contents::Dungeon)) return E_Contents::Dungeon;
  auto tower = contents.GetContentsControl(E_Contents::Challenge);
  auto dungeon = contents.GetContentsControl(E_Contents::Dungeon);
  bool isTowerFirst = tower && (!dungeon || tower->Master()->Param1 < dungeon->Master()->Param1);
  return isTowerFirst ? E_Contents::Challenge : E_Contents::Dungeon;
}

}  // namespace

Observable<>& SideButton::Clicks() {
  // The sound is set at the first call only. SetOffered then applies what was decided earlier, so
  // a button that was withdrawn before its wiring stays hidden.
  if (!std::exchange(_isWired, true)) ButtonClickEventHelper::SetClickSound(_button);
  SetOffered(_isOffered);
  return _button->OnClick();
}

void SideButton::SetOffered(bool offered) {
  _isOffered = offered;
  GetNode().SetActive(_isWired && _isOffered);
}

void SideButton::SetNote(std::string note) { _note->SetText(std::move(note)); }

void SideMenu::VisitFields(FieldVisitor& visitor) {
  Component::VisitFields(visitor);
  FIELDS_ONE(_sideSubMenuBox)
}

SideButton& SideMenu::Get(const std::string& id) const {
  if (_buttons.empty()) {
    for (auto& button : GetNode().GetAllBelow<SideButton>(true)) _buttons.Set(button->GetNode().Name(), button);
  }
  if (auto button = _buttons.Find(id)) return **button;
  throw std::out_of_range("there is no side button " + id);
}

void SideMenu::InitializeLocks(BattleManager& battle) {
  const ContentsControlManager& contents = *battle.Contents();
  for (auto& lock : GetNode().GetAllBelow<ContentsButton>(true)) {
    // The choice has to stand in the lock before its control is looked up by it.
    if (lock->Contents == E_Contents::Dungeon) lock->Contents = FirstDungeonOf(contents);
    lock->Initialize(contents.GetContentsControl(lock->Contents));
    battle.OnGameStart().Subscribe(lock.get(), [lock] { lock->Check(); });
  }
}

Task<> SideMenu::InitializeSubMenuAsync() {
  co_await _sideSubMenuBox->InitializeAsync();
  Get("more").Wire([box = _sideSubMenuBox] { return box->IsShow() ? box->HideAsync() : box->ShowAsync(); });
}
