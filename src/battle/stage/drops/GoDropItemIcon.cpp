/*
 * Sets an icon on a dropped item or treasure and throws the drop once that icon has come. Both
 * ways of initializing lead to the same subscription, which scales the sprite and calls Play. The
 * label text has to be settled before the throw, because the start of the fall reads it and an
 * empty one means no label. The label is handed back to the battle's overlay when the drop sets
 * off for the hero or is destroyed.
 */
#include "battle/stage/drops/GoDropItemIcon.h"

#include "base/util/IconLoader.h"
#include "battle/root/BattleManager.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataTreasure.h"
#include "engine/core/Format.h"
#include "engine/ui/paint/Sprite.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/item/ItemMaster.h"

void GoDropItemIcon::Initialize(Ref<::DataItem> dataItem) {
  _dataItem = std::move(dataItem);
  _itemName = IsPickUp() ? "" : Format("{0} x{1}", _dataItem->Name(), _dataItem->Count());
  float units = GlobalConfigMaster::GetFloat("DropIconSize", 1.1f);
  ThrowWithIcon(*_dataItem->IconLoader(), units, 1 / Sprite::PixelsPerUnit);
}

void GoDropItemIcon::Initialize(const Ref<DataTreasure>& dataTreasure) {
  ThrowWithIcon(*dataTreasure->IconLoader(), GlobalConfigMaster::GetFloat("DropIconSize", 110), 1);
}

bool GoDropItemIcon::IsPickUp() const {
  return _dataItem && _dataItem->Master() && _dataItem->Master()->ItemType == "BattleField";
}

void GoDropItemIcon::ThrowWithIcon(const IconLoader& icon, float width, float unitsPerPixel) {
  _spriteRenderer->GetNode().SetActive(false);
  icon.SpriteSubject().Subscribe(this, [this, width, unitsPerPixel](Ref<Sprite> sprite) {
    if (sprite) {
      _spriteRenderer->SetSprite(sprite);
      // Makes the icon `width` wide whatever its resolution: at width 110 and 1 unit per pixel, a
      // sprite of 220 pixels gets scale 0.5.
      _spriteRenderer->GetNode().SetLocalScale(width / (sprite->Pixels.Size.x * unitsPerPixel));
      _spriteRenderer->GetNode().SetActive(true);
    }
    // Outside the check, so a drop whose sprite came back null is thrown too, with its renderer
    // still hidden.
    Play();
  });
}

void GoDropItemIcon::OnFallDownStart() {
  auto& battle = BattleManager::Instance();
  if (_itemName.empty() || !battle || !battle->Overlay()) return;
  // A repeated throw must not lose the handle of a label that is still out.
  ReturnLabel();
  _textView = battle->Overlay()->SpawnFieldTextView(_textTrm, _itemName);
}

void GoDropItemIcon::ReturnLabel() {
  // Clearing the member first makes a second call harmless, as when the drop flies off and is
  // destroyed later.
  auto label = std::exchange(_textView, nullptr);
  auto& battle = BattleManager::Instance();
  if (label && battle && battle->Overlay()) battle->Overlay()->ReturnFieldTextView(label);
}
