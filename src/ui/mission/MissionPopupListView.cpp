#include "ui/mission/MissionPopupListView.h"
#include "master/define/MissionEnums.h"

void MissionPopupListViewItem::OnCreated(const Data& data, int32_t index) {
  ListItemViewAnimation::OnCreated(data, index);
  _missionView->OnClick().Subscribe(this, [this] { Context()->SubjectClick.Send(Ref(_data.Data)); });
}

void MissionPopupListViewItem::UpdateData(const Data& data) {
  _data = data;
  _missionView->InitializeAsync(data.Data, nullptr).Forget();
}

Task<> MissionPopupListView::InitializeAsync(List<Ref<UserMissionModel>> missions, E_MissionCategory category) {
  _category = category;
  if (!Context()) Initialize();
  SetList(missions.Select([](auto& model) { return MissionPopupListData{model}; }));
  co_return;
}

Handle<Node> MissionPopupListView::GetListItem() {
  const bool endsAtADate = _category == E_MissionCategory::Period || _category == E_MissionCategory::CreateTime;
  return endsAtADate ? _templateForPeriod : OwnTemplate();
}
