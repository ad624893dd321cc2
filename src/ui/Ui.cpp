#include "ui/Ui.h"

#include "engine/core/TypeRegistry.h"
#include "ui/kit/KitTypes.h"
#include "ui/main/MainTypes.h"
#include "ui/modes/ranking/ServerEventView.h"
#include "ui/modes/ranking/TopRankerView.h"
#include "ui/reward/RewardTypes.h"
#include "ui/settings/account/ServerButton.h"
#include "ui/settings/account/ServerSelectPopup.h"
#include "ui/settings/account/TermOfServicePopup.h"
#include "ui/settings/account/UserNameChangePopup.h"

void Ui::RegisterTypes() {
  auto& types = TypeRegistry::Shared();
  RegisterKitTypes();
  RegisterRewardTypes();
  RegisterMainTypes();
  types.Add<UserNameChangePopup, TermOfServicePopup, ServerButton, ServerSelectPopup, ServerSelectPopupItem>();
  types.Add<ServerEventView, ServerEventInfoPopup, TopRankerView, TopRankerViewItem>();
}
