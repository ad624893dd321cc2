/*
 * Describes a ranking event from its table row, with its reward bands in order of rank. The
 * ranking type, read once in the constructor, decides which content must be unlocked to enter and
 * whose message explains a refusal. The icon is loaded separately, on request.
 */
#include "domain/data/mission/DataRankEvent.h"

#include <optional>

#include "base/App.h"
#include "base/util/IconLoader.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/PlaySession.h"
#include "master/define/E_Contents.h"
#include "master/define/MissionEnums.h"
#include "master/mission/RankEventMaster.h"
#include "master/mission/RankRewardMaster.h"
#include "master/text/Localize.h"

namespace {

std::optional<E_Contents> ContentsOfRanking(E_Ranking ranking) {
  if (ranking == E_Ranking::Defence) return E_Contents::DefenceDungeon;
  if (ranking == E_Ranking::NoDieBoss) return E_Contents::NoDieBoss;
  // No content to unlock, which `CanEntry` has to tell apart from one that is still locked.
  return std::nullopt;
}

}  // namespace

DataRankEvent::DataRankEvent(int32_t key) : _key(key), _master(RankEventMaster::Get(key)) {
  if (!_master) return;
  _start = _master->Start;
  _end = _master->End;
  _checkStart = _master->CheckStart;
  _rewardMasters = RankRewardMaster::By<&RankRewardMaster::Key>(_master->RewardKey).Copy();
  // Sorts the copy, not the list that `By` returned.
  _rewardMasters.SortBy([](auto& band) { return band->rank_min; });
  _rankingType = ParseEnum<E_Ranking>(_master->Type);
}

std::string DataRankEvent::Name() const {
  return _master ? Localize::Get("RankEventName_" + std::to_string(_key)) : "";
}

std::string DataRankEvent::Tip() const { return _master ? Localize::Get("RankEventDesc_" + std::to_string(_key)) : ""; }

bool DataRankEvent::CanEntry() const {
  auto contents = ContentsOfRanking(_rankingType);
  // The stage ranking is open to everyone; any other type without a content is refused.
  return contents ? PlaySession::IsUnlock(*contents) : _rankingType == E_Ranking::Stage;
}

std::string DataRankEvent::GetMessageNeedUnlock() const {
  auto contents = ContentsOfRanking(_rankingType);
  if (!contents || !App::Session()) return "";
  auto control = App::Session()->Contents()->GetContentsControl(*contents);
  return control ? control->Message() : "";
}

std::string DataRankEvent::Icon() const { return _master ? _master->Type : ""; }

const Ref<IconLoader>& DataRankEvent::IconLoader() const {
  // Created on the first request and then kept, so callers share one loader.
  if (!_iconLoader) _iconLoader = New<::IconLoader>();
  return _iconLoader;
}

// Returns without waiting, so the icon may not be there yet.
void DataRankEvent::LoadIcon() const { IconLoader()->LoadAsync("RankEvent", Icon()).Forget(); }
