/*
 * Declares the block list window and its row. The row only shows a name and passes on clicks; the
 * window decides what a click does.
 */
#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/RowCopies.h"

struct ChatBlockUserEntity;

class ChatBlockPopupItem : public Component {
  Handle<Text> _nick;
  Handle<Button> _button;
  FIELDS(_nick, _button)

public:
  void Initialize(const Ref<ChatBlockUserEntity>& user);
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }
};

/// The players whose lines this device doesn't show; each can be let in again.
class ChatBlockPopup : public PopupBase {
public:
  Task<> ShowAsync(List<Ref<ChatBlockUserEntity>> list);
  bool UseBasePopupFrame() const override { return false; }

private:
  // Both arguments are taken by value because the coroutine still uses them after its question has
  // been answered, when the caller's own may be gone.
  Task<> AskToUnblock(Ref<ChatBlockUserEntity> user, Handle<ChatBlockPopupItem> row);

  // One row for each entry handed to ShowAsync, made from `_template`.
  RowCopies<ChatBlockPopupItem> _rows;

  Handle<ChatBlockPopupItem> _template;
  Handle<Node> _emptyRoot;
  Handle<Button> _close;
  FIELDS(_template, _emptyRoot, _close)
};
