#pragma once
#include <string>

#include "engine/core/Handle.h"
#include "engine/core/List.h"

enum class E_CharacterStatus : int32_t;
class DataCharacterHero;
class DataEquip;
class Sprite;

/// One stat as screens show it. A value at or above its limit shows the limit, in orange.
class CharacterStatusEntity : public Object {
public:
  CharacterStatusEntity(E_CharacterStatus type, int32_t value) : _type(type), _valueLong(value), _value(value) {}
  CharacterStatusEntity(E_CharacterStatus type, int64_t value) : _type(type), _valueLong(value), _isLong(true) {}

  E_CharacterStatus Type() const { return _type; }
  int64_t ValueLong() const { return _valueLong; }
  int32_t Value() const { return _value; }  ///< 0 where `IsLong`.
  bool IsLong() const { return _isLong; }

  /// With a hero, mana recovery shows how far that hero's lies above its base.
  void SetHero(const Ref<DataCharacterHero>& hero);

  std::string GetString() const;
  std::string ToString() const { return GetString(); }
  /// Another value, written as this kind of stat is.
  std::string ToString(int32_t value) const;
  std::string GetString(int32_t value) const { return ToString(value); }
  std::string GetStringOfLong(int64_t value) const;
  bool IsOnlyNumber() const;
  Ref<Sprite> GetIcon() const;

private:
  E_CharacterStatus _type;
  int64_t _valueLong;
  int32_t _value = 0;
  bool _isLong = false;
  Handle<DataCharacterHero> _hero;
};

struct CharacterStatusEntityExtension {
  /// The plain stats that a piece raises; its chances and its damage reduction are not among them.
  static List<Ref<CharacterStatusEntity>> GetStatusEntities(const Ref<DataEquip>& equip);
  /// What a piece is worn for: its first stat, or the skill attack where that is higher. Null where it has none.
  static Ref<CharacterStatusEntity> GetMainEntity(const Ref<DataEquip>& equip);
  /// Null for `Splash`.
  static Ref<CharacterStatusEntity> GetStatusEntity(const Ref<DataCharacterHero>& data, E_CharacterStatus status);
  static std::string GetName(E_CharacterStatus status);
};
