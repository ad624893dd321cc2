/*
 * Finds or creates the scene's panel manager and answers questions about the panels it keeps.
 * Awake sets the handle that Instance and UntilUncoveredAsync read, so Instance relies on the
 * copied prefab waking a manager before it returns.
 */
#include "ui/main/PanelManager.h"

#include <algorithm>

#include "base/App.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Waits.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "framework/popup/PopupManager.h"
#include "master/text/CharacterTextMaster.h"

namespace {
Handle<PanelManager> presentPanelManager;
}

Handle<PanelManager> PanelManager::Instance() {
  if (!presentPanelManager) Prefab::Load("Prefab/UI/PanelCanvas")->CopyTo(Scenes::Active()->Top());
  return presentPanelManager;
}

void PanelManager::Awake() { presentPanelManager = this; }

bool PanelManager::Shows(PanelRole role) const {
  // The role test must come first: a panel class without a Role leaves IsShow unset, and calling
  // an empty std::function throws.
  return std::ranges::any_of(_panels, [role](auto& kept) { return kept.second.Role == role && kept.second.IsShow(); });
}

Task<> PanelManager::UntilUncoveredAsync() {
  // Tested again after each wait, since another window may have opened before this resumes.
  const auto isFree = [] {
    return !App::Popup()->IsPopup() && !(presentPanelManager && presentPanelManager->IsStoryShow());
  };
  while (!isFree()) co_await Until(isFree);
}

Handle<Node> PanelManager::ResultRoot() const { return DataWorld::IsSameSceneMode() ? _rootForGameResultPanel : _root; }

bool PanelManager::IsStoryDue(const std::string& groupkey, int32_t storyStamp) {
  if (CharacterTextMaster::By<&CharacterTextMaster::GroupKey>(groupkey).empty()) return false;
  return storyStamp <= 0 || !PlaySession::CurrentUser()->StoryStamp().Contains(storyStamp);
}
