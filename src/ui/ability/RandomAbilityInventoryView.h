#pragma once
#include "domain/data/ability/DataCharacterAbility.h"
#include "engine/scene/Component.h"
#include "ui/ability/RandomAbilityView.h"

enum class E_RandomAbilitySlot : int32_t;
class DataCharacterHero;
class UserCharacterModel;

/// The support abilities that the hero holds in this run, and the slots that are still free. Its piece is
/// `AbilityBoard`.
class RandomAbilityInventoryView : public Component {
public:
  /// The levels held of one ability.
  using Group = List<Ref<DataCharacterAbility>>;

  Task<> InitiailzeAsync(Ref<UserCharacterModel> characterModel, bool showLevel);
  Task<> InitiailzeAsync(Ref<DataCharacterHero> data, bool showLevel);
  /// Fills one row with so many copies of `model`; further groups don't show.
  Task<> Init(E_RandomAbilitySlot randType, Handle<RandomAbilityView> model, int32_t count, Handle<Node> root,
              List<Group> groups, bool showLevel);

  /// The ability that was tapped, and its level.
  Observable<Ref<DataCharacterAbility>, int32_t>& OnClick() { return _subjectClick; }

private:
  Subject<Ref<DataCharacterAbility>, int32_t> _subjectClick;
  std::vector<Handle<RandomAbilityView>> _cacheObs;

  Handle<Node> _supportRoot;
  Handle<RandomAbilityView> _supportTemplate;
  FIELDS(_supportRoot, _supportTemplate)
};
