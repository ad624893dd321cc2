#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/RowCopies.h"

enum class E_Language : int32_t;

class LanguageSelectPopupItem : public Component {
public:
  void Initialize(E_Language language);
  E_Language Language() const { return _language; }
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }
  void Checked() { _check->SetActive(true); }
  void UnChecked() { _check->SetActive(false); }

private:
  E_Language _language{};
  Handle<Button> _button;
  Handle<Image> _icon;
  Handle<Text> _name;
  Handle<Node> _check;
  FIELDS(_button, _icon, _name, _check)
};

/// A flag for each language in which the tables have texts. It stores a confirmed choice and closes; to draw the screen
/// anew is the opener's business.
class LanguageSelectPopup : public PopupBase {
public:
  /// True where the language was changed.
  Task<bool> ShowAsync(E_Language current);

private:
  void Mark(E_Language language);
  Task<> ChooseAsync(E_Language language);

  Subject<> _subjectChanged;
  RowCopies<LanguageSelectPopupItem> _caches;
  Handle<LanguageSelectPopupItem> _template;
  FIELDS(_template)
};
