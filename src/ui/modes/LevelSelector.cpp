/*
 * Steps a level by one per press, keeps it between 1 and the highest, stores it on the device and
 * tells listeners.
 */
#include "ui/modes/LevelSelector.h"

#include <algorithm>

#include "base/screen/UIExtension.h"
#include "framework/save/SaveDataManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/E_Localize.h"

void LevelSelector::Awake() {
  ButtonClickEventHelper::OnClickEvent(_levelDown).Subscribe(this, [this] { Step(-1); });
  ButtonClickEventHelper::OnClickEvent(_levelUp).Subscribe(this, [this] { Step(1); });
}

void LevelSelector::Open(std::string preference, int32_t highest, std::optional<int32_t> first) {
  _preference = std::move(preference);
  _highest = std::max(1, highest);
  for (auto& button : {_levelDown, _levelUp}) button->GetNode().SetActive(_highest > 1);
  const int32_t remembered = SaveDataManager::Store().GetInt(_preference, -1);
  // A stored choice wins over `first`. Show clamps it: a stored 7 with a highest of 5 shows 5, and
  // the 7 stays stored until the next step.
  Show(remembered != -1 ? remembered : first.value_or(_highest));
}

void LevelSelector::Step(int32_t step) {
  // Level() is already new when listeners hear of the step.
  Show(_level + step);
  SaveDataManager::Store().SetInt(_preference, _level);
  _subjectChange.Send(step);
}

void LevelSelector::Show(int32_t level) {
  _level = std::clamp(level, 1, _highest);
  UIExtension::Set(_levelText, E_Localize::LevelUpFormat, _level);
  _levelDown->SetInteractable(_level > 1);
  _levelUp->SetInteractable(_level < _highest);
}
