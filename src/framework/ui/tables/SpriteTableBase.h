#pragma once
#include "engine/core/FieldType.h"
#include "engine/ui/paint/Sprite.h"
#include "framework/ui/tables/TableFiles.h"
#include "framework/ui/tables/TableKey.h"

/// Gives each kind of thing its picture, from "SpriteTable/NAME.xml" of the content folder, an atlas whose sprites are
/// named like the keys:
///
///   class PayIconTable : public SpriteTableBase<PayIconTable, E_PayType> {};
///   icon->SetSprite(PayIconTable::Get()[E_PayType::Gem]);
///
/// What the file doesn't name has none.
template <class T, class K>
class SpriteTableBase {
public:
  /// Read at the first call; again at each one while the file is missing.
  static const T& Get() {
    static T table;
    if (!table._dic) table._dic = ByTableKey<K>(TypeName<T>(), TableFiles::ReadSprites(TypeName<T>()));
    return table;
  }

  Ref<Sprite> operator[](K key) const { return _dic ? _dic.Get(key) : nullptr; }
  /// Null while the file is missing.
  const Map<K, Ref<Sprite>>& GetValues() const { return _dic; }

private:
  Map<K, Ref<Sprite>> _dic = nullptr;
};
