#pragma once
#include <cstdint>

class GoCharacterBase;
struct DamageInfo;

/// The numbers that rise from heroes and supporters. Nothing happens where nobody watches.
namespace SquadTexts {

/// On the player's side in colours of its own, on any other like a monster's. None for the dead and the invincible.
void ShowDamage(GoCharacterBase& character, const DamageInfo& hit);
void ShowRecovery(GoCharacterBase& character, int64_t amount);
void QueueHeal(GoCharacterBase& character, int64_t amount);
void QueueMana(GoCharacterBase& character, int32_t amount);

}  // namespace SquadTexts
