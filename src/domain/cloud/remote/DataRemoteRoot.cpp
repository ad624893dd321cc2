/*
 * Picks from the remote settings what applies to this player and device. The uid decides
 * membership of the user list, the app version selects the server entry and the notice, the
 * language option selects texts and links, and the clock ends a notice.
 */
#include "domain/cloud/remote/DataRemoteRoot.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "master/define/E_Language.h"

namespace {
E_Language OptionLanguage() { return E_Language(OptionSaveData::Instance()->LanguageIndex); }
}  // namespace

bool DataRemoteUserList::IsUser() const { return Users.Contains(UserAccount::Instance()->Uid); }

// Null entries are dropped here because GetVersion calls into each one unchecked.
DataRemoteVersion::DataRemoteVersion(const Ref<DTO>& dto)
    : Versions(dto->Versions.Where([](auto& entry) { return bool(entry); })), DefaultVersoin(dto->Default) {}

Ref<VersionEntity> DataRemoteVersion::GetVersion() const {
  // Where ranges overlap, the first match in list order wins; the default serves versions outside
  // all of them.
  auto found = Versions.Find([version = App::AppVersion()](auto& entry) { return entry->IsVersionRange(version); });
  return found ? found : DefaultVersoin;
}

const std::string& DataRemoteTermOfService::Service() const {
  return OptionLanguage() == E_Language::Kor ? ServiceUrlKr : ServiceUrl;
}

const std::string& DataRemoteTermOfService::Privacy() const {
  return OptionLanguage() == E_Language::Kor ? PrivacyUrlKr : PrivacyUrl;
}

bool DataRemoteNoticeEntity::IsShow() const {
  auto end = DateTime::Parse(EndDate, "yyyy/MM/dd HH:mm:ss", DateKind::Utc);
  // An end date that can't be parsed counts as none, so the notice stays up.
  return !end || App::Ntp()->UtcNow() < *end;
}

const std::string& DataRemoteNoticeEntity::Desc() const {
  switch (OptionLanguage()) {
    case E_Language::Kor: return Kr;
    case E_Language::Jpn: return Jp;
    case E_Language::Chn: return Cn.empty() ? En : Cn;
    case E_Language::Es: return Es.empty() ? En : Es;
    case E_Language::Ru: return Ru.empty() ? En : Ru;
    default: return En;
  }
}

Ref<DataRemoteNoticeEntity> DataRemoteNotice::GetNotice(int32_t version) const {
  Ref<DataRemoteNoticeEntity> newest;
  for (auto& notice : List) {
    // With notices for 10, 20 and 30, version 25 gets that of 20. Among equal versions the first
    // in the list stays.
    if (notice && notice->Version <= version && (!newest || notice->Version > newest->Version)) newest = notice;
  }
  return newest;
}
