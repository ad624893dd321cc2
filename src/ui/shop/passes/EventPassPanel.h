#pragma once
#include "ui/main/FullScreenPanel.h"

class EventPassClaims;
class EventPassListView;
class Image;
class Text;
class UserEventPassModel;

/// One event pass over the whole screen: its steps, the player's points, and the buttons that buy its paid lines. The
/// second of these shows only for a pass that has one. Points and time are those of the opening.
class EventPassPanel : public FullScreenPanel {
public:
  /// The scene's panel.
  static Task<> Open(Ref<UserEventPassModel> model);

  EventPassPanel();
  ~EventPassPanel() override;

  /// Ends when it has faded in.
  Task<> ShowAsync(Ref<UserEventPassModel> model);

  // Out of line, so that this header needn't include each view.
  void VisitFields(FieldVisitor& visitor) override;

protected:
  void Awake() override;

private:
  void ShowFacts();
  void CountWaiting() const;
  void SetPassButton(int32_t line, const Handle<Button>& button, const Handle<Text>& price) const;
  void SetPassButtons() const;

  Ref<UserEventPassModel> _model;
  Ref<EventPassClaims> _claims;  // of one showing

  Handle<Text> _title, _tip, _txtGold, _passPrice, _passPrice2, _endText, _point, _waitingCount;
  Handle<Button> _btn_pass, _btn_pass2, _btn_info, _waiting;
  Handle<Image> _pointIcon;
  Handle<Node> _myPointRoot, _timerRoot, _secondHeader, _passButtons;
  Handle<EventPassListView> _rewardListView;
};
