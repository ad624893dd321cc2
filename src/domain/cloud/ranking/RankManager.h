#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/core/Subject.h"

class DataRank;
class DatabaseListener;
class DatabaseSnapshot;

/// Follows the player's place in the stage ranking of their server, and keeps its best three for the fade screen.
class RankManager : public Object {
public:
  /// At each login: leaves the row of the player before.
  Task<> InitializeAsync(std::string uid);

  /// With its score as text; null for a player who isn't ranked.
  const Ref<DataRank>& CurrentRankStage() const { return _currentRankStage; }
  const List<Ref<DataRank>>& TopRankers() const { return _topRankers; }
  /// The player's rank, at each change of their row.
  Observable<int32_t>& OnStageRank() { return _subjectStageRank; }

  /// Reads at most once a minute, as long as it has any.
  Task<> UpdateTopRanker();
  Task<> DelayUpdateTopRanker();

private:
  void OnRowChanged(const DatabaseSnapshot& row);

  Subject<int32_t> _subjectStageRank;
  Ref<DatabaseListener> _listener;
  Ref<DataRank> _currentRankStage;
  double _topReadAt = 0;  // seconds of the real clock
  List<Ref<DataRank>> _topRankers;
};
