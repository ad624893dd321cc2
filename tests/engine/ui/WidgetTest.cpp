/*
 * Drives toggles, sliders, long presses, input fields and texts on a test canvas the way a player
 * would, through simulated touches and keys. What the widgets tell their subscribers is gathered
 * in strings or counters and compared after each step. Layout and holds need frames to pass, so
 * those tests run some before they look.
 */
#include "engine/core/Tween.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/InterfaceFixture.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/BackKey.h"
#include "engine/ui/input/Keys.h"
#include "engine/ui/input/LongPress.h"
#include "engine/ui/input/TouchArea.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Toggle.h"

struct WidgetTest : InterfaceTest {
  /// A node with an area to touch from x on, 100 units wide.
  template <class T>
  Handle<T> AddTouchable(Node& parent, float x) {
    // The widget goes onto the same node as its touch area, so touches on that area are meant for
    // it.
    return Add<TouchArea>(parent, {{x, 0}, {100, 100}})->GetNode().template Add<T>();
  }
};

TEST_F(WidgetTest, GroupKeepsOneToggleOnButNeverChoosesItself) {
  auto group = Node::Create("Group", *canvas)->Add<ToggleGroup>();
  // With the group at the origin the three toggles begin at x = 0, 100 and 200, so a tap at 150
  // meets number 1.
  group->GetNode().SetPosition(Vec3(0));
  std::vector<Handle<Toggle>> toggles;
  std::string told;
  for (int i = 0; i < 3; ++i) {
    toggles.push_back(AddTouchable<Toggle>(group->GetNode(), 100.f * float(i)));
    toggles[i]->OnChange().Subscribe(toggles[i].get(),
                                     [&told, i](bool on) { told += (on ? '+' : '-') + std::to_string(i); });
  }
  // Hands over what was told and empties it, so each check sees just the changes since the last
  // one.
  auto heard = [&] { return std::exchange(told, {}); };

  EXPECT_FALSE(group->Selected());
  Pointer::Tap({150, 50});
  EXPECT_EQ(heard(), "+1");
  Pointer::Tap({250, 50});
  // The toggle that goes off reports before the one that comes on.
  EXPECT_EQ(heard(), "-1+2");
  // A second tap on the chosen toggle neither switches it off nor reports anything.
  Pointer::Tap({250, 50});
  EXPECT_EQ(heard(), "");
  // With false as the second argument no change is told, yet the group still switches the former
  // toggle off.
  toggles[0]->Set(true, false);
  EXPECT_EQ(heard(), "");
  EXPECT_EQ(group->Selected(), toggles[0]);
  EXPECT_FALSE(toggles[2]->IsOn());
}

TEST_F(WidgetTest, SliderTakesAnyNumberAndAnyRange) {
  auto slider = Node::Create("Slider", *canvas)->Add<Slider>();
  struct Row {
    float minimum, maximum, value, share;
  };
  // Values outside the range are held at its bounds, NAN counts as the minimum, and an empty range
  // gives a share of 0 instead of a division by zero. In the last row (3 - 2) / (6 - 2) = 0.25.
  for (auto& row : {Row{0, 1, 0.25f, 0.25f}, {0, 1, -3, 0}, {0, 1, NAN, 0}, {0, 0, 5, 0}, {2, 6, 3, 0.25f}}) {
    slider->SetRange(row.minimum, row.maximum);
    slider->SetValue(row.value);
    EXPECT_EQ(slider->Share(), row.share) << row.value;
  }
  // As settings do it: the bounds come after the value.
  slider->SetValue(0);
  slider->SetWholeNumbers(true);
  slider->SetRange(0, 10);
  slider->SetValue(3.4f);
  EXPECT_EQ(slider->Value(), 3);
}

TEST_F(WidgetTest, HoldIsNoClick) {
  auto hold = AddTouchable<LongPress>(*canvas, 0);
  auto button = hold->GetNode().Add<Button>();
  std::string told;
  button->OnClick().Subscribe(button.get(), [&] { told += "click "; });
  // Holds the finger down for the given frames, then lets ten more pass so that late events are
  // heard too. Eight frames are enough for a hold, two are not.
  auto press = [&](int frames) {
    Pointer::Down(0, {50, 50});
    Frames(frames);
    Pointer::Up(0, {50, 50});
    Frames(10);
    return std::exchange(told, {});
  };
  EXPECT_EQ(press(8), "click ");  // nobody cares for holds
  hold->OnHold().Subscribe(hold.get(), [&] { told += "hold "; });
  // Now that somebody listens for holds, the same press gives a hold and the click is left out.
  EXPECT_EQ(press(8), "hold ");
  EXPECT_EQ(press(2), "click ");
}

TEST_F(WidgetTest, FieldTakesTextOfAnyScript) {
  auto node = Node::Make("Field");
  // The node stays switched off until the label is linked and the canvas is its parent, so that
  // the field becomes active with both in place.
  node->SetActive(false);
  auto label = Node::Create("Text", *node)->Add<PlainText>();
  auto field = node->Add<InputField>();
  struct Link : FieldVisitor {
    Object* label;
    void Visit(const char*, void* value, const FieldType& type) override {
      // Offers the label to the handle fields that the visit reaches; whether Set took it is not
      // looked at.
      if (type.GetKind() == FieldType::Kind::Handle) (void)static_cast<const HandleType&>(type).Set(value, label);
    }
  } link;
  link.label = label.get();
  field->VisitFields(link);
  node->SetParent(canvas.get());
  node->SetActive(true);
  // The limit counts UTF-16 units. The text typed below comes to 1 + 3 + 1 + 2 = 7 with the first
  // emoji, and the second would make it 9, so it is dropped whole.
  field->SetLimit(8);
  std::string submitted;
  field->OnSubmit().Subscribe(field.get(), [&](const std::string& text) { submitted = text; });

  // Without the focus typed text goes nowhere.
  Keys::Type("lost");
  EXPECT_EQ(label->GetText(), "");
  field->Focus();
  // A syllable is put together before it is typed.
  for (auto part : {"ㅎ", "하", "한"}) Keys::Compose(part);
  // Each part replaces the one before it, and the label shows it although nothing is typed yet.
  EXPECT_EQ(label->GetText(), "한");
  Keys::Type("한");
  Keys::Type("<b>\n글🙂🙂");
  // The line break is dropped, while the markup is kept as plain characters.
  EXPECT_EQ(label->GetText(), "한<b>글🙂");
  // Backspace removes the whole emoji, Left steps in front of the last syllable, and Delete takes
  // that one.
  Keys::Down("Backspace");
  Keys::Down("Left");
  Keys::Down("Delete");
  EXPECT_EQ(label->GetText(), "한<b>");
  Keys::Down("Return");
  EXPECT_EQ(submitted, "한<b>");
  EXPECT_FALSE(field->IsFocused());

  // Who writes Korean sends a line while its last syllable is put together; in Japanese the key chooses a word.
  field->Focus();
  for (auto [part, sends] : {std::pair("かな", false), {"글", true}}) {
    Keys::Compose(part);
    Keys::Down("Return");
    EXPECT_EQ(field->IsFocused(), !sends);
  }
  // The Japanese part was still open, so the Korean one replaced it and it is missing here; Return
  // took the Korean syllable in before sending.
  EXPECT_EQ(submitted, "한<b>글");

  // The back key leaves the field before it closes the window.
  auto close = node->Add<Button>();
  int closed = 0;
  close->OnClick().Subscribe(close.get(), [&] { ++closed; });
  BackKey::Register(close);
  field->Focus();
  // The focused field uses up the first press, and the second one clicks the registered button.
  Keys::Down("Escape");
  EXPECT_EQ(closed, 0);
  Keys::Down("Escape");
  EXPECT_EQ(closed, 1);

  field->Focus();
  // A tap outside the field takes the focus away.
  Pointer::Tap({1000, 1900});
  EXPECT_FALSE(field->IsFocused());
}

TEST_F(WidgetTest, TextGivesItsBoxTheRoomItNeeds) {
  auto text = Node::Create("Text", *canvas)->Add<Text>();
  text->SetText("Sunforged Blade");
  Frames(1);
  Vec2 line = text->GetBox().Size();
  EXPECT_EQ(text->Lines().Lines().size(), 1u);
  // At 70 % of its one-line width the text has to break. The box follows in the next frame and
  // grows to two lines' height, give or take 2 units.
  text->GetBox().SetWidth(line.x * 0.7f);
  Frames(1);
  EXPECT_EQ(text->Lines().Lines().size(), 2u);
  EXPECT_NEAR(text->GetBox().Size().y, line.y * 2, 2);
}

TEST_F(WidgetTest, AnAmountIsDrawnShortWhereItWouldBeTooSmallToRead) {
  auto cell = Add(*canvas, {{0, 0}, {150, 150}});
  auto amount = Prefab::Load("Prefab/Piece/CellCount")->CopyTo(cell->GetNode())->Get<Text>();
  amount->SetText("x257550");
  // The short form cuts rather than rounds: 257550 becomes 257K, not 258K. Going back to 150 shows
  // that the full amount was kept.
  for (auto [width, drawn] : {std::pair(150, "x257,550"), {100, "x257K"}, {150, "x257,550"}}) {
    cell->SetWidth(float(width));
    Frames(1);
    (void)amount->Lines();
    EXPECT_EQ(amount->DrawnText(), drawn);
  }
}

TEST_F(WidgetTest, AnotherLanguageReachesTextsOnACanvasThatIsSwitchedOff) {
  auto text = Node::Create("Text", *canvas)->Add<Text>();
  text->SetText("直");
  Text::SetLanguage("Jpn");
  // The same character has a different glyph in Japanese and Chinese, so the glyph's id tells
  // which language the text was laid out in.
  const uint32_t japanese = text->Lines().Glyphs()[0].Id;
  canvas->Get<Canvas>()->SetEnabled(false);
  Text::SetLanguage("Chn");
  canvas->Get<Canvas>()->SetEnabled(true);
  EXPECT_NE(text->Lines().Glyphs()[0].Id, japanese);
  // The language is shared by all texts, so later tests would otherwise start with the Chinese
  // one.
  Text::SetLanguage("Eng");
}

TEST_F(WidgetTest, ANameWithoutRoomIsCutBeforeItIsTooSmallToRead) {
  // The box is narrow and wrapping is off, so a long name can only shrink or be cut.
  auto name = Add<PlainText>(*canvas, {{0, 0}, {200, 50}});
  *static_cast<float*>(FindField(*name, "_smallestSize").Value) = 12;
  *static_cast<bool*>(FindField(*name, "_wrap").Value) = false;
  for (auto [given, drawn] :
       {std::pair{"Marigold", "Marigold"}, {"용감한감자용감한감자용감한감자", "용감한감자용감한…"}}) {
    name->SetText(given);
    // The field would allow a size of 12, but the text stops at 26 or more and loses its end to an
    // ellipsis instead.
    EXPECT_GE(name->Lines().Size(), 26);
    EXPECT_EQ(name->DrawnText(), drawn);
  }
}
