#pragma once
#include "domain/userdata/mission/UserMissionModel.h"
#include "engine/core/DateTime.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/TabButtonController.h"
#include "ui/mission/MissionPopupListView.h"

enum class E_MissionCategory : int32_t;
class MissionManager;

/// The battle's missions, a tab for each category. A touch claims one that is complete, and shows the way to one that
/// isn't. It closes when a new day has brought new missions.
class MissionPopup : public PopupBase {
public:
  /// Opens at a tab, or at the one that was looked at last.
  Task<> ShowAsync(Ref<MissionManager> manager, std::optional<E_MissionCategory> tab = {});
  /// Opens one at the challenges, and ends when it has closed.
  static Task<> ShowChallengesAsync();
  void SetTab(E_MissionCategory mission);
  void UpdateView(E_MissionCategory category, const Ref<MissionManager>& manager);
  void ShowRemainTime();
  bool UseBasePopupFrame() const override { return false; }

private:
  void InitializeTabs();
  void FollowManager();
  Task<> TouchAsync(Ref<UserMissionModel> mission);
  Task<> ClaimAsync(Ref<UserMissionModel> mission);

  Ref<MissionManager> _manager;
  // Who claims one after the other must find each where it was: rows stay until the window closes, new ones come last.
  std::map<E_MissionCategory, List<Ref<UserMissionModel>>> _rows;
  E_MissionCategory _currentCategory{};
  DateTime _endTime;
  bool _isClaiming = false;
  Subject<> _subjectLeave;

  Handle<MissionPopupListView> _listView;
  Handle<Text> _remainTime, _extensionDesc;
  Handle<TabButtonController> _tab;
  Handle<Node> _periodButton, _newbieButton;
  Handle<Button> _btn_close;
  std::vector<Handle<Node>> _news;  // of the tabs, in their order
  FIELDS(_listView, _remainTime, _extensionDesc, _tab, _periodButton, _newbieButton, _btn_close, _news)
};
