#pragma once
#include "base/scene/SimplePool.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/IBattleScreen.h"
#include "battle/view/overlay/BattleDamageTextManager.h"
#include "battle/view/overlay/BattleFieldTextView.h"
#include "battle/view/overlay/HpGaugeBar.h"
#include "battle/view/overlay/ShieldGaugeBar.h"
#include "engine/render/components/Camera.h"
#include "engine/scene/Component.h"

class ChargeSkillBar;
class DataCharacterEnemy;

/// What floats over the field on the screen's canvas: gauges, labels and damage numbers. Each view is handed out shown
/// and ready, and comes back to a pool. No rule may depend on it: a battle without a screen has none.
class FieldOverlay : public Component {
public:
  /// Gauges and labels can be had at once, damage numbers when the task has ended.
  Task<> InitializeAsync(Handle<Camera> worldCamera, Ref<BattlePrefabCache> prefabs, Ref<IBattleScreen> screen);
  const Ref<BattleDamageTextManager>& DamageTextManager() const { return _damageTextManager; }

  /// A boss's stands at the top of the screen. Throws for anybody but an enemy.
  Handle<HpGaugeBar> SpawnEnemyHp(const GaugeOwner& enemy);
  /// For heroes and supporters: it glides after the head.
  Handle<HpGaugeBar> SpawnHeroHp(const GaugeOwner& character);
  /// `parent` is the enemy's health gauge, and takes the shield along when it is given back.
  Handle<ShieldGaugeBar> SpawnSheildHp(Node& parent, bool isBoss);
  void ReturnHpBar(const Handle<HpGaugeBar>& gauge);

  /// Over the hero's feet, and empty. The caller destroys it.
  Handle<ChargeSkillBar> SpawnChargeBar(Handle<Node> hero);
  /// For pictures without the interface.
  void ShowGauges(bool shown);

  Handle<BattleFieldTextView> SpawnFieldTextView(Handle<Node> target, std::string text);
  void ReturnFieldTextView(const Handle<BattleFieldTextView>& label);

  FIELDS(_enemyGaugeTemplate, _enemyBossGaugeTemplate, _enemyBossNoDieGaugeTemplate, _enemyRaidBossGaugeTemplate,
         _enemyGaugeReinforceTemplate, _enemyShieldGaugeTemplate, _heroGaugeTemplate, _fieldTextTemplate, _hpBarRoot,
         _hpBarRootPlayer, _bossHpBarRoot, _eventRoot, _damageRoot, _damageRoot2, _chargeBarTemplate)

protected:
  void LateUpdate() override;

private:
  const Handle<Node>& TemplateOf(const DataCharacterEnemy& enemy) const;
  void KeepNamesApart(std::vector<Rect> taken) const;
  Handle<Node> Rent(const Handle<Node>& pattern, Node& parent) const;
  Handle<HpGaugeBar> Show(const Handle<Node>& node, const GaugeOwner& owner, bool floats, bool glides) const;

  Handle<Node> _enemyGaugeTemplate, _enemyBossGaugeTemplate, _enemyBossNoDieGaugeTemplate, _enemyRaidBossGaugeTemplate,
      _enemyGaugeReinforceTemplate, _enemyShieldGaugeTemplate, _heroGaugeTemplate, _fieldTextTemplate,
      _chargeBarTemplate;
  Handle<Node> _hpBarRoot, _hpBarRootPlayer, _bossHpBarRoot, _eventRoot, _damageRoot;
  Maybe<Node> _damageRoot2;

  Handle<Camera> _worldCamera;
  Ref<SimplePool> _pool;
  Ref<BattleDamageTextManager> _damageTextManager;
};
