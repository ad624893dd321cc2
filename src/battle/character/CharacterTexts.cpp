/*
 * Chooses kind, place and wording of the texts that rise from characters and passes them to the
 * text manager of the running battle. Each function first asks `TextsOnScreen` and gives up
 * quietly if there is none. Most texts appear at once, while heals and mana go through a queue
 * under the character's hash code. Nothing is kept here between calls.
 */
#include "battle/character/CharacterTexts.h"

#include "battle/character/GoCharacterBase.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/root/BattleManager.h"
#include "battle/view/overlay/BattleDamageTextManager.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "engine/core/Format.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

namespace {
using TextKind = BattleDamageTextManager::TextType;

// Null without a battle or its overlay, so callers must test the result before use.
BattleDamageTextManager* TextsOnScreen() {
  auto& battle = BattleManager::Instance();
  return battle && battle->Overlay() ? battle->Overlay()->DamageTextManager().get() : nullptr;
}
}  // namespace

void CharacterTexts::ShowDamage(GoCharacterBase& character, const DamageInfo& hit) {
  auto texts = TextsOnScreen();
  if (!texts || character.IsDie() || character.IsInvincibility()) return;
  Vec3 head = character.GetPosition(E_CharacterPosition::Top);
  // The side is asked before the kind of hit: a skill that strikes the player's hero shows as
  // player damage, and a super-critical hit has no look of its own there.
  if (character.MyTeam() == E_Team::Player) {
    texts->Spawn(hit.IsCritical ? TextKind::PlayerDamageCritical : TextKind::PlayerDamage, head + Up * 0.5f,
                 hit.Damage);
  } else if (hit.IsSkill) {
    texts->Spawn(TextKind::SkillDamage, head, hit.Damage);
  } else {
    texts->Spawn(head, hit.Damage, hit.IsCritical, hit.IsSuperCritical);
  }
}

void CharacterTexts::ShowMonsterDamage(Vec3 position, const DamageInfo& hit) {
  using enum TextKind;
  auto texts = TextsOnScreen();
  if (!texts) return;
  TextKind kind = hit.IsSkill ? SkillDamage : Damage;
  if (hit.IsCritical) kind = hit.IsSkill ? CriticalSkill : Critical;
  // Later lines win. A skill hit with both flags goes from `SkillDamage` through `CriticalSkill`
  // to `SuperCriticalSkill`.
  if (hit.IsSuperCritical) kind = hit.IsSkill ? SuperCriticalSkill : SuperCritical;
  texts->Spawn(kind, position, hit.Damage);
}

void CharacterTexts::ShowMiss(GoCharacterBase& character) {
  auto texts = TextsOnScreen();
  if (!texts) return;
  texts->Spawn(TextKind::Evasion, character.GetPosition(E_CharacterPosition::Top),
               Localize::Get(E_Localize::MissText, "MISS"));
}

void CharacterTexts::ShowDodged(GoCharacterBase& character) {
  if (auto texts = TextsOnScreen())
    texts->Spawn(TextKind::Heal, character.GetPosition(E_CharacterPosition::Top), Localize::Get("DodgeText"));
}

void CharacterTexts::ShowGuarded(GoCharacterBase& character) {
  auto texts = TextsOnScreen();
  // Asks the time effects rather than the character, whose own invincibility may have other
  // reasons.
  if (!texts || !character.TimeEffect()->IsInvincibility()) return;
  texts->Spawn(TextKind::Evasion, character.GetPosition(E_CharacterPosition::Top), Localize::Get("GuardText"));
}

void CharacterTexts::ShowRecovery(GoCharacterBase& character, int64_t amount) {
  auto texts = TextsOnScreen();
  if (!texts || character.IsDie()) return;
  texts->Spawn(TextKind::RecoveryHp, character.GetPosition(E_CharacterPosition::Bottom), Format("+{0}", amount));
}

void CharacterTexts::QueueHeal(GoCharacterBase& character, int64_t amount, float lift) {
  auto texts = TextsOnScreen();
  // One who is beaten but not yet dead gets no heal text either.
  if (!texts || character.IsDie() || character.Status()->IsBeaten()) return;
  texts->SpawnQueue(character.HashCode(), TextKind::Heal, character.GetPosition(E_CharacterPosition::Top) + Up * lift,
                    "+{0}", amount);
}

void CharacterTexts::QueueMana(GoCharacterBase& character, int32_t amount) {
  auto texts = TextsOnScreen();
  if (!texts || character.IsDie()) return;
  // Uses the same key as the heals. The localized format needs its {0}, where the amount goes.
  texts->SpawnQueue(character.HashCode(), TextKind::RecoveryMana, character.GetPosition(E_CharacterPosition::Center),
                    Localize::Get(E_Localize::ManaRecoveryIngameTextFormat, "+{0}"), amount);
}
