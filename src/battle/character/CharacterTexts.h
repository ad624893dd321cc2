#pragma once

class GoCharacterBase;
struct DamageInfo;

/// The numbers that rise from characters. Nothing happens where nobody watches.
namespace CharacterTexts {
/// Of a hero or supporter: on the player's side in colours of its own. None for the dead and the invincible.
void ShowDamage(GoCharacterBase& character, const DamageInfo& hit);
void ShowMonsterDamage(Vec3 position, const DamageInfo& hit);
void ShowMiss(GoCharacterBase& character);
/// Of a hero whom the player has led out of a blow's way.
void ShowDodged(GoCharacterBase& character);
/// Of a hit on one whom nothing harms for a while. None where the whole fight has stopped.
void ShowGuarded(GoCharacterBase& character);
void ShowRecovery(GoCharacterBase& character, int64_t amount);
/// `lift` is its height above the head.
void QueueHeal(GoCharacterBase& character, int64_t amount, float lift = 0);
void QueueMana(GoCharacterBase& character, int32_t amount);
}  // namespace CharacterTexts
