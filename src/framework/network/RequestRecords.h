#pragma once
#include <functional>
#include <stdexcept>

#include "engine/core/Fields.h"
#include "engine/core/Task.h"

/// What the game tells the server with every request.
struct CommonRequest : Record {
  int32_t Server = 0;
  std::string Uid, ApplicationVersion;
  uint32_t ResourceVersion = 0, MasterVersion = 0;
  int64_t UnixTime = 0;  ///< When the request was first sent, in seconds of the server's clock.
  uint32_t OS = 2;       ///< Android.
  FIELDS(Server, Uid, ApplicationVersion, ResourceVersion, MasterVersion, UnixTime, OS)
};

/// What the server tells with every answer.
struct CommonResponse : Record {
  int64_t UnixTime = 0;
  uint32_t ResourceVersion = 0, MasterVersion = 0;
  FIELDS(UnixTime, ResourceVersion, MasterVersion)
};

/// The base of all answers.
struct Response : Record {
  Ref<CommonResponse> Common;  ///< Null where the answer has none.
  FIELDS(Common)
};

/// Why the server refuses a request.
struct Error : Record {
  uint32_t Code = 0;
  std::string Message;
  Ref<CommonResponse> Common;
  std::string ToUrl, DisplayMessage;
  FIELDS(Code, Message, Common, ToUrl, DisplayMessage)
};

ENUM(ErrorCode, TIME_OUT = 0, NOT_FOUND_USER = 1, Maintenance = 10, PURCHASE_ERROR_EXIST_RECEIPT = 20,
     PURCHASE_ERROR_INVAILD_RECEIPT = 21, COUPON_NOT_FOUND = 30, COUPON_USED = 31, COUPON_USED_SAME_TYPE = 32,
     COUPON_EXPIRED = 33, NICKNAME_DUPLICATION_WRONG = 41, BLACK_USER = 99, UnknownError = 100)

/// A request that failed: with the server's own code, the HTTP status, or 0 where there was no answer.
struct RequestException : std::runtime_error {
  RequestException(uint32_t code, const std::string& message) : std::runtime_error(message), Code(code) {}
  explicit RequestException(const Error& error)
      : std::runtime_error(error.Message),
        Code(error.Code),
        CommonResponse(error.Common),
        ToUrl(error.ToUrl),
        DisplayMessage(error.DisplayMessage) {}

  uint32_t Code;
  Ref<::CommonResponse> CommonResponse;
  std::string ToUrl, DisplayMessage;
};

/// A failed request of which the player has been told already: its caller only goes on without the answer.
struct CompletedException : std::runtime_error {
  explicit CompletedException(std::exception_ptr inner) : std::runtime_error(ErrorText(inner)), Inner(inner) {}
  std::exception_ptr Inner;  ///< A `RequestException`, or why the answer couldn't be read.
};

using ErrorHandler = std::function<void(const RequestException&)>;
/// Asks the player; true tries again.
using RetryConfirmErrorHandler = std::function<Task<bool>(RequestException)>;
/// True where it has dealt with the refusal.
using HandleErrorDelegate = std::function<bool(const Error&)>;
