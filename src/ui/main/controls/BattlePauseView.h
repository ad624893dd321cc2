#pragma once
#include "engine/core/Fields.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"

class RandomAbilityInventoryView;

/// Lies over a halted battle: go on, give up, and the abilities picked so far. Whoever runs the battle stops its time
/// on `OnPause`.
class BattlePauseView : public Component {
public:
  // Each does nothing where the view is in that state already.
  Task<> ShowAsync();
  Task<> HideAsync();
  bool IsShow() const { return _flagShow; }
  Observable<bool>& OnPause() { return _subjectPause; }
  /// The screen's pause button.
  const Handle<::Button>& Button() const { return _showButton; }

  // Their features wire these; a button shows from then on.
  Observable<>& WireSetting();
  Observable<>& WireDamageMeter();
  const Handle<RandomAbilityInventoryView>& Abilities() const { return _randomAbilityInventoryView; }

  void VisitFields(FieldVisitor& visitor) override;

protected:
  void Awake() override;

private:
  Task<> GiveUpAsync();

  Subject<bool> _subjectPause;
  bool _flagShow = false, _hasDamageMeter = false;

  Handle<CanvasGroup> _canvasGroup;
  Handle<::Button> _showButton, _hideButton, _exitButton, _setting, _damageMeter;
  Handle<RandomAbilityInventoryView> _randomAbilityInventoryView;
};
