#pragma once
#include <optional>

#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/ButtonData.h"
#include "framework/popup/PopupBase.h"

enum class E_Localize : int32_t;

/// A window that asks for one line, and stays until the line passes its test or the player gives up.
class TextInputPopup : public PopupBase {
protected:
  /// Shows the window with a button to close it and this one. Answers the accepted line, or an empty one.
  Task<std::string> AskAsync(ButtonData confirm, bool isConfirmFirst = false);
  /// What is wrong with the line; nothing where it is accepted.
  virtual std::optional<E_Localize> FaultOf(const std::string& line) const = 0;

  Handle<InputField> _inputField;
  Handle<Text> _placeholderText, _tipText;
  FIELDS(_inputField, _placeholderText, _tipText)
};

/// Asks for a code.
class InputNumberSimplePopup : public TextInputPopup {
public:
  Task<std::string> ShowAsync(std::string title);

private:
  std::optional<E_Localize> FaultOf(const std::string& line) const override;
};
