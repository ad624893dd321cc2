/*
 * Joins the hit points of several characters into one pool. Link hooks the pool into a character's
 * status, so damage, healing and the reading of hit points lead to Damaged, Heal and the shared
 * figure. Changes are sent on to the living members' gauges, and a pool that reaches zero starts
 * DieProcessAsync. The manager hands out pools by key and replaces spent ones.
 */
#include "battle/character/effects/CharacterHpLinkManager.h"

#include <algorithm>

#include "battle/character/GoCharacterBase.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/skill/passive/HeroSkillApplyLastPower.h"
#include "engine/core/Waits.h"

namespace {
constexpr float PauseBetweenDeaths = 0.5f;
}

bool CharacterHpLinker::Member::IsAlive() const {
  // A character that has since been given another status no longer counts as this member.
  return Character && Status && Character->Status().get() == Status.get() && !Status->IsDie();
}

void CharacterHpLinker::Member::Kill() const {
  if (!IsAlive()) return;
  // Holds the status while the listeners to the death run, as they may let go of the character.
  Ref<CharacterStatus> status(Status.get());
  status->SetHp(0);
  status->SubjectDie().Send();
}

void CharacterHpLinker::Link(const Handle<GoCharacterBase>& character) {
  auto& status = *character->Status();
  Member member{character, &status};
  // The hooks hold a Ref to the pool, so it lives on with its members even after the manager has
  // replaced it.
  status.SetDamageInjection([pool = Ref(this), member](int64_t damage) {
    pool->Damaged(member, damage);
    return true;
  });
  status.SetSharedHp([pool = Ref(this)] { return pool->_currentHp; });
  status.SetHealInjection([pool = Ref(this)](int64_t amount) { pool->Heal(amount); });
  // At a rate of 0.5, a member with 600 of 1000 hit points adds 300 to the current and 500 to the
  // maximum.
  _maxHp += RoundEven64(_hpRate * float(status.MaxHp()));
  _currentHp += RoundEven64(_hpRate * float(status.Hp()));
  _characters.Add(member);
}

bool CharacterHpLinker::IsSpent() const {
  // A pool without members is new, not spent; GetLinker returns it in that state before Link fills
  // it.
  return !_characters.empty() && (_currentHp < 1 || std::ranges::none_of(_characters.Items(), &Member::IsAlive));
}

CharacterStatus::HpParam CharacterHpLinker::GetHpInfo() const {
  return {_maxHp > 0 ? float(_currentHp) / float(_maxHp) : 0, _currentHp, _maxHp};
}

void CharacterHpLinker::Damaged(const Member& member, int64_t damage) {
  // Later hits on an empty pool stop here, so the deaths are started once.
  if (_currentHp < 1) return;
  // With 300 left, a hit of 500 leaves 1 if the hero has a last stand to spend, and 0 otherwise.
  _currentHp = damage >= _currentHp && TryLastStand(member) ? 1 : std::max<int64_t>(0, _currentHp - damage);
  if (_currentHp < 1) DieProcessAsync(member).Forget();
  TellMembers();
}

bool CharacterHpLinker::TryLastStand(const Member& member) {
  auto hero = dynamic_cast<GoCharacterHero*>(member.Character.get());
  auto skill = hero ? HeroSkillApplyLastPower::Of(*hero) : nullptr;
  if (!skill || _lastHash.Contains(hero->HashCode())) return false;
  // Noted before the skill runs, so a hit during it can't trigger a second last stand.
  _lastHash.Add(hero->HashCode());
  HeroSkillApplyLastPower::ActiveSkill(hero, skill);
  return true;
}

void CharacterHpLinker::Heal(int64_t amount) {
  if (_currentHp < 1) return;
  _currentHp = std::min(_currentHp + amount, _maxHp);
  TellMembers();
}

void CharacterHpLinker::TellMembers() const {
  for (auto& member : _characters) {
    if (member.IsAlive()) member.Status->SubjectUpdateHp().Send(GetHpInfo());
  }
}

Task<> CharacterHpLinker::DieProcessAsync(Member first) {
  first.Kill();
  auto others = _characters.Where([](auto& member) { return member.IsAlive(); });
  // The others are halted at once, or they would fight on while waiting for their turn.
  for (auto& member : others) {
    member.Character->PauseLogic();
    member.Character->Stop();
  }
  for (auto& member : others) {
    // With three others, they die after 0.5, 1 and 1.5 seconds; Kill skips those that have died or
    // left by then.
    co_await Delay(PauseBetweenDeaths);
    member.Kill();
  }
}

Ref<CharacterHpLinker> CharacterHpLinkManager::GetLinker(const std::string& key, float rate) {
  auto& linker = _linkers.Ensure(key);
  if (!linker || linker->IsSpent()) linker = New<CharacterHpLinker>(rate);
  return linker;
}
