#pragma once
#include <string>
#include <vector>

#include "engine/core/Subject.h"
#include "engine/ui/widgets/Toggle.h"

/// Keeps one of the tabs below it open, and the page that belongs to it. A tab is a `Toggle` whose two states show the
/// caption each in its own way.
class TabBar : public ToggleGroup {
public:
  /// The open tab, counted from 0.
  int32_t Current() const { return _current; }
  /// Opens a tab and shows its page; with `notify` it tells `OnSelect`, also where the tab is open already.
  void Select(int32_t index, bool notify = true);
  /// By the player or by code. A tab that is open can't be touched again.
  Observable<int32_t>& OnSelect() { return _subjectSelect; }

  const std::vector<Maybe<Toggle>>& Tabs() const { return _tabs; }
  /// Writes them for both states; tabs without a caption here keep theirs.
  void SetCaptions(const std::vector<std::string>& captions);
  /// The same width for all.
  void SetTabWidth(float width);
  FIELDS(_current, _tabs, _pages)

protected:
  void OnFieldsSet() override;

private:
  int32_t _current = 0;
  std::vector<Maybe<Toggle>> _tabs;  // without any: all below, in their order
  std::vector<Maybe<Node>> _pages;   // of the tabs in their order
  Subscriptions _clicks;
  Subject<int32_t> _subjectSelect;
};
