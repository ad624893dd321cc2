/*
 * Keeps the state of the latest ascension as one line of four numbers in `OpenClaim`. `Begin`
 * writes it, `SetTimeLeft` reads and rewrites it, and `End` drops it. `Find` accepts it only while
 * its ascension count equals the user's.
 */
#include "domain/rules/growth/OpenAscension.h"

#include <sstream>

#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/save/OpenClaim.h"
#include "engine/core/Format.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

void OpenAscension::Begin(int32_t stageBefore, bool isGivenUp) {
  OpenAscension open;
  open.Ascensions = PlaySession::CurrentUser()->AscendCount();
  open.StageBefore = stageBefore;
  open.TimeLeft = GlobalConfigMaster::GetInt(E_GlobalConfig::AscendBossTime);
  open.IsGivenUp = isGivenUp;
  open.Note();
}

OpenAscension OpenAscension::Find() {
  auto user = PlaySession::CurrentUser();
  OpenAscension open;
  open.StageBefore = user->LastAscendStage();  // an older save has only the first number
  // "5 120 30 0" gives ascension 5, stage 120 before it, 30 seconds left and not given up. Where
  // the text ends early, the remaining fields keep the values they had.
  std::istringstream(OpenClaim::Find(OpenClaim::Ascension)) >> open.Ascensions >> open.StageBefore >> open.TimeLeft >>
      open.IsGivenUp;
  return open.Ascensions == user->AscendCount() ? open : OpenAscension();
}

void OpenAscension::SetTimeLeft(int32_t seconds) {
  OpenAscension open = Find();
  // A rush at 0 can't be started again, only a new `Begin` does that.
  if (!open || open.TimeLeft == 0) return;
  open.TimeLeft = seconds;
  open.Note();
}

void OpenAscension::End() { OpenClaim::Drop(OpenClaim::Ascension); }

void OpenAscension::Note() const {
  // The order must match the reading in `Find`, and the flag is written as 0 or 1 because the
  // stream reads a bool that way.
  OpenClaim::Note(OpenClaim::Ascension,
                  Format("{0} {1} {2} {3}", Ascensions, StageBefore, TimeLeft, int32_t(IsGivenUp)));
}
