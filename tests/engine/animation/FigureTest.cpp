#include "engine/animation/Animator.h"
#include "engine/core/Log.h"
#include "engine/render/ToyField.h"

TEST(Figure, EveryTriggerLeadsToAStateThatPlaysToItsEnd) {
  std::vector<std::string> complaints;
  LogListener listener([&](LogLevel level, std::string_view text) {
    if (level >= LogLevel::Warning) complaints.emplace_back(text);
  });
  ToyField field({0, 0});
  Animations animations(field.Loop);

  for (auto [prefab, controller] : {std::pair("toys/ToyKnight", "Animator/Hero"),
                                    {"toys/ToyArcher", "Animator/HeroBow"},
                                    {"toys/ToyGoblin", "Animator/Monster"}}) {
    for (auto& parameter : AnimatorController::Load(controller)->Parameters()) {
      if (parameter.Kind != AnimatorController::ParameterKind::Trigger) continue;
      auto figure = field.Add(prefab, Vec3(0));
      auto animator = figure->Find("CharacterRoot")->Add<Animator>();
      animator->SetController(AnimatorController::Load(controller));
      field.Frames(3, 0.1);
      animator->SetTrigger(parameter.Hash);
      animator->SetBool("SkillLoop", true);
      auto end = animator->NextStateEnd();
      field.Frames(20, 0.1);
      EXPECT_TRUE(end.IsDone()) << controller << " " << parameter.Name;
      figure->Destroy();
    }
  }
  EXPECT_EQ(complaints, std::vector<std::string>{});
}
