/*
 * Draws what a hero controller reports, as a pad with a ball under the finger and as a ball beside
 * the hero. Both views listen to its input and release signals and turn the power, from 0 to 1,
 * into a distance along the direction. They keep no input of their own, so a view changes only
 * when a signal comes.
 */
#include "battle/view/input/TouchControlView.h"

#include <cmath>

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
// Keeps the node's depth, as the points that come in are flat.
void PlaceFlat(Node& node, Vec2 point) { node.SetPosition(Vec3(point, node.Position().z)); }

// For an image that points up at angle 0. Right, (1, 0), gives -90 degrees, which is a clockwise
// quarter turn.
void PointAlong(Node& node, Vec2 direction) {
  node.SetLocalAngles({0, 0, glm::degrees(std::atan2(-direction.x, direction.y))});
}
}  // namespace

// Has to be read before the first input moves the root away from its home.
void TouchControlView::Awake() { _basePosition = _root->Get<Box>()->Position(); }

void TouchControlView::Initialize(float radius, const Ref<IHeroController>& heroController) {
  // Lets go of the former controller, so that a second call doesn't leave the view listening to
  // two.
  _disable.Dispose();
  _background->Get<Box>()->SetSize(Vec2(2 * radius));
  if (_touchDirection) _touchDirection->Get<Box>()->SetSize(Vec2(2 * radius));
  _touchBall->Get<Box>()->SetPosition(Vec2(0));

  // The ball's own radius is taken off so that its edge stops at the pad's: a radius of 150 with a
  // ball of 50 leaves 100 canvas units of travel, which the screen scale turns into pixels.
  _disable.Add(heroController->OnInput().Subscribe(
      this, [this, radius](InputInfo input) { Show(input, (radius - _ballRadius) * Interface::ScreenScale()); }));
  _disable.Add(heroController->OnRelease().Subscribe(this, [this](Vec3) { Rest(); }));
}

void TouchControlView::Show(const InputInfo& input, float travel) {
  _root->SetActive(true);
  PlaceFlat(*_root, input.StartPosition);
  PlaceFlat(_touchBall->GetNode(), input.StartPosition + input.Direction * input.Power * travel);
  if (_touchDirection) PointAlong(_touchDirection->GetNode(), input.Direction);
}

void TouchControlView::Rest() {
  auto hintSeconds = float(GlobalConfigMaster::GetInt(E_GlobalConfig::PadGuideTime));
  // Once the hint's time is over, the pad shows only while the stick is held.
  if (BattleManager::Instance()->PlayTime() >= hintSeconds) return _root->SetActive(false);
  _root->Get<Box>()->SetPosition(_basePosition);
  _touchBall->Get<Box>()->SetPosition(Vec2(0));
}

void CharacterDirectionView::Initialize(float radius, const Ref<IHeroController>& heroController) {
  float travel = radius / _touchBall->GetNode().WorldScale().x;
  heroController->OnInput().Subscribe(this, [this, travel](InputInfo input) { Show(input, travel); });
  heroController->OnRelease().Subscribe(this, [this](Vec3) { _touchBall->GetNode().SetActive(false); });
}

void CharacterDirectionView::Show(const InputInfo& input, float travel) {
  Node& ball = _touchBall->GetNode();
  auto& battle = BattleManager::Instance();
  if (!ball.GetAbove<Canvas>() || !battle || battle->Phase() == BattlePhase::Preparing) return;
  auto hero = battle->PlayerManager()->ControlHero();
  if (!hero) return;

  ball.SetActive(true);
  // The hero is seen by one camera and the ball by another, so the position passes through the
  // viewport, which both share. Its depth is dropped, and the ball keeps its own.
  Vec3 center = _uiCamera->ViewportToWorld(_worldCamera->WorldToViewport(hero->GetNode().Position()));
  PlaceFlat(ball, Vec2(center) + input.Direction * input.Power * travel);
  PointAlong(ball, input.Direction);
}
