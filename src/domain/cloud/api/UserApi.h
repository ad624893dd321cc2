#pragma once
#include "domain/cloud/api/E_StatusCode.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "framework/network/Request.h"

// What the game asks its server about the player's account.

namespace Api::User::Login {
struct Response : ::Response {
  Ref<RepositoryStoreLocal> UserData;  ///< The server's copy of the save; null where it has none.
  int32_t Code = 0;                    ///< `E_StatusCode`.
  std::string OpenId;
  int32_t ChangeNick = 0;  ///< 1 where the nickname must be changed.
  std::string Session;
  int64_t LCount = 0;
  FIELDS(UserData, Code, OpenId, ChangeNick, Session, LCount)

  bool IsCooltime() const { return Cooltime() >= 0 && Cooltime() < 1000; }
  /// The wait to tell the player while logins are paused.
  int32_t Cooltime() const { return Code - int32_t(E_StatusCode::LoginCooltime); }
};

struct Request : ::Request {
  std::string Device;
  int64_t LCount = 0;
  FIELDS(Device, LCount)

  Task<Ref<Response>> ConnectAsync() { return ::Request::ConnectAsync<Response>("live_qv/login"); }
};
}  // namespace Api::User::Login

namespace Api::User::Create {
struct Response : ::Response {
  std::string Uid, SupportId, Nick;
  Ref<RepositoryStoreLocal> Repository;  ///< The save with which the new account begins.
  FIELDS(Uid, SupportId, Nick, Repository)
};

struct Request : ::Request {
  std::string Nick, Uid, Device;
  FIELDS(Nick, Uid, Device)

  Task<Ref<Response>> ConnectAsync() { return ::Request::ConnectAsync<Response>("live_qv/create"); }
};
}  // namespace Api::User::Create

namespace Api::User::Coupon {
struct Response : ::Response {
  int32_t Gem = 0;
  FIELDS(Gem)
};

struct Request : ::Request {
  std::string Coupon;
  std::string Device, Session;  ///< Who asks, so that another device's request is taken for no second attempt.
  int64_t Attempt = 0;          ///< The same for each repetition.
  FIELDS(Coupon, Device, Session, Attempt)

  Task<Ref<Response>> ConnectAsync() { return ::Request::ConnectAsync<Response>("live_qv/coupon"); }
};
}  // namespace Api::User::Coupon

namespace Api::User::ChangeNick {
struct Response : ::Response {
  int32_t Code = 0;  ///< Not 0: the name is taken or not allowed.
  FIELDS(Code)
};

struct Request : ::Request {
  std::string CurrentNick, TargetNick;
  FIELDS(CurrentNick, TargetNick)

  Task<Ref<Response>> ConnectAsync() { return ::Request::ConnectAsync<Response>("live_qv/change_nick"); }
};
}  // namespace Api::User::ChangeNick
