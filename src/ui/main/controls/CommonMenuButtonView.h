#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "master/define/AppEnums.h"

class UserCharacterModel;

/// One tab of the main menu. Its mark tells of something new behind it.
class CommonMenuButtonViewItem : public Component {
public:
  void Initialize();
  E_CommonMenu Menu() const { return _menu; }
  const Handle<::Button>& Button() const { return _button; }
  Observable<>& OnClick() { return _button->OnClick(); }

  bool IsFocus() const { return _focus && _focus->IsSelfActive(); }
  /// Takes the mark off the tab that gets the focus.
  void Focus(bool enable);
  void SetNewMark(bool on);
  void SetButtonEnable(bool enable);
  /// Shows the mark where more spare pieces of this grade are held than a fusion takes.
  bool CheckFusionNew(const UserCharacterModel& hero, int32_t grade);

protected:
  void Awake() override;

private:
  void WatchFusion();
  void WatchCharacter();
  void WatchShop();
  void WatchSkill();
  void WatchLeague();

  Subscriptions _dispose;

  E_CommonMenu _menu = E_CommonMenu::Battle;
  Handle<::Button> _button;
  Maybe<Node> _focus, _new;
  FIELDS(_menu, _button, _focus, _new)
};

/// The bar of tabs at the bottom of the main screen. Presses are dropped while the panels switch.
class CommonMenuButtonView : public Component {
public:
  Task<> InitiailzeAsync(E_CommonMenu menu);
  Observable<E_CommonMenu>& OnSelect() { return _subjectMenu; }
  E_CommonMenu CurrentMenu() const { return _currentMenu; }

  /// As a tap does: nothing where the tab is hidden or disabled.
  void InvokeButton(E_CommonMenu menu);
  void ShowTab(E_CommonMenu menu);
  void SetNewMark(E_CommonMenu menu, bool on);
  void SetButtonEnable(bool enable);
  /// For the rest of the bar's life.
  void DisableCommonMenu();

private:
  Handle<CommonMenuButtonViewItem> Find(E_CommonMenu menu) const;
  void Press(const Handle<CommonMenuButtonViewItem>& pressed);

  Subject<E_CommonMenu> _subjectMenu;
  Subscriptions _disable;
  E_CommonMenu _currentMenu = E_CommonMenu::Battle;
  bool _disableClick = false;

  std::vector<Handle<CommonMenuButtonViewItem>> _buttons;
  Handle<Node> _lock;
  FIELDS(_buttons, _lock)
};
