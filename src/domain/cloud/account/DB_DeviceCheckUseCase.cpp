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
  if (uid.empty()) co_return;
  if (token.empty()) {
    auto login = New<Entity>();
    login->Device = UserAccount::Instance()->Device;
    login->Session = token = Generate(8);
    login->Ts = App::Ntp()->UnixTimeMs();
    co_await _db->SetDataAsync(_root.Child(uid).Child("Login"), login, false);
  }
  App::Device()->SetSessionToken(token);
}

std::string DB_DeviceCheckUseCase::Generate(int32_t length) {
  std::string token = Ciphers::RandomBytes(size_t(length));
  for (char& c : token) c = Characters[static_cast<unsigned char>(c) % Characters.size()];
  return token;
}
