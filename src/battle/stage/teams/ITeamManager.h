#pragma once
#include "engine/core/Handle.h"
#include "engine/core/List.h"
#include "engine/core/Subject.h"
#include "engine/core/Vector.h"

class GoCharacterBase;
class GoCharacterHero;
struct DamageInfo;

/// One side of a battle, or several seen as one: what skills, missiles and minds ask to pick a target or an ally.
class ITeamManager : public Object {
public:
  using Members = List<Handle<GoCharacterBase>>;

  /// In the order in which they joined; the dead too, never pets. Don't change it, and copy it to keep it.
  virtual const Members& Characters() const = 0;
  /// `exclusive` may be null, and so may the answer.
  virtual Handle<GoCharacterBase> GetClosestCharacter(Vec3 pos, Handle<GoCharacterBase> exclusive = {}) const = 0;
  /// Never `self`.
  virtual Handle<GoCharacterBase> GetClosestCharacter(Handle<GoCharacterBase> self,
                                                      Handle<GoCharacterBase> exclusive = {}) const = 0;
  virtual Handle<GoCharacterHero> GetMainHero() const = 0;
  /// Each hit on a member, whoever has dealt it.
  Observable<const DamageInfo&>& OnDamage() { return _subjectDamage; }
  /// The death of a fighter begins, whoever has caused it.
  Observable<Handle<GoCharacterBase>>& OnDieBefore() { return _subjectDieBefore; }

protected:
  /// The nearest living member but these two, measured in whole hundredths of a unit; of equals the earliest.
  static Handle<GoCharacterBase> ClosestLiving(const Members& members, Vec3 pos, const GoCharacterBase* self,
                                               const GoCharacterBase* exclusive);
  /// The same by the exact distance; where nobody qualifies, the first member, whatever it is.
  static Handle<GoCharacterBase> ClosestOrFirst(const Members& members, Vec3 pos, const GoCharacterBase* exclusive);

  Subject<const DamageInfo&> _subjectDamage;
  Subject<Handle<GoCharacterBase>> _subjectDieBefore;
};
