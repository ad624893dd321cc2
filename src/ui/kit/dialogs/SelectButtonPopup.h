#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/scene/Component.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/paint/Sprite.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/RowCopies.h"

class DataRewardItem;

/// One of the things to choose from.
struct SelectButtonEntity {
  std::string Text;
  Ref<::Sprite> Sprite;  ///< May be null.
  bool IsNew = false;
  std::string Note;                  ///< Below the text; may be empty.
  List<Ref<DataRewardItem>> Prizes;  ///< What the choice pays.
};

class SelectButtonPopupItem : public Component {
public:
  /// With `autofont` in the font that suits the text's script.
  void Initialize(int32_t index, const SelectButtonEntity& entity, bool autofont);
  void Initialize(int32_t index, std::string text, bool autofont) {
    Initialize(index, SelectButtonEntity{std::move(text)}, autofont);
  }
  int32_t Index() const { return _index; }
  void Checked() { _check->SetActive(true); }
  void UnChecked() { _check->SetActive(false); }
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }

private:
  int32_t _index = 0;

  Handle<Button> _button;
  Handle<Text> _text;
  Maybe<Text> _note;
  Maybe<Image> _image;
  Maybe<Node> _ground;  // of the image
  Handle<Node> _check;
  Maybe<Node> _new;
  Maybe<Image> _prize;
  RowCopies<Image> _prizes;
  FIELDS(_button, _text, _note, _image, _ground, _check, _new, _prize)
};

/// Lets the player pick one of a list, and answers its index. Closed without a pick it answers `select`, the one that
/// was checked; -1 checks none.
class SelectButtonPopup : public PopupBase {
public:
  using Entity = SelectButtonEntity;

  Task<int32_t> ShowAsync(std::string title, List<std::string> items, int32_t select, bool autoFont = false);
  Task<int32_t> ShowAsync(std::string title, List<Entity> items, int32_t select, bool autoFont = false);

private:
  void Check(int32_t index);

  int32_t _choice = -1;
  Subject<> _subjectPick;
  RowCopies<SelectButtonPopupItem> _caches;

  Handle<SelectButtonPopupItem> _template;
  Handle<ScrollView> _scroll;
  float _mostHeight = 1000;  // a longer list scrolls
  FIELDS(_template, _scroll, _mostHeight)
};

/// The same with lower rows, for long lists.
class SelectButtonListPopup : public SelectButtonPopup {};
using SelectButtonListPopupItem = SelectButtonPopupItem;
