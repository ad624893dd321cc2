#pragma once
#include "base/device/OptionSaveData.h"
#include "base/device/PerformanceController.h"
#include "base/device/ScreenResolutionController.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "framework/popup/PopupBase.h"

struct OptionListViewData : Object {
  int32_t Value = 0;
  std::string Name;  ///< Of the enum's member.
  bool IsSelected = false;
};

struct OptionListViewContext : Object {
  Subject<Ref<OptionListViewData>> SubjectClick;
  bool HasClickSound = false;
};

class OptionListViewItem : public ListItemViewAnimation<Ref<OptionListViewData>, OptionListViewContext> {
public:
  void OnCreated(const Data& data, int32_t index) override;
  void UpdateData(const Data& data) override;

private:
  Data _data;
  Handle<Button> _button;
  Handle<Text> _text;
  Handle<Node> _selected;
  FIELDS(_button, _text, _selected)
};

class OptionListView : public VerticalListView<OptionListViewItem> {};

/// Lets the player pick the value of one option from a list. Each pick takes effect at once; the options are saved when
/// the window closes.
class OptionListPopup : public PopupBase {
protected:
  Task<> ChooseAsync(List<Ref<OptionListViewData>> entries, int32_t OptionSaveData::* option,
                     std::function<void(int32_t)> apply, bool hasClickSound);

private:
  Handle<OptionListView> _listView;
  FIELDS(_listView)
};

class GraphicsListPopup : public OptionListPopup {
public:
  Task<> ShowAsync(List<PerformanceType> values);
};

class ResolutionListPopup : public OptionListPopup {
public:
  Task<> ShowAsync(List<ResolutionType> values);
};
