#include "framework/network/Request.h"

#include <optional>
#include <unordered_map>

#include "engine/net/HttpRequest.h"
#include "framework/config/AppInfo.h"
#include "framework/config/Config.h"
#include "framework/input/InputBlockController.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/serializer/JsonUtilitySerializer.h"
#include "framework/time/UnixTime.h"

namespace {
constexpr int64_t staleSeconds = 60;  // a refusal that comes later than this answers a question of another time

struct Shared {
  Ref<CommonRequest> common = New<CommonRequest>();
  Ref<ISerializer> serializer = New<JsonUtilitySerializer>();
  Request::CommonFiller filler;
  Request::SessionGiver giveSession;
  std::unordered_map<uint32_t, Request::Handler> handlers;
  std::unordered_map<uint32_t, Request::RetryHandler> retryHandlers;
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

struct Connecting {
  Connecting() { ConnectingCounter::Connect(); }
  Connecting(const Connecting&) = delete;
  ~Connecting() { ConnectingCounter::Complete(); }
};
}  // namespace

void Request::SetSerializer(Ref<ISerializer> serializer) { All().serializer = std::move(serializer); }
void Request::AddErrorHandler(uint32_t code, Handler handler) { All().handlers[code] = std::move(handler); }
void Request::AddErrorHandler(uint32_t code, RetryHandler handler) { All().retryHandlers[code] = std::move(handler); }
void Request::ClearErrorHandlers() {
  All().handlers.clear();
  All().retryHandlers.clear();
}
void Request::SetCommonFiller(CommonFiller filler) { All().filler = std::move(filler); }
void Request::SetSessionGiver(SessionGiver giver) { All().giveSession = std::move(giver); }
Ref<CommonRequest> Request::GetCommonRequest() { return All().common; }

Task<Ref<Response>> Request::ConnectServerAsync(std::string api, Ref<Response> (*makeAnswer)()) {
  InputBlock block;
  int64_t stamp = UnixTime::Now();
  for (;;) {
    std::optional<RequestException> error;
    Ref<Response> answer = makeAnswer();
    try {
      switch (co_await SendAsync(api, stamp, answer)) {
        case Outcome::Answered: co_return answer;
        case Outcome::DealtWith: co_return nullptr;
        case Outcome::OutOfDate: stamp = UnixTime::Now(); continue;
      }
    } catch (const RequestException& failure) {
      error = failure;
    } catch (const Cancelled&) {
      throw;
    } catch (const std::exception&) {  // an answer that nobody can read
      error = RequestException(uint32_t(ErrorCode::UnknownError), "UnknownError");
    }
    if (!co_await WantsRetryAsync(*error)) throw CompletedException(*error);
  }
}

Task<Request::Outcome> Request::SendAsync(std::string api, int64_t stamp, Ref<Response> answer) {
  Common = All().filler ? All().filler(*this, All().common) : All().common;
  Common->ApplicationVersion = AppInfo::Version;
  Common->UnixTime = stamp;

  auto network = Config::Instance()->Network;
  HttpRequest request{.Url = network->BaseURL + api,
                      .Method = "POST",
                      .Headers = {{"Content-Type", "application/json"}},
                      .Body = All().serializer->Serialize(*this),
                      .Timeout = float(network->Timeout)};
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

  auto refusal = All().serializer->Deserialize<ServerError>(response->Body);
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
  Handler tell = HandlerOf(All().handlers, error.Code);
  if (RetryHandler ask = HandlerOf(All().retryHandlers, error.Code); ask && !tell) co_return co_await ask(error);

  if (!tell) tell = HandlerOf(All().handlers, uint32_t(ErrorCode::UnknownError));
  if (!tell) throw error;
  tell(error);
  co_return false;
}
