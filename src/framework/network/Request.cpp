#include "framework/network/Request.h"

#include <unordered_map>

#include "engine/core/Waits.h"
#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/net/HttpRequest.h"
#include "framework/config/AppInfo.h"
#include "framework/config/Config.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/serializer/JsonUtilitySerializer.h"
#include "framework/time/UnixTime.h"

namespace {
constexpr int64_t staleSeconds = 60;  // a refusal that comes later than this answers a question of another time

struct Shared {
  Ref<CommonRequest> common = New<CommonRequest>();
  Ref<ISerializer> serializer = New<JsonUtilitySerializer>();
  Request::SessionGiver giveSession;
  std::unordered_map<uint32_t, ErrorHandler> handlers;
  std::unordered_map<uint32_t, RetryConfirmErrorHandler> retryHandlers;
};
Shared& All() {
  static Shared shared;
  return shared;
}

/// Empty where nobody registered.
template <class Handler>
Handler HandlerOf(const std::unordered_map<uint32_t, Handler>& handlers, uint32_t code) {
  auto found = handlers.find(code);
  return found == handlers.end() ? Handler() : found->second;
}
}  // namespace

void Request::SetSerializer(Ref<ISerializer> serializer) { All().serializer = std::move(serializer); }
void Request::AddErrorHandler(uint32_t code, ::ErrorHandler handler) { All().handlers[code] = std::move(handler); }
void Request::AddErrorHandler(uint32_t code, RetryConfirmErrorHandler handler) {
  All().retryHandlers[code] = std::move(handler);
}
void Request::ClearErrorHandlers() {
  All().handlers.clear();
  All().retryHandlers.clear();
}
void Request::SetSessionGiver(SessionGiver giver) { All().giveSession = std::move(giver); }
Ref<CommonRequest> Request::GetCommonRequest() { return All().common; }
BusyFlag Request::IsConnecting() { return BusyFlag(ConnectingCounter::ConnectCount()); }

std::string Request::GetHash(std::string_view bytes) {
  auto key = Ciphers::FromBase64(Config::Instance()->Network->HmacKey);
  if (!key) throw DataError("the key of signatures is no Base64 text");
  return Ciphers::ToBase64(Ciphers::HmacSha256(bytes, *key));
}

Task<Ref<Response>> Request::RunAsync(std::string api, Ref<Response> (*makeAnswer)()) {
  int64_t stamp = UnixTime::Now();
  std::optional<InputBlock> block;
  for (;;) {
    HttpRequest request = CreateRequest(api, stamp);
    RequestException error(uint32_t(ErrorCode::UnknownError), "UnknownError");
    std::exception_ptr failure;
    Ref<Response> answer = makeAnswer();
    try {
      switch (co_await SendAsync(std::move(request), stamp, answer)) {
        case Outcome::Answered: co_return answer;
        case Outcome::DealtWith: co_return nullptr;
        case Outcome::OutOfDate: stamp = UnixTime::Now(); continue;
      }
    } catch (const RequestException& known) {
      error = known;
      failure = std::current_exception();
    } catch (const Cancelled&) {
      throw;
    } catch (const std::exception&) {  // an answer that nobody can read
      failure = std::current_exception();
    }
    if (!co_await WantsRetryAsync(error)) throw CompletedException(failure);
    block.emplace();  // the question to the player has released all others
  }
}

HttpRequest Request::CreateRequest(const std::string& api, int64_t stamp) {
  Common = OnCommonSetting ? OnCommonSetting(*this, All().common) : All().common;
  Common->ApplicationVersion = AppInfo::Version;
  Common->UnixTime = stamp;

  auto network = Config::Instance()->Network;
  return {.Url = network->BaseURL + api,
          .Method = "POST",
          .Headers = {{"Content-Type", "application/json"}},
          .Body = All().serializer->Serialize(*this),
          .Timeout = float(network->Timeout)};
}

Task<Request::Outcome> Request::SendAsync(HttpRequest request, int64_t stamp, Ref<Response> answer) {
  Ref<HttpResponse> response;
  {
    Connecting connecting;
    if (std::string session = co_await GetSessionAsync(); !session.empty()) {
      request.Headers.emplace_back("Authorization", "Bearer " + session);
    }
    response = co_await request.SendAsync();
  }

  if (response->Status == 200) {
    All().serializer->Deserialize(*answer, response->Body);
    // A block without a time would set the game back to 1970, and with it every limit and timer.
    if (answer->Common && answer->Common->UnixTime > 0) UnixTime::SetNow(answer->Common->UnixTime);
    co_return Outcome::Answered;
  }
  if (response->Status != 400) throw RequestException(uint32_t(response->Status), response->Body);

  auto refusal = All().serializer->Deserialize<Error>(response->Body);
  if (UnixTime::Now() - stamp > staleSeconds) co_return Outcome::OutOfDate;
  if (ErrorHandler && ErrorHandler(*refusal)) co_return Outcome::DealtWith;
  throw RequestException(*refusal);
}

Task<std::string> Request::GetSessionAsync() {
  if (!All().giveSession) co_return "";
  try {
    co_return co_await All().giveSession();
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception& error) {
    throw RequestException(uint32_t(ErrorCode::TIME_OUT), error.what());
  }
}

/// Tells whoever registered for the error. Only a handler that asks the player can bring a retry.
Task<bool> Request::WantsRetryAsync(RequestException error) {
  // Copies, since a handler may register another one in its place.
  auto tell = HandlerOf(All().handlers, error.Code);
  if (auto ask = HandlerOf(All().retryHandlers, error.Code); ask && !tell) {
    try {
      co_return co_await ask(error);
    } catch (const Cancelled&) {  // a change of scene has closed the question
    }
    co_await NextFrame();  // there is none when the app has ended, and then nobody has to hear of the failure
    co_return false;
  }

  if (!tell) tell = HandlerOf(All().handlers, uint32_t(ErrorCode::UnknownError));
  if (!tell) throw error;
  tell(error);
  co_return false;
}
