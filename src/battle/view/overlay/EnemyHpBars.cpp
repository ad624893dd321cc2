/*
 * Adds labels for special skills to the gauges of reinforced enemies and bosses, and counts down
 * to a boss's rage. Both gauges use one function, which copies a pattern label for each distinct
 * name. Gauges are used again for other enemies, so `Initialize` clears the labels and the rage of
 * the last one.
 */
#include "battle/view/overlay/EnemyHpBars.h"

#include <set>

#include "base/screen/UIExtension.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/enemy/DataEnemySpecialSkill.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "master/stage/EnemySpecialSkillMaster.h"
#include "master/text/Localize.h"

namespace {
/// Answers whether any of the skills has a name.
bool LabelSpecialSkills(const GaugeOwner& owner, const Text& pattern, Node& root) {
  pattern.GetNode().SetActive(false);
  // The pattern must lie outside `root`, or it would be destroyed here with the old labels.
  root.DestroyChildren();

  bool hasName = false;
  std::set<std::string> named;  // a skill may be held twice
  for (auto& skill : dynamic_cast<DataCharacterEnemy&>(*owner.Data).SpecialSkills()) {
    const std::string& key = skill->Master()->NameKey;
    if (key.empty()) continue;
    // Set before the text is looked up: a key that has no text still counts as a name.
    hasName = true;
    std::string name = Localize::Get(key, "");
    if (name.empty() || !named.insert(name).second) continue;
    auto label = pattern.GetNode().CopyTo(root);
    UIExtension::Set(label->Get<Text>(), std::move(name));
    label->SetActive(true);
  }
  return hasName;
}
}  // namespace

void EnemyReinforceHpBar::Initialize(const GaugeOwner& owner, bool isFloatingElement, bool smoothMove) {
  LabelSpecialSkills(owner, *_labelTemplate, *_specialRoot);
  HpGaugeBar::Initialize(owner, isFloatingElement, smoothMove);
}

void EnemyReinforceHpBar::ShowNames(bool shown) {
  constexpr float fadesInSecond = 6;
  // A full fade takes a sixth of a second: a frame of 1/60 second moves the alpha by 0.1.
  _names->SetAlpha(MoveTowards(_names->Alpha(), shown ? 1 : 0, fadesInSecond * Time::Delta()));
}

void EnemyBossHpBar::Initialize(const GaugeOwner& owner, bool isFloatingElement, bool smoothMove) {
  HpGaugeBar::Initialize(owner, isFloatingElement, smoothMove);
  _specialRoot->SetActive(LabelSpecialSkills(owner, *_labelTemplate, *_specialRoot));
  _rageRoot->SetActive(false);
  _rageCall->SetActive(false);
  // It differs from 5 down to 0, so the first of these is told even if the last fight ended on the
  // same number.
  _secondsToRage = -1;
}

void EnemyBossHpBar::ShowRage(float share, float seconds) {
  _rageRoot->SetActive(true);
  _rageWay->SetValue(share);
  const auto whole = int32_t(std::ceil(seconds));
  // 4.2 seconds count as 5, and the words are written anew only when this number changes. Above 5
  // the first test ends it, and the remembered number stays.
  if (whole > RageCallSeconds || whole == std::exchange(_secondsToRage, whole)) return;
  _rageCall->SetActive(true);
  UIExtension::Set(_rageWords, whole > 0 ? Format(Localize::Get("BossRageFormat"), whole) : Localize::Get("BossRage"));
}
