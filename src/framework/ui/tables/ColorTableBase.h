#pragma once
#include "engine/core/FieldType.h"
#include "framework/ui/tables/TableFiles.h"
#include "framework/ui/tables/TableKey.h"

/// Gives each kind of thing its colour, from "ColorTable/NAME.json" of the content folder:
///
///   class SkillGradeColorTable : public ColorTableBase<SkillGradeColorTable, int32_t> {};
///   frame->SetColor(SkillGradeColorTable::Get()[grade]);
///
/// What the file doesn't name is white.
template <class T, class K>
class ColorTableBase {
public:
  /// Read at the first call; again at each one while the file is missing.
  static const T& Get() {
    static T table;
    if (!table._dic) table._dic = ByTableKey<K>(TypeName<T>(), TableFiles::ReadColors(TypeName<T>()));
    return table;
  }

  Color operator[](K key) const { return _dic ? _dic.Get(key) : Color(); }
  /// Null while the file is missing.
  const Map<K, Color>& GetValues() const { return _dic; }

private:
  Map<K, Color> _dic = nullptr;
};
