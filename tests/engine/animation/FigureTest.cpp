/*
 * Sets every trigger of three figures' animator controllers, each on a fresh figure, and checks
 * that the state it leads to ends within twenty frames of 0.1 s and that nothing of level Warning
 * or above is logged.
 */
#include "engine/animation/Animator.h"

#include <gtest/gtest.h>
#include "engine/core/Log.h"
#include "engine/render/ToyField.h"

TEST(Figure, EveryTriggerLeadsToAStateThatPlaysToItsEnd) {
  std::vector<std::string> complaints;
  LogListener listener([&](LogLevel level, std::string_view text) {
    if (level >= LogLevel::Warning) complaints.emplace_back(text);
  });
  ToyField field({0, 0});

  for (auto prefab : {"Toy/ToyKnight", "Toy/ToyArcher", "Toy/ToyGoblin"}) {
    // This figure just lends its controller and stays in the field. The triggers are set on new
    // ones, so no state carries over from one trigger to the next.
    auto controller = field.Add(prefab, Vec3(0))->GetBelow<Animator>()->Controller();
    for (auto& parameter : controller->Parameters()) {
      if (parameter.Kind != AnimatorController::ParameterKind::Trigger) continue;
      auto figure = field.Add(prefab, Vec3(0));
      auto animator = figure->GetBelow<Animator>();
      field.Frames(3, 0.1);
      animator->SetTrigger(parameter.Hash);
      animator->SetBool("SkillLoop", true);
      auto end = animator->NextStateEnd();
      field.Frames(20, 0.1);
      EXPECT_TRUE(end.IsDone()) << prefab << " " << parameter.Name;
      figure->Destroy();
    }
  }
  EXPECT_EQ(complaints, std::vector<std::string>{});
}
