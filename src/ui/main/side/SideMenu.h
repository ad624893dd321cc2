#pragma once
#include "engine/core/Fields.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

class BattleManager;
class SideSubMenuBox;

/// A button along the screen's edges or in its sub menu, with its badge. It is known by its id in the prefab, and
/// hidden until a feature wires it:
///
///   ui.Side("gifts").Wire([] { return OpenWindow<GiftPopup>(); });
class SideButton : public Component {
public:
  /// A press takes the badge off, and runs the handler, which may give a task.
  template <class Handler>
  SideButton& Wire(Handler handler) {
    Clicks().Subscribe(this, [this] { SetNew(false); });
    _button->OnClick().Subscribe(this, std::move(handler));
    return *this;
  }
  /// For a view that listens, and keeps the badge, by itself: the presses.
  Observable<>& Clicks();
  bool IsWired() const { return _isWired; }
  /// For a button that is only there at times. It is offered unless somebody says otherwise.
  void SetOffered(bool offered);

  void SetNew(bool isNew) { _new->SetActive(isNew); }
  bool IsNew() const { return _new->IsSelfActive(); }
  /// A few characters on the button's upper edge, as a time that is left; empty for none.
  void SetNote(std::string note);
  /// As a touch does, but also while it is locked.
  void Click() { _button->Click(); }

  const Handle<::Button>& Button() const { return _button; }
  const Handle<Text>& Label() const { return _label; }
  const Handle<Node>& NewMark() const { return _new; }
  const Handle<Image>& Icon() const { return _icon; }

private:
  bool _isWired = false, _isOffered = true;

  Handle<::Button> _button;
  Handle<Node> _new;
  Handle<Text> _label, _note;
  Handle<Image> _icon;
  FIELDS(_button, _new, _label, _note, _icon)
};

/// Knows the side buttons below its node, and keeps their locks up to date.
class SideMenu : public Component {
public:
  SideButton& Get(const std::string& id) const;
  const Handle<SideSubMenuBox>& SubMenu() const { return _sideSubMenuBox; }
  void InitializeLocks(BattleManager& battle);
  /// When all buttons are wired.
  Task<> InitializeSubMenuAsync();

  void VisitFields(FieldVisitor& visitor) override;

private:
  mutable Map<std::string, Handle<SideButton>> _buttons;  // found at the first call
  Handle<SideSubMenuBox> _sideSubMenuBox;
};
