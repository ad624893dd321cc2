#pragma once
#include "domain/data/raid/DataRaidRoom.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Text.h"

/// Shows on the main screen while the player is in a raid, with its time once it has started.
class SideNotificationRaid : public Component {
public:
  void Initialize();
  void CheckRemainTime(const Ref<DataRaidRoom>& room);

private:
  void ShowRemainTime(const DataRaidRoom& room);

  Subscription _countdown;

  Handle<Text> _remainTime;
  FIELDS(_remainTime)
};
