#include "framework/list/AnimatedListItem.h"

#include "engine/animation/AnimationClipPlayer.h"
#include "engine/core/Tween.h"
#include "engine/core/Waits.h"
#include "engine/scene/Prefab.h"

namespace {
/// In their order, each staying where it is.
void MoveChildren(const std::vector<Ref<Node>>& children, Node& to) {
  for (auto& child : std::vector(children)) child->SetParent(&to);
}
}  // namespace

void AnimatedListItem::Appear(int32_t index) {
  auto prefab = _animationTemplate.empty() ? nullptr : Prefab::Load(_animationTemplate);
  if (!prefab || !prefab->Template().Get<AnimationClipPlayer>() || prefab->Template().Children().empty()) return;
  const auto content = GetNode().Children();
  Handle<Node> animation = prefab->CopyTo(GetNode());
  MoveChildren(content, *animation->Children().front());
  AppearAsync(animation, index).Forget();
}

/// On the real clock: the game may stand still behind the list.
Task<> AnimatedListItem::AppearAsync(Handle<Node> animation, int32_t index) {
  Handle<Node> root = animation->Children().front();
  auto player = animation->Get<AnimationClipPlayer>();
  const Vec3 place = root->LocalPosition();
  player->SetNormalizedTime(0);
  player->SetSpeed(0);

  // A row that goes meanwhile takes all with it, and the access to it ends this quietly.
  root->SetActive(false);
  if (_startDelayTime > 0) co_await Delay(_startDelayTime, Clock::Real);
  root->SetActive(true);
  if (float seconds = _delayTimeByItemIndex * float(index); seconds > 0) co_await Delay(seconds, Clock::Real);
  co_await Tween(root.get(), player->Length(), [player](float time) {
    player->SetNormalizedTime(time);
  }).On(Clock::Real);

  root->SetLocalPosition(place);
  MoveChildren(root->Children(), GetNode());
  animation->Destroy();
}
