/*
 * Declares the gift window, which is a popup with a vertical list, and the data that passes
 * between them. Each row holds one gift and a flag for whether it was opened. The rows share one
 * list context, whose subject carries the handle of a row; the list exposes that subject, so the
 * window can listen in one place and hand the row to its opening task.
 */
#pragma once
#include "domain/cloud/remote/DataRemoteGiftEntity.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/reward/RewardIconView.h"

class GiftPopupListViewItem;

struct GiftPopupListData : Object {
  GiftPopupListData(Ref<DataRemoteGiftEntity> data, bool isOpened) : Data(std::move(data)), IsOpened(isOpened) {}
  Ref<DataRemoteGiftEntity> Data;
  bool IsOpened;
};

struct GiftPopupListContext : Object {
  // Carries the row itself and not just its gift, so a listener can read the gift and also mark
  // that row as opened.
  Subject<Handle<GiftPopupListViewItem>> SubjectClick;
};

class GiftPopupListViewItem : public ListItemViewAnimation<Ref<GiftPopupListData>, GiftPopupListContext> {
public:
  void OnCreated(const Data& data, int32_t index) override;
  void UpdateData(const Data& data) override;
  // Reads through the row's data, so the row must have been given some before this is called.
  const Ref<DataRemoteGiftEntity>& Gift() const { return _data->Data; }
  void Opened();
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }

private:
  Data _data;
  Handle<Text> _desc, _remain;
  Handle<RewardIconView> _rewardIconView;
  Handle<Node> _more, _rewarded;
  Handle<Text> _moreCount;
  Handle<Button> _button;
  FIELDS(_desc, _remain, _rewardIconView, _more, _moreCount, _rewarded, _button)
};

class GiftPopupListView : public VerticalListView<GiftPopupListViewItem> {
public:
  Task<> InitializeAsync(List<Ref<GiftPopupListData>> gifts);
  Observable<Handle<GiftPopupListViewItem>>& OnClick() { return Context()->SubjectClick; }
};

/// The mailbox as it is when the window opens, the newest first. Opened gifts stay in the list, marked.
class GiftPopup : public PopupBase {
public:
  Task<> ShowAsync() override;
  bool UseBasePopupFrame() const override { return false; }

private:
  Task<> OpenAsync(Handle<GiftPopupListViewItem> row);

  bool _isBusy = false;
  Handle<GiftPopupListView> _listView;
  Handle<Button> _btn_close;
  FIELDS(_listView, _btn_close)
};
