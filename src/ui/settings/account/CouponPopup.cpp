/*
 * Asks for a coupon code: puts the earlier text back into the field, sets the title and leaves the
 * rest to the inherited `AskAsync`, whose answer it passes on.
 */
#include "ui/settings/account/CouponPopup.h"

#include "framework/popup/ButtonData.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

Task<std::string> CouponPopup::ShowAsync(Ref<UserDataModel>, std::string typed) {
  _inputField->SetText(std::move(typed));
  SetTitle(Localize::Get(E_Localize::CouponTitle));
  // Only a configured position of 1 gives false here; any other value gives true.
  return AskAsync({Localize::Get(E_Localize::UseCoupon), ButtonType::Yes},
                  GlobalConfigMaster::GetInt(E_GlobalConfig::ButtonYesNoPosition) != 1);
}
