/*
 * Builds a row for each entry, marks the current choice and returns the index picked, or `select`
 * if the window closes without a pick. Plain texts are wrapped into entries and take the same
 * path.
 */
#include "ui/kit/dialogs/SelectButtonPopup.h"

#include "base/device/OptionSaveData.h"
#include "ui/kit/UIExtensionIcons.h"

void SelectButtonPopupItem::Initialize(int32_t index, const SelectButtonEntity& entity, bool autofont) {
  _index = index;
  autofont ? UIExtension::SetWithAutoFont(_text, entity.Text) : UIExtension::Set(_text, entity.Text);
  // Rows are reused, so each part is set anew, even to nothing. Those tested for null are
  // optional.
  if (_image) _image->SetSprite(entity.Sprite);
  if (_ground) _ground->SetActive(bool(entity.Sprite));
  UIExtension::SetOrHide(_note, entity.Note);
  if (_new) _new->SetActive(entity.IsNew);
  UnChecked();
  if (!_prize) return;
  for (size_t i = 0; auto& prize : _prizes.Resize(_prize, entity.Prizes.size()))
    UIExtension::LoadIcon(prize, entity.Prizes[i++]);
}

Task<int32_t> SelectButtonPopup::ShowAsync(std::string title, List<std::string> items, int32_t select, bool autoFont) {
  List<Entity> entries;
  for (auto text : items) entries.Add({text});
  return ShowAsync(std::move(title), entries, select, autoFont);
}

Task<int32_t> SelectButtonPopup::ShowAsync(std::string title, List<Entity> items, int32_t select, bool autoFont) {
  SetTitle(title);
  for (int32_t index = 0; auto& row : _caches.Resize(_template, items.size())) {
    row->Initialize(index, items[size_t(index)], autoFont);
    row->OnClick().Subscribe(this, [this, index] {
      // The choice is stored before the signal that closes the window, since ShowAsync returns
      // `_choice`.
      Check(index);
      _subjectPick.Send();
    });
    ++index;
  }
  // Comes after the loop, as Check and FitHeight both work on the filled rows.
  Check(select);
  UIExtension::FitHeight(*_scroll, _mostHeight);

  co_await AddBottomCloseButtonAsync();
  // The -1 only closes the window; the answer travels in `_choice`.
  AddCloseTask(_subjectPick.First(), -1);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  OptionSaveData::Instance()->Save();
  co_await HideAsync();
  co_return _choice;
}

void SelectButtonPopup::Check(int32_t index) {
  _choice = index;
  for (auto& row : _caches.Shown()) row->Index() == index ? row->Checked() : row->UnChecked();
}
