#pragma once
#include "framework/ui/TabButtonView.h"

/// Keeps one of its tabs open, and what belongs to it. Nothing is opened or closed before the screen calls `Toggle`.
///
///   <Tabs contents="#gear #runes"><Tab text="Gear"/><Tab text="Runes"/></Tabs>
///
/// Where a tab shows several nodes, bars stand between the tabs: contents="#gear #sort | #runes".
class TabButtonController : public Component {
public:
  /// With `sendEvent` it tells `OnTab`, also where the tab is open already. An index without a tab closes all.
  void Toggle(int32_t index, bool sendEvent = true);
  void ToggleWithoutSendEvent(int32_t index) { Toggle(index, false); }
  int32_t CurrentIndex() const { return _current; }
  /// By the player or by code; the contents change afterwards.
  Observable<int32_t>& OnTab() { return _subjectTab; }

  const std::vector<Handle<TabButtonView>>& Buttons() const { return _buttons; }
  /// Tabs beyond the list keep what they have.
  void SetButtonNames(const std::vector<std::string>& titles);
  void SetButtonIcons(const std::vector<Ref<Sprite>>& sprites);
  /// The same for all.
  void SetButtonWidth(float width);
  FIELDS(_buttons, _contents, _isAutoUpdateContent)

protected:
  void OnFieldsSet() override;
  void Awake() override;

private:
  using ContentList = std::vector<Maybe<Node>>;
  void UpdateContents();

  std::vector<Handle<TabButtonView>> _buttons;  // without any: all below, in their order
  std::vector<ContentList> _contents;           // of the tabs in their order
  bool _isAutoUpdateContent = true;
  int32_t _current = 0;
  Subject<int32_t> _subjectTab;
};
