/*
 * Hands out the gauges, labels and charge bars that float over the field, and sets up the damage
 * numbers. `InitializeAsync` must come before any of them is spawned, as it makes the pool and
 * sets the camera they follow through. What is rented gets its parent and a scale of 1, is filled
 * for its owner and then switched on. In each late frame the gauges are arranged first, because
 * field labels and damage texts both have to keep off the areas that this answers.
 */
#include "battle/view/overlay/FieldOverlay.h"

#include <algorithm>

#include "base/App.h"
#include "battle/view/overlay/ChargeSkillBar.h"
#include "battle/view/overlay/GaugeLayout.h"
#include "battle/view/overlay/ScreenArea.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "engine/ui/Box.h"
#include "master/define/CharacterEnums.h"
#include "master/define/StageEnums.h"

Task<> FieldOverlay::InitializeAsync(Handle<Camera> worldCamera, Ref<BattlePrefabCache> prefabs,
                                     Ref<IBattleScreen> screen) {
  _worldCamera = worldCamera;
  _pool = New<SimplePool>(false);
  _damageTextManager = New<BattleDamageTextManager>(_damageRoot, _damageRoot2, worldCamera, std::move(screen));
  // The task is handed on, not awaited, so the pool and the manager exist as soon as this call
  // returns; only the loading is left to wait for.
  return _damageTextManager->InitializeAsync(std::move(prefabs));
}

void FieldOverlay::LateUpdate() {
  if (!_damageTextManager) return;  // nothing floats yet
  const auto ofHeroes = GaugeLayout::Arrange(*_hpBarRoot, *_hpBarRootPlayer);
  KeepNamesApart(ofHeroes);
  _damageTextManager->KeepClear(ofHeroes);
}

/// What a boss leaves lies close together: a name rises above all that it would cover.
void FieldOverlay::KeepNamesApart(std::vector<Rect> taken) const {
  // It also ends the search: where no line up to the twelfth is free, the label stays there and
  // overlaps.
  constexpr int32_t mostLines = 12;
  for (auto& label : _eventRoot->GetAllBelow<BattleFieldTextView>()) {
    // The label's area is measured anew after each step, and all areas are tested again, since a
    // line that clears one may run into another.
    const auto isHidden = [&](auto& area) { return ScreenArea::Overlap(label->Area(), area); };
    while (label->Line() < mostLines && std::ranges::any_of(taken, isHidden)) label->RaiseTo(label->Line() + 1);
    // Later labels rise above this one, too. Lines are only added here, so a label keeps its
    // height even when the room below it becomes free.
    taken.push_back(label->Area());
  }
}

Handle<HpGaugeBar> FieldOverlay::SpawnEnemyHp(const GaugeOwner& enemy) {
  auto& data = dynamic_cast<DataCharacterEnemy&>(*enemy.Data);
  bool isBoss = data.Grade() == E_EnemyGrade::Boss;
  auto node = Rent(TemplateOf(data), isBoss ? *_bossHpBarRoot : *_hpBarRoot);
  // An enemy's gauge is kept unseen by its scale and not switched off, because the layout gives
  // room only to gauges that are active.
  isBoss ? node->SetLocalPosition(Vec3(0)) : node->SetLocalScale(0);  // until it has room
  return Show(node, enemy, !isBoss, false);
}

const Handle<Node>& FieldOverlay::TemplateOf(const DataCharacterEnemy& enemy) const {
  // Without a session there is no stage to ask about, so even a boss gets the gauge of a common or
  // reinforced enemy.
  if (enemy.Grade() != E_EnemyGrade::Boss || !App::Session()) {
    return enemy.IsReinforce() ? _enemyGaugeReinforceTemplate : _enemyGaugeTemplate;
  }
  auto& param = *App::Session()->SceneParam();
  E_WorldType world = param.DataWorld->WorldType();
  // A boss in a raid that fails one of these tests falls through to the usual boss gauge.
  if (world == E_WorldType::Raid && param.RaidData && param.RaidData->IsRaidBoss()) return _enemyRaidBossGaugeTemplate;
  return world == E_WorldType::NoDieBoss ? _enemyBossNoDieGaugeTemplate : _enemyBossGaugeTemplate;
}

Handle<HpGaugeBar> FieldOverlay::SpawnHeroHp(const GaugeOwner& character) {
  return Show(Rent(_heroGaugeTemplate, *_hpBarRootPlayer), character, true, true);
}

Handle<ShieldGaugeBar> FieldOverlay::SpawnSheildHp(Node& parent, bool isBoss) {
  auto node = Rent(_enemyShieldGaugeTemplate, parent);
  node->SetLocalPosition({0, 30, 0});
  // On a boss the shield is as wide as the gauge it hangs on. Otherwise it takes the template's
  // width, which also undoes the width left by a boss when the node is rented again.
  Box::Of(*node)->SetWidth(Box::Of(isBoss ? parent : *_enemyShieldGaugeTemplate)->Size().x);
  auto shield = node->Get<ShieldGaugeBar>();
  shield->Initialize();
  node->SetActive(true);
  return shield;
}

void FieldOverlay::ReturnHpBar(const Handle<HpGaugeBar>& gauge) {
  if (!gauge) return;
  // The shields hang below the gauge and go back first, each on its own. Left there, they would
  // turn up again under the gauge of the next enemy.
  for (auto& shield : gauge->GetNode().GetAllBelow<ShieldGaugeBar>(true)) {
    shield->HideGrowAnimation();
    shield->GetNode().SetParent(_hpBarRoot.get(), false);
    _pool->Return(&shield->GetNode());
  }
  gauge->Leave();
  _pool->Return(&gauge->GetNode());
}

Handle<ChargeSkillBar> FieldOverlay::SpawnChargeBar(Handle<Node> hero) {
  auto bar = _chargeBarTemplate->CopyTo(*_hpBarRootPlayer)->Get<ChargeSkillBar>();
  bar->Initialize(hero, _worldCamera);
  bar->Show();
  return bar;
}

void FieldOverlay::ShowGauges(bool shown) {
  _hpBarRootPlayer->SetActive(shown);
  _bossHpBarRoot->SetActive(shown);
}

Handle<BattleFieldTextView> FieldOverlay::SpawnFieldTextView(Handle<Node> target, std::string text) {
  auto node = Rent(_fieldTextTemplate, *_eventRoot);
  auto label = node->Get<BattleFieldTextView>();
  // A label from the pool may still stand on the line where its last use ended.
  label->RaiseTo(0);
  label->Initialze(std::move(text), target, _worldCamera);
  node->SetActive(true);
  return label;
}

void FieldOverlay::ReturnFieldTextView(const Handle<BattleFieldTextView>& label) {
  if (!label) return;
  label->Hide();
  _pool->Return(&label->GetNode());
}

Handle<Node> FieldOverlay::Rent(const Handle<Node>& pattern, Node& parent) const {
  auto node = _pool->Rent(pattern);
  node->SetParent(&parent, false);
  // An enemy's gauge is spawned with a scale of 0 and may come back with it.
  node->SetLocalScale(1);
  return node;
}

Handle<HpGaugeBar> FieldOverlay::Show(const Handle<Node>& node, const GaugeOwner& owner, bool floats,
                                      bool glides) const {
  auto gauge = node->Get<HpGaugeBar>();
  gauge->SetWorldCamera(_worldCamera);
  gauge->Initialize(owner, floats, glides);
  node->SetActive(true);
  return gauge;
}
