#pragma once
#include <optional>
#include <string>

#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"

/// A level between two buttons, from 1 up to the highest that is open. The device remembers the choice. Its piece is
/// `LevelStepper`.
class LevelSelector : public Component {
public:
  /// Where nothing is remembered under `preference` it begins at `first`, or else at the highest.
  void Open(std::string preference, int32_t highest, std::optional<int32_t> first = {});
  int32_t Level() const { return _level; }
  /// With the step: 1 or -1.
  Observable<int32_t>& OnChange() { return _subjectChange; }

protected:
  void Awake() override;

private:
  void Step(int32_t step);
  void Show(int32_t level);

  std::string _preference;
  int32_t _level = 1, _highest = 1;
  Subject<int32_t> _subjectChange;

  Handle<Button> _levelDown, _levelUp;
  Handle<Text> _levelText;
  FIELDS(_levelDown, _levelUp, _levelText)
};
