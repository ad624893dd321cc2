#pragma once

class BattleFlow;
class BattleManager;
class BattleUI;
class DataRewardItem;
class DataWorld;
class GoCharacterHero;
class UserCharacterModel;
class UserDataModel;

/// One of the duties that `BattleFlow` owns. Its operations may outlast the scene: the battle is still there then, and
/// whatever reaches for the screen or the flow ends.
class FlowPart : public Object {
public:
  explicit FlowPart(BattleFlow& flow);
  ~FlowPart() override;

protected:
  using Rewards = List<Ref<DataRewardItem>>;

  const Ref<DataWorld>& World() const;
  const Ref<UserDataModel>& User() const;
  const Ref<UserCharacterModel>& Character() const;
  Handle<GoCharacterHero> Hero() const;
  /// The owner of what is to last as long as the battle screen.
  Object* Screen() const;
  /// Lets a subscription end with the stage.
  void ForStage(Link subscription) const;
  void StoreUser() const;
  void StoreCharacter() const;
  /// Whether the operators want to read of the start and the clear of this stage of the normal world.
  bool IsStageLogged() const;
  /// Without a save.
  void Grant(const Rewards& rewards) const;

  Handle<BattleFlow> _flow;
  Ref<BattleManager> _battle;
  Handle<BattleUI> _ui;
};
