/*
 * Translates sign-in requests into calls of Accounts, and what that reports into JSON. Handle
 * sends token requests to Refresh, reads the others as JSON, applies the limits for each address
 * and then chooses by the action in the path. Calls that need no session come first; those after
 * Find need a valid token. The answer is given in a callback, which holds the exchange until then.
 */
#include "services/SignInService.h"

#include <algorithm>

#include "engine/data/DataError.h"
#include "engine/data/JsonValue.h"

namespace {
using Members = JsonValue::Members;

/// In the form that clients of such services read.
HttpAnswer Refusal(std::string_view reason) {
  // Only an internal error is the server's fault and gets 503; all other reasons blame the request
  // with 400.
  int status = reason == "INTERNAL_ERROR" ? 503 : 400;
  Members error{{"code", status}, {"message", std::string(reason)}};
  return {.Status = status, .Body = JsonValue(Members{{"error", std::move(error)}}).Write()};
}

const std::string Lifetime = std::to_string(Accounts::TokenSeconds);

// Makes the callback for calls that end with tokens. It owns the email and a share of the
// exchange, as Handle may have returned when it runs. The email is only sent back, and left out
// where it is empty.
Accounts::Answer AnswerWithTokens(const std::shared_ptr<HttpExchange>& exchange, std::string email = "") {
  return [exchange, email = std::move(email)](const std::string& refusal, const Accounts::Tokens& tokens) {
    if (!refusal.empty()) return exchange->Answer(Refusal(refusal));
    Members answer{{"localId", tokens.Uid}};
    if (!email.empty()) answer.emplace_back("email", email);
    // Without new tokens the answer holds just the uid, and the email if there is one.
    if (!tokens.IdToken.empty()) {
      answer.insert(answer.end(),
                    {{"idToken", tokens.IdToken}, {"refreshToken", tokens.RefreshToken}, {"expiresIn", Lifetime}});
    }
    exchange->Answer({.Body = JsonValue(std::move(answer)).Write()});
  };
}
}  // namespace

void SignInService::Handle(const std::shared_ptr<HttpExchange>& exchange, std::string_view path) {
  auto& call = exchange->Call();
  if (call.Method != "POST") return exchange->Answer(HttpAnswer::Error(405, "Only POST"));
  // Before the body is read as JSON, since a token request may be a form.
  if (path == "/token" || path == "/v1/token") return Refresh(exchange);

  JsonValue question;
  try {
    question = JsonValue::Read(call.Body);
  } catch (const DataError&) {
    return exchange->Answer(Refusal("INVALID_JSON"));
  }
  // Whatever stands before it is dropped: "/v1/accounts:signUp" gives "accounts:signUp". A path
  // without it gives an empty action, which matches none below.
  std::string_view action = path.substr(std::min(path.size(), path.find("accounts:")));
  std::string email = question["email"].ToString(), password = question["password"].ToString();
  std::string token = question["idToken"].ToString();

  // With a token, signUp adds an email to the account of that session and makes no new one.
  const bool isNew = action == "accounts:signUp" && token.empty();
  // A new account with a password counts against both limits, a guest against the second alone.
  // The password is counted first; when that is refused, no new account is counted.
  if ((!password.empty() && !_passwords.Take(call.Peer)) || (isNew && !_newAccounts.Take(call.Peer)))
    return exchange->Answer(Refusal("TOO_MANY_ATTEMPTS_TRY_LATER"));

  if (isNew) {
    // A guest has neither. If just one is given, Create gets both as they are.
    if (email.empty() && password.empty()) return _accounts.CreateGuest(AnswerWithTokens(exchange));
    return _accounts.Create(email, password, call.Peer, AnswerWithTokens(exchange, email));
  }
  if (action == "accounts:signInWithPassword")
    return _accounts.SignIn(email, password, call.Peer, AnswerWithTokens(exchange, email));

  auto player = _accounts.Find(token);
  // An operator's session is refused like an unknown token, so none of the calls below runs for
  // it.
  if (!player || player->IsOperator) return exchange->Answer(Refusal("INVALID_ID_TOKEN"));
  if (action == "accounts:lookup") return LookUp(exchange, player->Uid);
  if (action == "accounts:delete") return _accounts.Delete(*player, AnswerWithTokens(exchange));
  if (action == "accounts:update" || action == "accounts:signUp") {
    auto* providers = question["deleteProvider"].As<JsonValue::List>();
    // Looked at before Link: a request that takes "password" away unlinks, even where it holds an
    // email too.
    if (providers && std::ranges::count(*providers, JsonValue("password")) > 0) {
      return _accounts.Unlink(*player, AnswerWithTokens(exchange));
    }
    return _accounts.Link(*player, email, password, call.Peer, AnswerWithTokens(exchange, email));
  }
  // Reached only with a valid token; without one an unknown action has been refused above.
  exchange->Answer(HttpAnswer::Error(404, "No such call"));
}

/// The question comes as a form or as JSON.
void SignInService::Refresh(const std::shared_ptr<HttpExchange>& exchange) {
  auto& body = exchange->Call().Body;
  std::string kind, token;
  try {
    if (body.starts_with('{')) {
      auto question = JsonValue::Read(body);
      kind = question["grant_type"].ToString();
      token = question["refresh_token"].ToString();
    } else if (auto form = HttpCall::Of("POST", "/?" + body)) {
      kind = form->Parameter("grant_type");
      token = form->Parameter("refresh_token");
    }
  } catch (const DataError&) {
  }
  // A body that can't be read leaves the kind empty and is refused here as well.
  if (kind != "refresh_token") return exchange->Answer(Refusal("INVALID_GRANT_TYPE"));
  if (token.empty()) return exchange->Answer(Refusal("MISSING_REFRESH_TOKEN"));
  // The same token goes out under two names, "id_token" and "access_token".
  _accounts.Refresh(token, [exchange](const std::string& refusal, const Accounts::Tokens& tokens) {
    if (!refusal.empty()) return exchange->Answer(Refusal(refusal));
    exchange->Answer({.Body = JsonValue(Members{{"user_id", tokens.Uid},
                                                {"id_token", tokens.IdToken},
                                                {"access_token", tokens.IdToken},
                                                {"refresh_token", tokens.RefreshToken},
                                                {"expires_in", Lifetime},
                                                {"token_type", "Bearer"}})
                                  .Write()});
  });
}

void SignInService::LookUp(const std::shared_ptr<HttpExchange>& exchange, const std::string& uid) {
  _accounts.LookUp(uid, [exchange](const std::optional<Accounts::Account>& account) {
    if (!account) return exchange->Answer(Refusal("USER_NOT_FOUND"));
    // The time is sent as text, in milliseconds.
    Members user{{"localId", account->Uid}, {"createdAt", std::to_string(account->CreatedMs)}};
    // Without an email there is no provider to tell of, and both members are absent.
    if (!account->Email.empty()) {
      user.emplace_back("email", account->Email);
      user.emplace_back("providerUserInfo",
                        JsonValue::List{Members{{"providerId", "password"}, {"email", account->Email}}});
    }
    exchange->Answer({.Body = JsonValue(Members{{"users", JsonValue::List{std::move(user)}}}).Write()});
  });
}
