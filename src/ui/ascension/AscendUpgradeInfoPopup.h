/*
 * Declares a read-only list window and its row; the caller hands in the upgrades, and the window
 * makes one row for each.
 */
#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/RowCopies.h"

class DataAscendUpgrade;
class UserAscendUpgradeModel;

class AscendUpgradeInfoPopupItem : public Component {
  Handle<Text> _text, _count;
  Handle<Image> _icon;
  FIELDS(_text, _count, _icon)

public:
  Task<> InitializeAsync(Ref<DataAscendUpgrade> data);
};

/// What each upgrade of the account gives now.
class AscendUpgradeInfoPopup : public PopupBase {
  // Made at run time from `_template`, which is why it is left out of FIELDS while the template is
  // in it.
  RowCopies<AscendUpgradeInfoPopupItem> _entries;
  Handle<AscendUpgradeInfoPopupItem> _template;
  Handle<Button> _close;
  FIELDS(_template, _close)

public:
  Task<> ShowAsync(List<Ref<UserAscendUpgradeModel>> upgrades);
};
