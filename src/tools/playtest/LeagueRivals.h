#pragma once

/// Others for the league of this week, where the run's own server knows nobody: teams as strong as the player's now.
/// Those that the week already has stay.
void InviteLeagueRivals();
