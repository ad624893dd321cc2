/*
 * Checks that clips drive the parts of an interface too: box position, group alpha, image colour
 * and text. The clip is posed by hand at half its length on a window copied under the active
 * scene's top, without running a frame.
 */
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/animation/AnimationFixture.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Interface.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

struct InterfaceClipTest : AnimationTest {
  Interface interface{loop};
};

TEST_F(InterfaceClipTest, ClipsMoveWhatWindowsAreMadeOf) {
  Interface::RegisterTypes();
  Write("Animation/window", R"(<Clips><Clip name="Open">
    <Box path="panel" position="0: 0 -100 | 1: 0 0 Linear"/>
    <CanvasGroup path="panel" alpha="0: 0 | 1: 1 Linear"/>
    <Image path="panel/icon" color="0: #FFFFFF00 | 1: #FFFFFFFF Linear"/>
    <Text path="panel/title" text="0: Ready | 0.5: Go!"/></Clip></Clips>)");
  Write("Prefab/Window", R"(<Box size="400 400">
    <AnimationClipPlayer animationClip="Animation/window/Open"/>
    <Box id="panel" size="200 100"><CanvasGroup/><Image id="icon"/><Text id="title" text="?"/></Box></Box>)");
  auto window = Prefab::Load("Prefab/Window")->CopyTo(Scenes::Active()->Top());
  auto player = window->Get<AnimationClipPlayer>();
  auto panel = window->Child("panel");
  auto box = panel->Get<Box>();

  // Halfway from -100 to 0 is -50, both alphas reach 0.5, and the text key at exactly 0.5 already
  // counts.
  player->SetNormalizedTime(0.5f);
  EXPECT_EQ(box->Position(), Vec2(0, -50));
  EXPECT_EQ(panel->Get<CanvasGroup>()->Alpha(), 0.5f);
  EXPECT_EQ(panel->Child("icon")->Get<Image>()->Alpha(), 0.5f);
  EXPECT_EQ(panel->Child("title")->Get<Text>()->GetText(), "Go!");

  panel->SetLocalPosition({30, 30, 0});  // as a tween does
  // The same time is set again and still has to write the position; a player that skipped
  // unchanged times would leave the panel at 30 30.
  player->SetNormalizedTime(0.5f);
  EXPECT_EQ(box->Position(), Vec2(0, -50));
  EXPECT_EQ(errors, std::vector<std::string>{});
}
