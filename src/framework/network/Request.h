#pragma once
#include <functional>

#include "engine/core/Task.h"
#include "framework/input/InputBlockController.h"
#include "framework/network/RequestRecords.h"
#include "framework/serializer/ISerializer.h"
#include "framework/util/BusyFlag.h"

struct HttpRequest;

/// The base of all questions to the game server:
///
///   struct LoginRequest : Request {
///     std::string Device;
///     FIELDS(Device)
///     Task<Ref<LoginResponse>> SendAsync() { return ConnectAsync<LoginResponse>("live_qv/login"); }
///   };
///
/// The record itself is the JSON body. While it is under way, touches are blocked and the connecting indicator shows.
/// An answer sets the server's clock. A failure first goes to the handler of its code, which may ask the player and
/// send it again, then reaches the caller as `CompletedException`.
struct Request : Record {
  using CommonFiller = std::function<Ref<CommonRequest>(Request&, Ref<CommonRequest>)>;
  using SessionGiver = std::function<Task<std::string>()>;

  Ref<CommonRequest> Common;
  FIELDS(Common)

  /// Deals with a refusal of this request alone: after true, `ConnectAsync` gives null instead of failing.
  HandleErrorDelegate ErrorHandler;

  /// Completes the common block just before each request is sent.
  static inline CommonFiller OnCommonSetting;

  static void SetSerializer(Ref<ISerializer> serializer);
  // One handler a code; a later one replaces it.
  static void AddErrorHandler(uint32_t code, ::ErrorHandler handler);
  static void AddErrorHandler(uint32_t code, RetryConfirmErrorHandler handler);
  static void ClearErrorHandlers();
  /// Asked before each request for what proves who sends it. Where it throws, the server counts as not answering.
  static void SetSessionGiver(SessionGiver giver);
  /// The block that all requests share, for whoever knows server and player.
  static Ref<CommonRequest> GetCommonRequest();
  /// While any remote operation runs.
  static BusyFlag IsConnecting();

  /// The signature of bytes under the network's `HmacKey`, as Base64.
  static std::string GetHash(std::string_view bytes);

protected:
  template <class Answer>
  Task<Ref<Answer>> ConnectAsync(std::string api) {
    InputBlock block;
    co_return co_await ConnectServerAsync<Answer>(std::move(api));
  }
  /// The same while the player plays on.
  template <class Answer>
  Task<Ref<Answer>> ConnectServerAsync(std::string api) {
    co_return As<Answer>(co_await RunAsync(std::move(api), [] { return Ref<Response>(New<Answer>()); }));
  }
  /// The request as it stands now, with this time in its common block.
  HttpRequest CreateRequest(const std::string& api, int64_t stamp);

private:
  enum class Outcome { Answered, DealtWith, OutOfDate };
  /// Each attempt fills an answer of its own: a broken one may have got half of its fields.
  Task<Ref<Response>> RunAsync(std::string api, Ref<Response> (*makeAnswer)());
  Task<Outcome> SendAsync(HttpRequest request, int64_t stamp, Ref<Response> answer);
  static Task<std::string> GetSessionAsync();
  static Task<bool> WantsRetryAsync(RequestException error);
};
