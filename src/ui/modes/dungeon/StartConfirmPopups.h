#pragma once
#include <string>

#include "domain/data/world/DataWorld.h"
#include "domain/userdata/item/UserItemModel.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"

/// Asks which of two ways into a fight the player takes: 0 for the plain one, 1 for the one that costs an item, -1 for
/// neither. It neither checks nor takes the item.
class StartConfirmPopup : public PopupBase {
protected:
  Task<int32_t> AskAsync(Ref<UserItemModel> needItem);

  Handle<Text> _title;
  Handle<Image> _itemIcon;
  Handle<Button> _btnStart, _btnPaid, _close;
  FIELDS(_title, _itemIcon, _btnStart, _btnPaid, _close)
};

/// The other way is a battle in which the time runs faster.
class BattleStartConfirmPopup : public StartConfirmPopup {
  Handle<Text> _tip, _desc;
  FIELDS(_tip, _desc)

public:
  Task<int32_t> ShowAsync(Ref<DataWorld> world, Ref<UserItemModel> needItem);
};

/// The other way is no battle at all.
class FastClearConfirmPopup : public StartConfirmPopup {
public:
  Task<int32_t> ShowAsync(std::string title, Ref<UserItemModel> needItem);
};
