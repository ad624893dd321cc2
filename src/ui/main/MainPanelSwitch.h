#pragma once
#include <functional>

#include "engine/scene/Component.h"
#include "ui/kit/BattlePanelBase.h"
#include "ui/main/controls/CommonMenuButtonView.h"

enum class E_CommonMenu : int32_t;

/// Brings up the panel behind a tab of the main menu, and takes the others down. Wishes that come meanwhile are
/// dropped.
class MainPanelSwitch : public Component {
public:
  /// Shows the tab, and makes its panel from Panel/NAME, hidden. `open(panel)` fills the panel and awaits its
  /// `ShowAsync`.
  template <class Panel, class Open>
  Handle<Panel> Wire(E_CommonMenu menu, Open open) {
    Handle<Panel> panel = MakePanel(std::string(TypeName<Panel>()))->template Get<Panel>();
    Add(menu, panel, [panel, open = Kept(std::move(open))] { return open(panel); });
    return panel;
  }
  /// The same for a panel that exists already.
  void Add(E_CommonMenu menu, Handle<BattlePanelBase> panel, std::function<Task<>()> open);
  /// Empty where no tab has one.
  template <class Panel>
  Handle<Panel> Find() const {
    for (auto& panel : _panels) {
      if (Handle<Panel> match = panel->template Get<Panel>()) return match;
    }
    return {};
  }

  Task<> ShowMainPanelAsync(E_CommonMenu menu);
  bool IsMainButtonLock() const { return _mainPanelLock; }
  const List<Handle<BattlePanelBase>>& MainPanels() const { return _panels; }
  bool IsShow(E_CommonMenu menu) const;
  bool IsAnyShow() const;

private:
  struct Tab {
    Handle<BattlePanelBase> Panel;
    std::function<Task<>()> Open;
  };

  Handle<Node> MakePanel(const std::string& name) const;
  Task<> SwitchAsync(E_CommonMenu menu);
  void Lock(bool locked);

  Map<E_CommonMenu, Tab> _tabs;
  List<Handle<BattlePanelBase>> _panels;
  bool _mainPanelLock = false;

  Handle<Node> _root;
  Handle<CommonMenuButtonView> _commonMenu;
  FIELDS(_root, _commonMenu)
};
