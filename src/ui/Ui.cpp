#include "ui/Ui.h"

#include "engine/core/TypeRegistry.h"
#include "ui/kit/dialogs/DescPopup.h"
#include "ui/kit/dialogs/TextInputPopup.h"
#include "ui/modes/ranking/ServerEventView.h"
#include "ui/modes/ranking/TopRankerView.h"
#include "ui/settings/account/ServerButton.h"
#include "ui/settings/account/ServerSelectPopup.h"
#include "ui/settings/account/TermOfServicePopup.h"
#include "ui/settings/account/UserNameChangePopup.h"

void Ui::RegisterTypes() {
  auto& types = TypeRegistry::Shared();
  types.Add<DescPopup, InputNumberSimplePopup>();
  types.Add<UserNameChangePopup, TermOfServicePopup, ServerButton, ServerSelectPopup, ServerSelectPopupItem>();
  types.Add<ServerEventView, ServerEventInfoPopup, TopRankerView, TopRankerViewItem>();
}
