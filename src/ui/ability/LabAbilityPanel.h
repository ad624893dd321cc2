#pragma once
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/price/PayNeedCountView.h"
#include "ui/main/FullScreenPanel.h"

class DataLabAbility;
class DataLabAbilityGroup;
class UserDataModel;

/// One level of research: reached, next, or further away.
class LabAbilityListViewItem : public Component {
public:
  /// `isConnected`: another card follows.
  Task<> InitializeAsync(Ref<UserDataModel> user, Ref<DataLabAbility> data, int32_t currentLevel, bool isConnected);
  Task<> UpdateView(Ref<UserDataModel> user, int32_t currentLevel);
  /// Only the next level has the button.
  Observable<>& OnClick() { return _unlockButton->OnClick(); }
  const Ref<DataLabAbility>& Data() const { return _data; }

private:
  Ref<DataLabAbility> _data;
  bool _isConnected = false;

  Handle<Text> _needLevel, _name, _desc;
  Handle<Image> _icon;
  Handle<Node> _activateRoot, _deactivateRoot, _connectLine;
  Handle<Button> _unlockButton;
  Handle<PayNeedCountView> _payView;
  FIELDS(_needLevel, _name, _desc, _icon, _activateRoot, _deactivateRoot, _connectLine, _unlockButton, _payView)
};

/// The levels of a line of research as a chain, scrolled to the one that is reached.
class LabAbilityListView : public Component {
public:
  Task<> InitializeAsync(int32_t groupId, Ref<UserDataModel> user, List<Ref<DataLabAbility>> items);
  Task<> UpdateView(Ref<UserDataModel> user);
  Observable<Handle<LabAbilityListViewItem>>& OnClick() { return _subjectClick; }

private:
  Subject<Handle<LabAbilityListViewItem>> _subjectClick;
  List<Handle<LabAbilityListViewItem>> _caches;
  int32_t _groupId = 0;

  Handle<LabAbilityListViewItem> _itemTemplate;
  Handle<ScrollView> _scroll;
  FIELDS(_itemTemplate, _scroll)
};

/// The lab: sells the levels of research in their order. They count for every hero.
class LabAbilityPanel : public FullScreenPanel {
public:
  /// Ends when it has faded in.
  Task<> ShowAsync();
  Task<> InitializeAsync(Ref<DataLabAbilityGroup> group);

protected:
  void Awake() override;

private:
  Task<> ResearchAsync(Ref<DataLabAbility> data);
  Task<> VisitMissionsAsync();
  Task<> RefreshAsync();
  void ShowPoints();

  Ref<DataLabAbilityGroup> _group;

  Handle<Text> _title, _tip, _point;
  Handle<Image> _pointIcon;
  Handle<Button> _quest, _info;
  Handle<LabAbilityListView> _listView;
  FIELDS(_title, _tip, _point, _pointIcon, _quest, _info, _listView)
};
