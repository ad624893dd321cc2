#pragma once
#include "engine/core/Handle.h"

class GoCharacterBase;
class ILinkEquip;

/// The row of icons that counts the skills and timed effects at work on the player's side. This form stands in where
/// there is no screen.
class IEffectIcons : public Object {
public:
  virtual void Add(const Handle<GoCharacterBase>& character, const Ref<ILinkEquip>& link) {}
  virtual void Remove(const Handle<GoCharacterBase>& character, const Ref<ILinkEquip>& link) {}
  virtual void Set(const Handle<GoCharacterBase>& character, const Ref<ILinkEquip>& link, int32_t count) {}
  virtual void RemoveAll(const Ref<ILinkEquip>& link) {}
  virtual void Clear() {}
};
