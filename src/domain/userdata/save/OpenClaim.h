#pragma once
#include <string>
#include <string_view>

/// A note on the device that something is under way between the save and the far side: asked for or paid on one of
/// them, and not yet had on the other. Without it a kill in between would lose that for good.
///
/// The note is written before the far side is asked, and enters or leaves the device together with the save that pays
/// or grants. What the next start finds is still owed, and is finished then.
namespace OpenClaim {
constexpr std::string_view Coupon = "Coupon", Nick = "Nick", RaidCreation = "RaidCreation", RaidEntry = "RaidEntry";
/// Of the battle that is fought: see `BattleEntry`.
constexpr std::string_view BattleEntry = "BattleEntry";
/// Which of its rewards the player has had: see `DB_RaidRoomUseCase`.
constexpr std::string_view RaidReward = "RaidReward";
/// When each battle was to begin, in Unix ms, of whose booking the cloud has said nothing. Any of them may count there
/// as lost, though it was never fought.
constexpr std::string_view LeagueBooking = "LeagueBooking";
/// Of a battle, as `UserPvpUseCase` writes it.
constexpr std::string_view LeagueResult = "LeagueResult";
/// New bests of which the boards may not know yet: see `ScoreBoards`.
constexpr std::string_view StageScore = "StageScore", DefenceScore = "DefenceScore", NoDieBossScore = "NoDieBossScore";
/// Of the game's own: see `OpenAscension`.
constexpr std::string_view Ascension = "Difficulty";
/// Likewise: the names of what was open to the player before the progress whose news haven't been told yet, each
/// between commas. A newcomer's is a comma.
constexpr std::string_view News = "News";

/// Empty where nothing of this kind is under way.
std::string Find(std::string_view kind);
/// Reaches the device with the next save.
void Note(std::string_view kind, std::string text);
/// The same at once. False where the device doesn't take it.
[[nodiscard]] bool NoteNow(std::string_view kind, std::string text);
/// Reaches the device with the next save.
void Drop(std::string_view kind);
}  // namespace OpenClaim
