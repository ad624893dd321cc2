/*
 * Answers the framework's questions by passing them on to the widget kit, the cloud services and
 * the player's data. It holds no state: each call looks up the service it needs at that moment.
 */
#include "app/start/AppServices.h"

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/ranking/RankManager.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/reward/DataItem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/MarkPrice.h"
#include "ui/modes/ranking/TopRankerView.h"

void AppServices::ShowItemIcon(Handle<Image> image, int32_t itemId) const {
  UIExtension::LoadIcon(image, New<DataItem>(itemId, 0));
}

// The leading :: in the body matters: without it the name would mean this method, which would call
// itself without end.
void AppServices::MarkPrice(class Text& price, int32_t itemId, int64_t count) const {
  ::MarkPrice(price, itemId, count);
}

bool AppServices::IsShowTopRankers() const { return App::Firebase()->Remote()->IsShowTopRankers(); }

int32_t AppServices::BestStageCount() const {
  // Without a user in the repository the answer is 0, and the session isn't asked for one.
  return App::Repository()->User()->Get() ? Ref<UserDataModel>(PlaySession::CurrentUser())->BestRecordStageTotal() : 0;
}

void AppServices::ShowTopRankers(Handle<Node> panel) const {
  // Returns at once, while the panel goes on filling itself.
  panel->Get<TopRankerView>()->InitializeAsync(App::Rank()->TopRankers(), false).Forget();
}
