/*
 * Writes the coins and gems of the session's player into two texts whenever the panel is enabled,
 * then follows their changes until it is disabled.
 */
#include "ui/kit/price/HeldMoneyView.h"

#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Format.h"

void HeldMoneyView::OnEnable() {
  const Ref<UserDataModel> user = PlaySession::CurrentUser();
  auto follow = [this](const Handle<Text>& text, int64_t now, auto& changes) {
    text->SetText(Format("{0:N0}", now));
    _following.Add(changes.Subscribe(this, [text](int64_t count) { text->SetText(Format("{0:N0}", count)); }));
  };
  follow(_coins, user->Coin(), user->OnUpdateCoin());
  follow(_gems, user->Gem(), user->OnUpdateGem());
}
