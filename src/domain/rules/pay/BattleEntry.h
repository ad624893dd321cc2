#pragma once
#include <cstdint>

enum class E_RecoveryType : int32_t;

/// What the player has paid for the battle that is fought. It is spent once that battle has an end, be it a defeat or
/// that the player gives up. One that never had any, as the game was killed, gives it back at the next start: in each
/// mode once a day.
namespace BattleEntry {
/// Both reach the device with the save that takes the payment.
void PaidWithItems(int32_t itemId, int32_t count);
void PaidWithPoint(E_RecoveryType type);
/// Reaches the device with the next save.
void Spend();
/// With a save on the device, where anything is owed.
void GiveBack();
}  // namespace BattleEntry
