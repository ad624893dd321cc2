/*
 * Holds one control for each master row and asks these which contents are open. To announce news
 * it compares two moments: a stamp in `OpenClaim` keeps the names that were open before a step of
 * progress, and whatever is open now but not named there is new. `CheckUnlockMessage` drops the
 * stamp, shows the dialogs one after another and then lets the battle check its stories.
 */
#include "domain/rules/growth/ContentsControlManager.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IRuleWindows.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/save/OpenClaim.h"
#include "master/config/ContentsControlMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"

// Must run once before anything is asked: without rows all contents count as locked, and a second
// call would add every row again.
void ContentsControlManager::Initialize(Ref<UserDataModel> user) {
  _user = std::move(user);
  for (auto& row : ContentsControlMaster::GetList()) _list.Add(New<DataContentsControl>(row, _user));
}

Ref<DataContentsControl> ContentsControlManager::GetContentsControl(E_Contents contents) const {
  if (contents == E_Contents::Unknown) return nullptr;  // such rows only tell a story, and lock nothing
  return _list.Find([&](auto& control) { return control->Contents() == contents; });
}

Ref<DataContentsControl> ContentsControlManager::GetContentsControl(const std::string& name) const {
  return _list.Find([&](auto& control) { return control->Master()->Contents == name; });
}

bool ContentsControlManager::IsUnlock(E_Contents contents) const {
  auto control = GetContentsControl(contents);
  return control && control->IsUnlock();
}

bool ContentsControlManager::IsUnlock(const std::string& name) const {
  auto control = GetContentsControl(name);
  return control && control->IsUnlock();
}

List<Ref<DataContentsControl>> ContentsControlManager::GetUnlockContents() const {
  return _list.Where([](auto& control) { return control->IsUnlock(); });
}

void ContentsControlManager::Stamp(const List<Ref<DataContentsControl>>& open) {
  if (!OpenClaim::Find(OpenClaim::News).empty()) return;
  // The leading comma keeps the stamp from being empty when nothing is open yet, as an empty one
  // means that none was taken. With contents A and B open it reads ",A,B,".
  std::string names = ",";
  for (auto& control : open) names += control->Master()->Contents + ",";
  OpenClaim::Note(OpenClaim::News, std::move(names));
}

void ContentsControlManager::StampForDiff() { Stamp(GetUnlockContents()); }

void ContentsControlManager::StampBeforeAscend() {
  // Contents that open by ascending are left out of the stamp, so those now open are announced as
  // new.
  Stamp(GetUnlockContents().Where([](auto& open) { return !open->IsAscendUnlock(); }));
}

List<Ref<DataContentsControl>> ContentsControlManager::GetDiffContents() const {
  return GetUnlockContents().Where([stamp = OpenClaim::Find(OpenClaim::News)](auto& open) {
    // The commas on both sides make whole names match: a stamp of ",AB," doesn't hide a content
    // named A. Without a stamp, everything open would count as new.
    return !stamp.contains("," + open->Master()->Contents + ",");
  });
}

Task<> ContentsControlManager::CheckUnlockMessage(bool isQuestComplete) {
  if (OpenClaim::Find(OpenClaim::News).empty()) co_return;

  const auto news = GetDiffContents();
  // The news is worked out first, as it needs the stamp. Dropping it before the first wait lets a
  // second call return at once instead of showing the same dialogs.
  OpenClaim::Drop(OpenClaim::News);
  for (auto& opened : news) {
    std::string message = opened->UnlockMessage();
    if (message.empty() || message == "None") continue;
    // Read anew for each dialog, so switching auto battle while one is open affects the next.
    bool isUnattended = App::FlashMemory()->AutoBattle;
    int32_t autoClose = isUnattended ? GlobalConfigMaster::GetInt(E_GlobalConfig::AutoCloseTimePopup) : 0;
    co_await IRuleWindows::Current().ShowOpened(opened->Master()->Contents, message, autoClose);
  }
  // The session may have ended while the dialogs were open.
  if (App::Session()) co_await IBattleProgress::Current().StoryCheck(isQuestComplete);
}

Ref<DataContentsControl> ContentsControlManager::GetStoryContents(const Ref<UserDataModel>& user) const {
  return _list.Find([&](auto& control) {
    const ContentsControlMaster& row = *control->Master();
    return !row.Story.empty() && !user->StoryStamp().Contains(row.StoryStamp) && control->IsUnlock();
  });
}
