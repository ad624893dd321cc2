#pragma once
#include "engine/ui/lists/TabBar.h"
#include "framework/ui/ButtonClickEventHelper.h"

/// Tabs with their sound: <Row><TabButtonController pages="#gear #runes"/><Tab text="Gear"/><Tab text="Runes"/></Row>.
class TabButtonController : public TabBar {
protected:
  void Awake() override {
    for (auto& tab : Tabs()) {
      if (tab) ButtonClickEventHelper::SetClickSound(tab, "se_tab");
    }
  }
};
