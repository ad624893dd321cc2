#pragma once
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "framework/popup/PopupBase.h"

class Button;
class Text;

/// One thing that may be drawn.
struct ProbInfoPopupListData {
  int32_t Grade = 0;  ///< 0 shows no colour.
  std::string Name;
  float Prob = 0;  ///< Of 1.
};

class ProbInfoPopupListViewItem : public ListItemViewAnimation<ProbInfoPopupListData> {
  Handle<Text> _name, _grade, _prob;
  FIELDS(_name, _grade, _prob)

public:
  void UpdateData(const ProbInfoPopupListData& data) override;
};

class ProbInfoPopupListView : public VerticalListView<ProbInfoPopupListViewItem> {
public:
  using Entity = ProbInfoPopupListData;

  /// It has ended when it returns.
  Task<> InitializeAsync(List<Entity> entities);
};

/// Lists all that a chest may hold with its chance, the lowest grade first. Its title is always the same.
class TreasureProbDetailPopup : public PopupBase {
public:
  /// In the order of the tables.
  static List<ProbInfoPopupListData> OddsOf(int32_t treasureGroupId);

  Task<> ShowAsync(std::string title, int32_t treasureGroupId);
  /// Only its button closes this one.
  Task<> ShowAsync(std::string title, List<ProbInfoPopupListData> data);
  void Initialize(const std::string& title, const List<ProbInfoPopupListData>& data);

private:
  Task<> WaitAsync();

  Handle<ProbInfoPopupListView> _probView;
  Handle<Button> _btn_close;
  FIELDS(_probView, _btn_close)
};
