#pragma once
#include "domain/userdata/mission/UserMissionModel.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "ui/main/hud/QuestMissionView.h"

enum class E_MissionCategory : int32_t;

struct MissionPopupListData {
  Ref<UserMissionModel> Data;
};

struct MissionPopupListContext : Object {
  Subject<Ref<UserMissionModel>> SubjectClick;
};

class MissionPopupListViewItem : public ListItemViewAnimation<MissionPopupListData, MissionPopupListContext> {
public:
  void OnCreated(const Data& data, int32_t index) override;
  void UpdateData(const Data& data) override;

private:
  Data _data;
  Handle<QuestMissionView> _missionView;
  FIELDS(_missionView)
};

/// The missions of one category. Those that end at a date have a higher row, which tells it.
class MissionPopupListView : public VerticalListView<MissionPopupListViewItem> {
public:
  /// Of the category that shows already, the missions may only have grown in number.
  Task<> InitializeAsync(List<Ref<UserMissionModel>> missions, E_MissionCategory category);
  Observable<Ref<UserMissionModel>>& OnClick() { return Context()->SubjectClick; }

protected:
  Handle<Node> GetListItem() override;

private:
  E_MissionCategory _category{};
  Handle<Node> _templateForPeriod;
  FIELDS(_templateForPeriod)
};
