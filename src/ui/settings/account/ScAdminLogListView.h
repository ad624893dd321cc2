#pragma once
#include "domain/userdata/log/LogEntities.h"
#include "engine/scene/Component.h"
#include "engine/ui/lists/RecyclingList.h"
#include "engine/ui/lists/ScrollSnapOptions.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"

struct ScAdminLogListContext : Object {
  Subject<Ref<LogEntityBase>> SubjectClick;
};

struct ScAdminLogListData {
  Ref<LogEntityBase> Data;
  bool Selected = false;
};

class ScAdminLogListViewItem : public ListItemViewAnimation<ScAdminLogListData, ScAdminLogListContext> {
public:
  void OnCreated(const Data& data, int32_t index) override;
  void UpdateData(const Data& data) override;

private:
  Data _data;
  Handle<Text> _time, _desc;
  Maybe<Button> _button;
  Handle<Node> _mark;
  FIELDS(_time, _desc, _button, _mark)
};

/// Entries of a player's log, each with its time and header.
class ScAdminLogListView : public VerticalListView<ScAdminLogListViewItem> {
public:
  /// The entry at `index` is marked and scrolled to; none where that is below 0.
  Task<> InitializeAsync(List<Ref<LogEntityBase>> logs, int32_t index);
  Observable<Ref<LogEntityBase>>& OnClick() { return Context()->SubjectClick; }
  /// To the upper edge.
  void ScrollTo(int32_t index) { RecyclingList::ScrollTo(index, {.Mode = ScrollSnapMode::TopLeft}); }
};

/// Marks a line about the player in the operators' screens.
class ScAdminUserStatusItem : public Component {};
