#pragma once
#include <optional>

#include "engine/core/Tween.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"

/// The base of the panels behind the main tabs. It fades on the real clock, and the back key presses its back button
/// while it shows. Showing and hiding of one panel must not overlap.
class BattlePanelBase : public Component {
public:
  /// The back button of any panel was pressed: the main menu answers as to a press on its battle tab.
  static Observable<>& OnBack();
  Observable<>& OnShow() { return _subjectShowComplete; }  ///< After the fade.
  Observable<>& OnHide() { return _subjectHide; }          ///< Before the fade.

  bool IsShow() const { return _isShow; }
  void SetIsShow(bool isShow) { _isShow = isShow; }
  /// For a panel that fills itself once, before it first shows.
  bool IsInitialized() const { return _isInitialized; }
  void SetIsInitialized(bool isInitialized) { _isInitialized = isInitialized; }

  // Each ends at once where the panel is in that state already.
  virtual Task<> ShowAsync();
  virtual Task<> HideAsync();

protected:
  void Awake() override { SetAndroidBack(); }
  virtual void SetAndroidBack();
  // A panel does its own work in these, and then awaits the base's.
  virtual Task<> OnShowAsync();
  virtual Task<> OnHideAsync();

  Handle<CanvasGroup> _root;
  Maybe<Button> _back;
  Subject<> _subjectShowComplete, _subjectHide;
  FIELDS(_root, _back)

private:
  Tween Fade(float from, float to);

  bool _isShow = false, _isInitialized = false;
  std::optional<Tween> _tw;
};
