#pragma once
#include <set>
#include <string>

#include "engine/core/List.h"
#include "engine/core/Task.h"

enum class E_Localize : int32_t;
class BattleEvents;
class DataEquip;
class DataRewardItem;
class UserEquipModel;

/// The steps that the windows of equipment and runes have in common. All work without a battle too.
namespace EquipActions {
using Pieces = List<Ref<UserEquipModel>>;

// ---- Talking to the player

/// An OK dialog that nobody waits for.
void Tell(E_Localize key);
Task<bool> Ask(E_Localize key);
/// The question that names the refund, or the plain one where there is none.
Task<bool> AskToUseUp(int64_t refund, E_Localize withRefund, E_Localize plain);
/// A long text in a window that scrolls.
Task<> Explain(E_Localize key);
/// Whether the table has words for it, other than "None".
bool HasText(E_Localize key);
Task<> ShareAsync(Ref<UserEquipModel> piece);

// ---- Talking to the battle

/// Nobody listens to those outside a battle.
BattleEvents& Events();
/// After what the player did last: on the device, and to the cloud where that is due.
void SaveInPassing(std::string action);
void SaveOnDevice();

// ---- Pieces

/// Runes have a store of their own, and count their uids by themselves.
bool IsRune(const UserEquipModel& piece);
/// Puts a changed piece back into its store.
void Store(const Ref<UserEquipModel>& piece);
bool IsWorn(uint32_t uid);
bool IsInPreset(uint32_t uid);
/// Of the pieces that would make the hero stronger, the best of each kind, as of swords and of bows: the player is yet
/// to choose among them.
std::set<uint32_t> ToWear(const Pieces& pieces);
/// Whether each is still in the store, and isn't locked there.
bool CanUseUp(const Pieces& pieces);
/// Takes pieces or runes out of their store. The next new one may get the uid of one of them, so no other hero's slot
/// keeps it, and presets name a uid that nothing has instead.
void Discard(const Pieces& pieces);
/// The rubies that come back for their over levels.
int64_t RubyRefund(const Pieces& pieces);
/// Grants and logs them without saving; null for none.
Ref<DataRewardItem> GrantRefund(int64_t refund, const Pieces& usedUp);
/// Stores a changed piece. If the hero wears it, the stats follow; if a worn piece was used up for it, it is worn
/// instead.
void StoreChanged(const Ref<UserEquipModel>& piece, const Pieces& usedUp);
/// Takes over the locks of the over skills as a window shows them, and saves. False where that is another piece.
bool StoreSkillLocks(const Ref<UserEquipModel>& piece, const DataEquip& shown, std::string action);
}  // namespace EquipActions
