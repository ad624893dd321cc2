/*
 * Fills the scrolling list of missions and passes a touch on a row to whoever subscribes to the
 * list's subject. A call for the category that already shows adds only the missions past those it
 * has, while another category replaces the whole list.
 */
#include "ui/mission/MissionPopupListView.h"
#include "master/define/MissionEnums.h"

void MissionPopupListViewItem::OnCreated(const Data& data, int32_t index) {
  ListItemViewAnimation::OnCreated(data, index);
  // Reads _data at the touch, so a row that UpdateData has refilled sends the mission it shows
  // now.
  _missionView->OnClick().Subscribe(this, [this] { Context()->SubjectClick.Send(Ref(_data.Data)); });
}

void MissionPopupListViewItem::UpdateData(const Data& data) {
  _data = data;
  _missionView->InitializeAsync(data.Data, nullptr).Forget();
}

Task<> MissionPopupListView::InitializeAsync(List<Ref<UserMissionModel>> missions, E_MissionCategory category) {
  if (!Context()) Initialize();
  // exchange gives back the old category. With 5 rows and 7 missions of the same category, the
  // loop starts at 5 and adds two.
  const bool isOther = std::exchange(_category, category) != category;
  List<MissionPopupListData> added;
  for (int32_t i = isOther ? 0 : DataList().Count(); i < missions.Count(); ++i) added.Add({missions[i]});
  isOther ? SetList(added) : AddList(added);  // who has scrolled down to claim stays there
  UpdateViews();
  co_return;
}

Handle<Node> MissionPopupListView::GetListItem() {
  const bool endsAtADate = _category == E_MissionCategory::Period || _category == E_MissionCategory::CreateTime;
  return endsAtADate ? _templateForPeriod : OwnTemplate();
}
