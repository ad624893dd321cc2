/*
 * Checks that touches find canvases that stand in the world or before a camera. The fixture sets
 * up a tilted main camera, and AddCanvas makes a second canvas of the wanted kind. The tests then
 * turn places into screen pixels and ask Pointer which box lies there.
 */
#include "engine/ui/Canvas.h"

#include "engine/render/components/Camera.h"
#include "engine/render/components/RenderWorld.h"
#include "engine/ui/InterfaceFixture.h"
#include "engine/ui/input/TouchArea.h"

struct CanvasTest : InterfaceTest {
  RenderWorld world{loop};
  Handle<Camera> camera;

  /// Looks down at the ground by 50°, as the battle's does.
  CanvasTest() {
    RenderWorld::SetScreenSize({1080, 1920});
    auto node = Node::Create("Camera");
    node->SetTag("MainCamera");
    node->SetPosition({3, 20, -16});
    node->SetLocalAngles({50, 0, 0});
    camera = node->Add<Camera>();
  }

  // Sets the canvas's fields by name through a visitor, as a loader would, and then calls
  // FieldsChanged so that the canvas takes them up.
  Handle<Canvas> AddCanvas(CanvasPlace place) {
    struct Set : FieldVisitor {
      CanvasPlace place;
      Handle<Camera> camera;
      void Visit(const char* name, void* value, const FieldType& type) override {
        // The name is a plain pointer; as a std::string its letters are compared, not its address.
        if (name == std::string("_place")) *static_cast<CanvasPlace*>(value) = place;
        if (name == std::string("_camera")) (void)static_cast<const HandleType&>(type).Set(value, camera.get());
      }
    } set;
    set.place = place;
    set.camera = camera;
    auto made = Node::Create("Other")->Add<Canvas>();
    made->VisitFields(set);
    made->FieldsChanged();
    return made;
  }
};

TEST_F(CanvasTest, InTheWorldItLiesWhereItsNodeStands) {
  auto gauge = AddCanvas(CanvasPlace::World);
  gauge->GetNode().SetPosition({2, 0, 1});
  gauge->GetNode().SetRotation(camera->GetNode().Rotation());
  gauge->GetNode().SetLocalScale(0.01f);
  auto area = Node::Create("Area", gauge->GetNode())->Add<TouchArea>();
  area->GetBox().SetSize({100, 40});

  Vec2 middle(camera->WorldToScreen({2, 0, 1}));
  float pixels = 1920 / (2 * camera->Size);  // a world unit
  EXPECT_EQ(Pointer::FindTouched(middle + Vec2(0.45f, 0.15f) * pixels), &area->GetBox());
  EXPECT_EQ(Pointer::FindTouched(middle + Vec2(0.55f, 0) * pixels), nullptr);
  EXPECT_EQ(Pointer::FindTouched(middle + Vec2(0, 0.25f) * pixels), nullptr);

  // The screen's own canvas lies above, and an inactive camera shows nothing.
  camera->GetNode().SetActive(false);
  EXPECT_EQ(Pointer::FindTouched(middle), nullptr);
}

// The camera moves between the rounds, while the same 100 pixels in the corner have to stay
// touchable after one frame.
TEST_F(CanvasTest, BeforeACameraItFillsItsView) {
  auto canvas = AddCanvas(CanvasPlace::Camera);
  auto corner = Add<TouchArea>(canvas->GetNode(), {{0, 0}, {100, 100}});
  for (Vec3 place : {Vec3(3, 20, -16), Vec3(-5, 20, 0)}) {
    camera->GetNode().SetPosition(place);
    Frames(1);
    EXPECT_EQ(Pointer::FindTouched({2, 2}), &corner->GetBox());
    EXPECT_EQ(Pointer::FindTouched({98, 98}), &corner->GetBox());
    EXPECT_EQ(Pointer::FindTouched({102, 50}), nullptr);
  }
}
