#pragma once
#include "domain/data/ability/DataCharacterAbility.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "framework/popup/PopupBase.h"
#include "ui/ability/RandomAbilityInventoryView.h"
#include "ui/kit/icons/CharacterAbilityIconView.h"

class UserCharacterModel;

/// One pick of the run.
struct RandomAbilitySelectInfoPopupListData {
  int32_t Level = 0;  ///< Its number, from 1; 0 for a bonus.
  Ref<DataCharacterAbility> Select;
  AbilityList List;  ///< All that were on offer.
};

struct RandomAbilitySelectInfoPopupListContext : Object {
  Subject<Ref<DataCharacterAbility>> SubjectClick;
};

/// The abilities of one offer; those that were passed over are darkened.
class RandomAbilitySelectInfoPopupListViewItem
    : public ListItemViewAnimation<RandomAbilitySelectInfoPopupListData, RandomAbilitySelectInfoPopupListContext> {
public:
  void OnCreated(const Data& data, int32_t index) override;
  void UpdateData(const Data& data) override;

private:
  std::vector<Handle<CharacterAbilityIconView>> _iconViews;  // each alone in a box, by which it is hidden
  Handle<Text> _level, _desc;
  FIELDS(_iconViews, _level, _desc)
};

class RandomAbilitySelectInfoPopupListView : public VerticalListView<RandomAbilitySelectInfoPopupListViewItem> {
public:
  Task<> InitializeAsync(List<RandomAbilitySelectInfoPopupListData> rows);
  Observable<Ref<DataCharacterAbility>>& OnClick() { return Context()->SubjectClick; }
};

/// The picks of the run so far, each with what was on offer for it.
class RandomAbilitySelectInfoPopup : public PopupBase {
public:
  Task<> ShowAsync(Ref<UserCharacterModel> character);

private:
  Handle<RandomAbilityInventoryView> _randomAbilityView;
  Handle<RandomAbilitySelectInfoPopupListView> _listView;
  Handle<Button> _close;
  Handle<Node> _empty;
  FIELDS(_randomAbilityView, _listView, _close, _empty)
};
