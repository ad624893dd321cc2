#pragma once
#include "ui/kit/dialogs/TextInputPopup.h"

class UserDataModel;

/// Asks for a coupon's code, and tests no more than its length.
class CouponPopup : public InputNumberSimplePopup {
public:
  /// Empty where the player has closed the window. What was typed before and refused stands there to be changed.
  Task<std::string> ShowAsync(Ref<UserDataModel> userDataModel, std::string typed = "");
};
