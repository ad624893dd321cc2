/*
 * Keeps the controlled hero's active skills in button order and turns presses into casts. `Press`
 * checks target, cooldown and mana in that order, aims the hero and hands the skill to the player
 * manager. Automatic casting goes the same way: `Drive` runs each frame, decides after every
 * `DelayTime`, takes a skill from `Choose` and presses it through `VirtualClick`. `_driver` holds
 * its memory between decisions, above all the skill it is waiting for and how often each one has
 * had its turn. `Initialize` must have filled the row before there is anything to choose.
 */
#include "battle/skill/active/ActiveSkillRow.h"

#include "base/device/OptionSaveData.h"
#include "base/screen/SystemTextView.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/ISkillOwner.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Waits.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_ActiveSkillType.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"
#include "master/hero/HeroActiveSkillMaster.h"

namespace {
constexpr int32_t LockedAgainstUndyingBoss = 104;
constexpr float AutoHoldSeconds = 3;
constexpr int32_t MostDecisionsTooFar = 4;  // who shoots from afar may never come nearer

bool IsHealSkill(const DataHeroActiveSkill& skill) {
  using enum E_ActiveSkillType;
  return skill.SkillType() == HealField || skill.SkillType() == Heal || skill.SkillType() == HoldHeal;
}

bool IsInCastRange(const GoCharacterHero& hero, const GoCharacterBase& target, const DataHeroActiveSkill& skill) {
  return Distance(hero.Position(), target.Position()) <=
         DataCharacterExtension::ConvertIntToDistance(skill.CheckDistance());
}

/// The hero's own target, or the nearest foe where that one is out of the skill's reach: a boss leaps away, and an
/// archer stays where it is, while others stand beside the hero.
Handle<GoCharacterBase> TargetInReach(GoCharacterHero& hero, const DataHeroActiveSkill& skill) {
  // The hero's own target comes first, so it wins when both are in reach. Either may be null.
  for (auto& foe : {hero.LiveTarget(), BattleUtil::FindTarget(hero.MyTeam(), hero.Position(), std::nullopt)}) {
    if (foe && IsInCastRange(hero, *foe, skill)) return foe;
  }
  return nullptr;
}

/// For one cast. Then the hero goes on with its own target, which the player may have chosen; after a cast with a
/// motion it looks for one anyway.
void AimOnceAt(const Handle<GoCharacterBase>& foe, GoCharacterHero& hero, const DataHeroActiveSkill& skill) {
  const Handle<GoCharacterBase> own = hero.Target();
  // `foe` is null here when the hero has no live target and the skill doesn't need one.
  if (foe == own) return;
  hero.SetTarget(foe);
  if (skill.Master()->MotionIndex >= 1) return;
  // Linked before the cast begins, so that the end of a very short one isn't missed. The old
  // target comes back if it lives and nothing else has changed the aim meanwhile.
  hero.OnActiveSkillEnd().SubscribeOnce(&hero, [&hero, foe, own] {
    if (hero.Target() == foe && own && !own->IsDie()) hero.SetTarget(own);
  });
}

/// Why it has nobody to go for, if so.
std::optional<E_Localize> LackOfTarget(GoCharacterHero& hero, const DataHeroActiveSkill& skill) {
  if (TargetInReach(hero, skill)) return {};
  // A live target that is too far away holds back even a skill that needs no enemy; without a live
  // target such a skill goes ahead.
  if (hero.LiveTarget()) return E_Localize::SkillDistanceOver;
  return skill.CheckEnemyExist() ? std::optional(E_Localize::SkillNotFoundEnemy) : std::nullopt;
}

/// It would end the walk on which the player has sent the hero, or be ended by the steps that the pad makes it take.
bool IsAgainstPlayersWay(const GoCharacterHero& hero, const DataHeroActiveSkill& skill) {
  // A steered hero is kept from `HoldMissile` alone, which ends itself as soon as the hero moves.
  // A hero walking to a chosen place is kept from skills with a motion.
  return hero.IsSteered() ? skill.SkillType() == E_ActiveSkillType::HoldMissile
                          : hero.IsOnItsWay() && skill.Master()->MotionIndex >= 1;
}

/// Not where the player has cast it meanwhile, nor where it costs more than the hero can ever have.
bool IsWorthWaiting(const ActiveSkillRow& row, const ActiveSkillRow::Skill& skill) {
  const CharacterStatusHero& status = *row.Hero()->StatusHero();
  // The cost must lie below the maximum, as `Drive` casts only with more mana than the cost: a
  // skill for 100 is left out at a maximum of 100, since the driver would wait for it forever.
  return row.IsSkillReady(skill->Id()) && !row.IsLock(*skill) && status.GetMana(skill) < float(status.MaxMana()) &&
         !IsAgainstPlayersWay(*row.Hero(), *skill);
}

// Returns false so that `Press` can tell the reason and refuse in one statement.
bool RefuseCast(E_Localize reason) {
  BattleManager::Instance()->UI()->ShowTextAsync(reason, 2.5f, E_FrameColor::Blue).Forget();
  return false;
}
}  // namespace

ActiveSkillRow::ActiveSkillRow() = default;
ActiveSkillRow::~ActiveSkillRow() = default;

void ActiveSkillRow::Initialize(Handle<GoCharacterHero> hero) {
  if (!hero) return;
  auto& battle = *BattleManager::Instance();
  _hero = hero;
  _skills = hero->DataHero()->ActiveSkills().Where([](auto& skill) { return bool(skill); });
  auto slots = battle.SceneParam()->UserModel->EquipSkillActive();
  _skills.SortBy([&](auto& skill) {
    int32_t card = skill->IdForMainSKill();
    return card == 0 ? -1 : slots.IndexOf(card);  // without a card it comes first; 0 is an empty slot there
  });
  hero->UpdateActiveSkills();
  // A change of gear makes new ones, which don't know the hero's bonuses in battle.
  for (auto& skill : _skills) skill->SetLinkHero(Handle<ISkillOwner>(hero));

  _heroChange =
      battle.PlayerManager()->OnChangeHero().Subscribe([this](Handle<GoCharacterHero> next) { FollowChange(next); });
  // A reward may still come to the hero's data when the field has gone.
  _equipChange = hero->DataHero()->OnEquipChange().Subscribe(hero.get(), [this](auto&&...) { FollowChange(_hero); });
  // Sent last, so that listeners find the skills sorted and linked to the hero.
  _subjectChanged.Send();
}

void ActiveSkillRow::FollowChange(Handle<GoCharacterHero> hero) {
  // Outside a parking stage the row keeps its skills, and just the automatic casting passes to the
  // new hero.
  if (BattleManager::Instance()->DataWorld()->IsParkingStage()) Initialize(hero);
  if (_autoSkill && hero) AutoSkill(hero);
}

bool ActiveSkillRow::IsLock(const DataHeroActiveSkill& skill) const {
  return skill.Id() == LockedAgainstUndyingBoss &&
         BattleManager::Instance()->DataWorld()->WorldType() == E_WorldType::NoDieBoss;
}

// Without a hero there is no cooldown to ask about, so it counts as ready.
bool ActiveSkillRow::IsSkillReady(int32_t id) const { return !_hero || _hero->Cootime()->IsSkillReady(id); }

bool ActiveSkillRow::Press(const Skill& skill) {
  auto players = BattleManager::Instance()->PlayerManager();
  // Asks for the hero under control now, which needn't be the one whose skills the row holds.
  auto hero = players->ControlHero();
  if (!hero || !hero->CanAct() || IsLock(*skill)) return false;

  if (auto lack = LackOfTarget(*hero, *skill)) {
    TellWhileItLacksTarget(hero, skill, *lack);
    return false;
  }
  if (!IsSkillReady(skill->Id())) return RefuseCast(E_Localize::SkillNotReadyCooltime);
  if (!hero->StatusHero()->IsMana(skill)) return RefuseCast(E_Localize::SkillNotEnoughMana);
  // Refused without a word, unlike the lacks above. It comes before the aim and the cooldown, so a
  // press during another cast changes neither.
  if (hero->IsPlayingSkill()) return false;
  AimOnceAt(TargetInReach(*hero, *skill), *hero, *skill);
  hero->Cootime()->Use(skill->Id());  // before what answers the cast may shorten it
  players->ExecuteActiveSkill(skill);
  return true;
}

void ActiveSkillRow::TellWhileItLacksTarget(Handle<GoCharacterHero> hero, Skill skill, E_Localize lack) {
  RefuseCast(lack);
  _whileLacking = EveryFrame().Subscribe(hero.get(), [=, this] {
    // Compares the reason, not just whether there is one: when a foe turns up beyond reach, "no
    // enemy" becomes "too far" and the old words go.
    if (LackOfTarget(*hero, *skill) == lack) return;
    BattleManager::Instance()->UI()->HideText(lack);
    _whileLacking.Dispose();
  });
}

void ActiveSkillRow::Lift(const Skill& skill) {
  if (!IsLock(*skill)) BattleManager::Instance()->PlayerManager()->ActiveSkillTouchUp(skill);
}

void ActiveSkillRow::AutoSkill(Handle<GoCharacterHero> hero) {
  _autoSkill = true;
  // A whole new driver: the counts of use start at 0 again, and the first decision comes after a
  // full delay.
  _driver = {.Hero = hero, .DelayTime = GlobalConfigMaster::GetFloat(E_GlobalConfig::AutoSkillDelay)};
  _autoDispose = EveryFrame().Subscribe(hero.get(), [this] { Drive(); });
}

void ActiveSkillRow::StopAutoSkill() {
  _autoSkill = false;
  _autoDispose.Dispose();
}

void ActiveSkillRow::Drive() {
  auto& hero = *_driver.Hero;
  // Time also adds up while a dash, a cast or a missing target holds the decision back, so after a
  // long cast the next one may follow at once.
  _driver.SinceDecision += BattleTime::DeltaTime();
  if (_driver.SinceDecision < _driver.DelayTime || hero.IsDash() || hero.IsPlayingSkill() || !hero.LiveTarget()) return;
  _driver.SinceDecision = 0;

  float hpRate = hero.Status()->GetHpInfo().Rate;
  Skill kept = _driver.Chosen, skill;
  // Looked up by id, because a change of gear may have put new objects into the row. A skill that
  // has been cast by hand or locked since is dropped, and another is chosen.
  if (kept)
    skill = _skills.Find([&](auto& other) { return other->Id() == kept->Id() && IsWorthWaiting(*this, other); });
  if (!skill) skill = Choose(hpRate);
  _driver.Chosen = skill;
  if (!skill) return;

  const bool isTooFar = !IsInCastRange(hero, *hero.Target(), *skill);
  // Counts decisions in a row, whichever skill they were about. The fifth one out of range passes
  // the skill over: at a delay of 0.5 s, that is about 2.5 s of waiting.
  _driver.DecisionsTooFar = isTooFar ? _driver.DecisionsTooFar + 1 : 0;
  const bool isPassedOver =
      _driver.DecisionsTooFar > MostDecisionsTooFar ||
      (IsHealSkill(*skill) && hpRate > GlobalConfigMaster::GetFloat(E_GlobalConfig::AutoSkillHealActiveRate));
  if (!isPassedOver) {
    // Returning here keeps `Chosen`, so the next decision waits for the same skill. At a cost of
    // 30 it goes on waiting with exactly 30 mana.
    if (isTooFar || hero.StatusHero()->GetMana(skill) >= float(hero.StatusHero()->Mana())) return;
    if (!VirtualClick(skill)) return;
    _driver.SkillTimeLog.Set(skill->Id(), BattleManager::Instance()->PlayTime());
  }
  // A skill that was passed over counts as used too; otherwise it would still rank lowest and be
  // chosen again at the next decision.
  ++_driver.SkillLog.Ensure(skill->Id());
  _driver.Chosen = nullptr;
  _driver.DecisionsTooFar = 0;
}

ActiveSkillRow::Skill ActiveSkillRow::Choose(float hpRate) const {
  bool isHealNeed = hpRate < GlobalConfigMaster::GetFloat(E_GlobalConfig::AutoSkillHealNeedRate);
  // The lowest rank wins: a needed heal at -1, then the count of turns, and last a buff that is
  // still running, which is taken when nothing else is left. With counts 2, 1 and 1 the second
  // skill wins, since a tie keeps the earlier button.
  auto rank = [&](const Skill& skill) {
    if (isHealNeed && IsHealSkill(*skill)) return -1;
    return IsActiveBuff(*skill) ? INT32_MAX : _driver.SkillLog.Get(skill->Id());
  };
  Skill best;
  for (auto& skill : _skills) {
    if (IsWorthWaiting(*this, skill) && (!best || rank(skill) < rank(best))) best = skill;
  }
  return best;
}

bool ActiveSkillRow::IsActiveBuff(const DataHeroActiveSkill& skill) const {
  auto last = _driver.SkillTimeLog.Find(skill.Id());
  auto& buff = skill.TimeEffect();
  if (!OptionSaveData::Instance()->AutoSkillWaitBuff || skill.SkillType() != E_ActiveSkillType::Default) return false;
  // An effect that stacks is worth casting again while it runs, so it isn't waited for.
  // `SkillTimeLog` knows the driver's own presses; a cast by hand isn't in it.
  if (!last || !buff || buff->MaxOverlap() > 1) return false;
  // With a press at 100 s, an effect of 20 s and a rate of 0.8, the buff counts as running until
  // 116 s.
  return BattleManager::Instance()->PlayTime() <
         *last + buff->Time() * GlobalConfigMaster::GetFloat(E_GlobalConfig::AutoSkillWaitBuffTimeRate);
}

bool ActiveSkillRow::VirtualClick(const Skill& skill) {
  if (!Press(skill)) return false;
  auto hero = _driver.Hero.get();
  // Goes straight to the hero that cast it, so the release reaches the right one even if the
  // player has switched heroes within the 3 s.
  Timer(AutoHoldSeconds).Subscribe(hero, [=] { hero->ActiveSkillTouchUp(skill); });
  return true;
}
