#pragma once
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/layout/Stack.h"
#include "engine/ui/widgets/Button.h"
#include "framework/list/ListItemViewBase.h"

/// A row with a header that opens and closes an area below it, by sliding. It begins closed, as high as its header.
class ToggleSlideItem : public ListItem {
public:
  bool IsOpend() const { return _isOpen; }
  Observable<>& OnClick() { return _button->OnClick(); }

  Task<> ToggleAnimationAsync() { return _isOpen ? CloseAnimationAsync() : OpenAnimationAsync(); }
  Task<> OpenAnimationAsync();
  Task<> CloseAnimationAsync();

  /// Before it opens, and after it has closed.
  virtual Task<> OnOpened() { co_return; }
  virtual Task<> OnClosed() { co_return; }
  FIELDS(_extendLayoutGroup, _button, _animationTime, _openActivateList, _closeActivateList, _extendRootcanvasGroup)

protected:
  /// How high the row is while it is open: what the area needs, unless a row knows better.
  virtual float GetContentHeight();
  void OnFieldsSet() override;

private:
  void ActivateObject(bool isOpen);
  Task<> SlideAsync(float height);

  Handle<Stack> _extendLayoutGroup;
  Handle<Button> _button;
  float _animationTime = 0.2f;
  std::vector<Maybe<Node>> _openActivateList, _closeActivateList;  // show while it is open, or while it is closed
  Maybe<CanvasGroup> _extendRootcanvasGroup;
  bool _isOpen = false, _isSetUp = false;
};

template <class D, class C = NoContext>
using ToggleSlideListItemView = ListItemViewBase<D, C, ToggleSlideItem>;
