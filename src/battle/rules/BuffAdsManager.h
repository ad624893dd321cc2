#pragma once
#include "engine/core/List.h"
#include "engine/core/Subject.h"

class BattleManager;
class UserBuffAdsModel;
class UserDailyTicketModel;

/// The advert buffs during a battle: they gain experience by kills, run out, and lend the hero their abilities
/// meanwhile.
class BuffAdsManager : public Object {
public:
  void Initialize(BattleManager& battle);

  const List<Ref<UserBuffAdsModel>>& Models() const { return _models; }
  /// Null for an unknown key.
  Ref<UserBuffAdsModel> GetModel(int32_t key) const;
  void Activate(const Ref<UserBuffAdsModel>& model, const Ref<UserDailyTicketModel>& ticket);
  /// Nothing where its experience isn't enough.
  void LevelUp(const Ref<UserBuffAdsModel>& model);
  /// Stores it, and tells so.
  void Update(const Ref<UserBuffAdsModel>& model);
  void UpdateRepository() const;

  Observable<Ref<UserBuffAdsModel>>& OnUpdate() { return _subjectUpdate; }
  Observable<Ref<UserBuffAdsModel>>& OnEnd() { return _subjectEnd; }
  Observable<Ref<UserBuffAdsModel>>& OnCanLevelUp() { return _subjectCanLevelUp; }

private:
  void CountKill();
  void CountSecond();
  void LendAbilities() const;

  Handle<BattleManager> _battle;
  List<Ref<UserBuffAdsModel>> _models;
  Subject<Ref<UserBuffAdsModel>> _subjectUpdate, _subjectEnd, _subjectCanLevelUp;
};
