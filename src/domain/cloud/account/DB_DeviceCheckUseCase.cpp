/*
 * Keeps a login mark per user id under `Login`, made of device, session and time. `Stamp` passes
 * the session token on to the device manager, and `RenewAsync` later builds a new mark from that
 * token, so `Stamp` has to come first.
 */
#include "domain/cloud/account/DB_DeviceCheckUseCase.h"

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/session/DeviceManager.h"
#include "engine/data/Ciphers.h"

DB_DeviceCheckUseCase::DB_DeviceCheckUseCase()
    : _db(App::Firebase()->Database()), _root(_db->GetCollection(Collection)) {}

Task<Ref<DB_DeviceCheckUseCase::Entity>> DB_DeviceCheckUseCase::GetStatusAsync() {
  return _db->GetDataAsync<Entity>(_root.Child(UserAccount::Load()->Uid).Child("Login"));
}

Task<> DB_DeviceCheckUseCase::Stamp(std::string token) {
  std::string uid = UserAccount::Load()->Uid;
  // Without a user id there is no place for a mark, and the device gets no token either.
  if (uid.empty()) co_return;
  if (token.empty()) {
    token = Generate(8);
    co_await _db->SetDataAsync(_root.Child(uid).Child("Login"), MarkOf(token), false);
  }
  App::Device()->SetSessionToken(token);
}

Task<> DB_DeviceCheckUseCase::RenewAsync(std::string earlierSession) {
  // Writing and reading back turns the record into the plain JSON value that the transaction can
  // assign to the node.
  const auto mark = JsonValue::Read(Json::Write(*MarkOf(App::Device()->SessionToken())));
  co_await _root.Child(UserAccount::Load()->Uid).Child("Login").TransactAsync([=](JsonValue& login) {
    // Returning false leaves the node as it is, so a newer login's mark survives.
    if (login["Session"] != JsonValue(earlierSession)) return false;  // somebody has logged in meanwhile
    login = mark;
    return true;
  });
}

Ref<DB_DeviceCheckUseCase::Entity> DB_DeviceCheckUseCase::MarkOf(const std::string& session) {
  auto login = New<Entity>();
  login->Device = UserAccount::Instance()->Device;
  login->Session = session;
  login->Ts = App::Ntp()->UnixTimeMs();
  return login;
}

std::string DB_DeviceCheckUseCase::Generate(int32_t length) {
  std::string token = Ciphers::RandomBytes(size_t(length));
  // The remainder picks one of the 62 characters: byte 200 gives 200 % 62 = 14, which is `O`.
  for (char& c : token) c = Characters[static_cast<unsigned char>(c) % Characters.size()];
  return token;
}
