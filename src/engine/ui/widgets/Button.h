#pragma once
#include <optional>

#include "engine/core/Subject.h"
#include "engine/core/Tween.h"
#include "engine/ui/Element.h"
#include "engine/ui/input/PointerHandler.h"

/// Makes the node around it clickable. While it is held down, its frame sinks by its lip.
class Button : public Element, public PointerHandler {
public:
  Observable<>& OnClick() { return _subjectClick; }
  /// As a touch does, with all listeners, but in any state: hidden and not interactable ones too.
  virtual void Click() { _subjectClick.Send(); }

  bool IsInteractable() const { return _interactable; }
  /// Otherwise touches end here without effect.
  void SetInteractable(bool interactable);
  /// Looks as if it weren't interactable, yet takes its touches: one tells what is missing.
  void SetGrey(bool grey);
  bool IsGrey() const { return _grey; }
  /// At the moment it only gives the player what is due. So it also takes a tap through the reward before, and one that
  /// may have been meant for what has just closed over it.
  bool Gives() const { return _gives; }
  void SetGives(bool gives) { _gives = gives; }

  /// Without a listener it is an ornament, as an icon is in a row: the touch goes to what it stands in.
  bool TakesPress() const override { return _subjectClick.HasSubscribers(); }
  void OnPointerDown(const PointerEvent&) override { Sink(true); }
  void OnPointerUp(const PointerEvent&) override { Sink(false); }
  void OnPointerExit(const PointerEvent&) override { Sink(false); }
  void OnPointerReturn(const PointerEvent&) override { Sink(true); }
  void OnPointerClick(const PointerEvent&) override;

  void Affect(Inherited& inherited) const override;
  FIELDS(_interactable)

protected:
  void OnDisable() override;
  void OnDestroy() override;

private:
  void Sink(bool down);

  bool _interactable = true, _grey = false, _gives = false;
  float _sunk = 0;  // 0 to 1
  std::optional<Tween> _sinking;
  Subject<> _subjectClick;
};
