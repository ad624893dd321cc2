/*
 * Shared groundwork for passive skill handlers: the frame of starting and ending, and helpers for
 * values, allies, chances, timed effects, cooldowns and shots. `Apply` leads to `Begin`; `Release`
 * leads to `End` and then switches off the bonuses the handler has made. For shots, `Load` joins
 * the hero, its shooter, a script and the damage into a volley.
 */
#include "battle/skill/PassiveKind.h"

#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/missile/MissileManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "engine/core/Random.h"
#include "master/ProjectUtil.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/SkillEnums.h"

void PassiveKind::Apply(Handle<GoCharacterHero> hero, bool isFirstApply) {
  HeroSkillApplyHandler::Apply(hero, isFirstApply);
  // Set before `Begin`, which may depend on it.
  _isFirstApply = isFirstApply;
  Begin();
}

// `End` runs even when the hero has gone, so it must check before using it. Bonuses are taken back
// only while the hero is there.
void PassiveKind::Release() {
  HeroSkillApplyHandler::Release();
  End();
  if (!_hero) return;
  for (auto& bonus : _bonuses) bonus.Set(false);
}

// One column holds two kinds of number: 1500 is read as an amount of its own, 500 as a share of
// `PureValue`. Exactly 1000 is still a share.
int32_t PassiveKind::PropertyAmount(int32_t param) const {
  if (param <= 0) return 0;
  return param > 1000 ? RoundEven(Rate(param)) : PerMille(param, PureValue());
}

// "A/B" gives two ids, "A" gives one, and an empty text none.
std::vector<SkillPropertyId> PassiveKind::Properties(const std::string& names) {
  if (names.empty()) return {};
  auto parts = ProjectUtil::GetStringToSplitValue(names, '/');
  if (parts.Count() < 2) return {SkillPropertyId(names)};
  return parts.Select([](auto& name) { return SkillPropertyId(name); }).Items();
}

// The config is looked up by the text of the skill's type; `absent` is converted just like a
// configured value.
float PassiveKind::UsageWeightOr(int32_t absent) const {
  return Rate(GlobalConfigMaster::GetInt(ToText(Data()->SkillType()), absent));
}

List<Handle<GoCharacterHero>> PassiveKind::Squad() const {
  // A neutral hero has only itself, not the player's heroes, and therefore no partner.
  if (_hero->MyTeam() == E_Team::Neutral) return {_hero};
  return TheBattle().PlayerManager()->Heroes();
}

Handle<GoCharacterHero> PassiveKind::Partner() const {
  return Squad().Find([this](auto& hero) { return hero != _hero; });
}

bool PassiveKind::IsControlHero() const { return TheBattle().PlayerManager()->ControlHero() == _hero; }

// Null, or a character that is no enemy, gives false.
bool PassiveKind::IsBoss(const GoCharacterBase* character) {
  auto* enemy = dynamic_cast<const GoCharacterEnemy*>(character);
  return enemy && enemy->IsBoss();
}

Handle<GoCharacterBase> PassiveKind::LiveTarget() const { return _hero->LiveTarget(); }

// Drops the height: (3, 2, 5) becomes (3, 0, 5).
Vec3 PassiveKind::GroundPosition() const { return _hero->Position() * Vec3(1, 0, 1); }

// A chance of 0 or less means that there is no condition, so it passes.
bool PassiveKind::PassesAnyChance(int32_t thousandths) {
  return thousandths <= 0 || Random::Shared().Chance(thousandths);
}

// The icon follows the change itself: added when the bonus goes on, removed when it goes off.
PassiveKind::Bonus& PassiveKind::MakeShownBonus(Change change) {
  return MakeBonus([this, change = std::move(change)](Sign sign) {
    change(sign);
    auto& icons = TheBattle().TimeEffectView();
    if (sign.Factor > 0) {
      icons->Add(_hero, Data());
    } else {
      icons->Remove(_hero, Data());
    }
  });
}

Ref<DataTimeEffect> PassiveKind::MakeEffect(const std::string& name) const {
  auto effect = DataTimeEffect::TryCreate(Data(), name);
  if (effect) effect->SetParent(Status().Atk(), _hero->MyTeam());
  return effect;
}

Ref<DataTimeEffect> PassiveKind::MakeSecondEffect() const {
  return Data()->SkillId2().empty() ? nullptr : MakeEffect(Data()->SkillId2());
}

// Sets the attack value again, so a renewed effect uses the hero's present attack and not that of
// its creation.
void PassiveKind::Renew(const Ref<DataTimeEffect>& effect) const {
  if (!effect) return;
  effect->SetParent(Status().Atk(), _hero->MyTeam());
  _hero->ApplyTimeEffect(effect);
}

void PassiveKind::CutCooltimes(bool byShare) const {
  if (byShare) {
    _hero->Cootime()->ReduceCoolTimeByPercent(ValueRate());
  } else {
    _hero->Cootime()->ReduceCoolTime(Seconds(Value()));
  }
}

// Fetched on first use and then kept for the handler's later shots.
const Ref<MissileShooter>& PassiveKind::Shooter() {
  if (!_shooter) _shooter = _hero->GetShooterForHeroSkill(Data());
  return _shooter;
}

const std::string& PassiveKind::AnyScriptId() const {
  // `Range` leaves out its upper end, so this draws 0 or 1: each id has an even chance if there is
  // a second.
  bool isSecond = !Data()->SkillId2().empty() && Random::Shared().Range(0, 2) == 1;
  return isSecond ? Data()->SkillId2() : Data()->SkillId();
}

Ref<DamageParameter> PassiveKind::MakeDamage(E_HeroAttackType type, float rate) const {
  return _hero->GetDamageParam(type, E_ActiveSkillCategory::Other, rate, false);
}

const Ref<DataMissileScript>& PassiveKind::Script(const std::string& id) {
  return TheBattle().MissileManager()->Script(id);
}

// Writes into the damage it is given, so pass one made for this volley. The bonus is copied, apart
// from the hero's own.
SkillVolley PassiveKind::Load(const std::string& scriptId, const Ref<DamageParameter>& damage) {
  damage->SetMonsterDamageBonus(DataHero()->DamageBonus().Copy());
  return {_hero, Shooter(), Script(scriptId), damage};
}
