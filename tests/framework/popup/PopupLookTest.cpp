/*
 * Draws windows, list pieces and covers on an offscreen display and keeps the pictures. A test
 * opens something without waiting for it, then Picture() steps the frames that bring it to rest
 * and captures the result. Beside the kept pictures, the tests compare single pixels, the place of
 * captions and the list of errors. Language, services and the current scene are global, so they
 * are set back after use.
 */
#include "engine/animation/Animations.h"
#include "engine/render/gpu/Display.h"
#include "engine/render/gpu/Gpu.h"
#include "engine/ui/KeepPicture.h"
#include "framework/fader/CaptureScreenFader.h"
#include "framework/fader/ScreenFader.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "framework/list/ToggleSlideListView.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/popup/PopupFixture.h"
#include "framework/popup/PopupPlain.h"
#include "framework/scene/SceneManager.h"
#include "framework/ui/TabButtonController.h"
#include "framework/ui/ToggleButton.h"
#include "framework/ui/values/Gauge.h"
#include "ui/Ui.h"

/// Windows as a player sees them.
struct PopupLookTest : PopupTest {
  struct Game : Services {
    // Ignores the key: the text is the same whatever group of tips is asked for.
    std::string Tip(std::string_view) const override {
      return "Skills of one element make each other stronger. Try a whole squad of fire.";
    }
    void ShowItemIcon(Handle<Image> image, int32_t) const override {
      image->SetIcon("two-coins");
      image->SetColor(Color::Hex(0xFFE27A));
      image->GetNode().SetActive(true);
    }
  };
  // Opened after the base constructor has run but before the body of this one, so it is there when
  // the sample window is loaded.
  std::unique_ptr<Display> display = Display::Open({.Width = 1080, .Height = 1920, .Offscreen = true}).value();

  PopupLookTest() {
    // Takes the place of the services that the base constructor has set; the base destructor
    // clears these too.
    GameServices::Set(New<Game>());
    Prefab::Load("Prefab/Gallery/SampleWindow")->CopyTo(*canvas);
  }
  // The Windows test leaves the language of its last row behind, and the language outlives the
  // fixture.
  ~PopupLookTest() override { Text::SetLanguage("Eng"); }

  void Picture(const std::string& name) {
    // The short frame lets what was just opened begin, and the long one carries its movement to
    // the end. Both start from a cleared ground, and the capture shows the second.
    for (double seconds : {0.01, 1.0}) {
      Gpu::Draw(nullptr);
      Gpu::Clear(Color::Hex(0x7DBB5C));
      Frames(1, seconds);
    }
    KeepPicture(Gpu::Capture(), name);
  }

  // The parameters are taken by value because the coroutine may go on after the caller's
  // temporaries have gone.
  Task<> Open(std::string title, std::string text, std::vector<ButtonData> buttons) {
    auto popup = co_await popups->CreateAsync<PopupPlain>();
    popup->SetTitle(title);
    (co_await popup->AddComponentAsync<Text>("PopupText"))->SetText(text);
    // One button is awaited before the next is begun, which keeps them in the order of the list.
    for (auto& button : buttons) co_await popup->AddBottomButtonAsync(button);
    co_await popup->ShowAsync();
  }
};

TEST_F(PopupLookTest, Windows) {
  // One window in one language; an empty list of buttons is a case of its own.
  struct Row {
    const char *font, *title, *text;
    std::vector<ButtonData> buttons;
  };
  Row rows[] = {
      {"Eng", "Notice", "Sell this blade for 4,200 coins?", {{"Yes", ButtonType::Yes}, {"No", ButtonType::No}}},
      {"Kor",
       "알림",
       "이 장비에는 루비가 강화되어 있습니다. 정말 판매하시겠습니까?",
       {{"예", ButtonType::Yes}, {"아니요", ButtonType::No}}},
      {"Jpn", "お知らせ", "サーバーとの接続が切れました。通信環境を確認して、もう一度お試しください。", {{"OK"}}},
      {"Chn", "提示", "与服务器的连接已断开，请检查网络后重试。", {{"确定"}, {"关闭", ButtonType::Close}}},
      {"Eng",
       "The very long title of a window",
       "Three ways to go on from here.",
       {{"Continue", ButtonType::Yes}, ButtonData::CreatePayButton(1, 12500), {"Close", ButtonType::Close}}},
      {"Eng",
       "Erweiterung des Ausrüstungsinventars um weitere Plätze",
       "Lange Wörter bleiben auf ihren Knöpfen.",
       {{"Werbung ansehen", ButtonType::Yes},
        ButtonData::CreatePayButton(1, 1250000000),
        {"Zurücksetzen", ButtonType::No}}},
      {"Eng", "Sunforged Blade", "A window without buttons is closed by the cross or by a touch outside.", {}},
  };
  for (auto& row : rows) {
    // Set before the window is opened, so that its texts are made in the language of the row.
    Text::SetLanguage(row.font);
    Open(row.title, row.text, row.buttons).Forget();
    // The distance from the first row is the index: the third row is kept as window-2.
    Picture("window-" + std::to_string(&row - rows));
    for (auto& button : popups->ContentsRoot().GetNode().GetAllBelow<PopupButton>()) {
      // Corners 0 and 2 give the left and right ends. A caption must end inside its button on both
      // sides, even with a long German word or a price of 1250000000.
      auto face = button->Get<Box>()->Corners(), caption = button->GetNode().GetBelow<Text>()->GetBox().Corners();
      EXPECT_TRUE(caption[0].x > face[0].x && caption[2].x < face[2].x) << row.title;
    }
    // Without this the next picture would show two windows, and the loop above would check the old
    // buttons again.
    popups->CloseAll();
  }
  EXPECT_EQ(errors, std::vector<std::string>());
}

namespace {
struct WorkshopTool : ListItemViewAnimation<std::string> {
  void UpdateData(const std::string& icon) override { GetNode().Find("icon")->Get<Image>()->SetIcon(icon); }
};
// An empty struct gives the template a plain name, by which the prefab below can refer to it.
struct WorkshopTools : HorizontalListView<WorkshopTool> {};
struct WorkshopHint : ToggleSlideListItemView<std::string> {
  void UpdateData(const std::string& text) override { GetNode().Find("name")->Get<Text>()->SetText(text); }
};
struct WorkshopHints : ToggleSlideListView<WorkshopHint> {};
struct Workshop : PopupBase {};
}  // namespace

TEST_F(PopupLookTest, SharedPieces) {
  Animations animations{loop};
  Animations::RegisterTypes();
  // The prefab names these types as elements, so they are registered before it is loaded.
  TypeRegistry::Shared().Add<WorkshopTool, WorkshopTools, WorkshopHint, WorkshopHints, Workshop>();
  AddPrefab("Prefab/Popup/Workshop.xml", R"(<Column size="868 auto" spacing="28"><Workshop/>
    <Box size="fill auto"><Stack direction="Up" spacing="-6" align="Center"/>
      <Image color="#FFF3DA" radius="0 26" outline="6" size="fill 390"><ListArea size="fill" margin="8">
        <WorkshopTools spacing="22 22" padding="20 26"/>
        <Box size="150 150"><WorkshopTool animationTemplate="Prefab/Piece/RowAppear"/><Cell grade="#3E8FDE" level="Lv 7"/></Box>
      </ListArea></Image>
      <Tabs><Tab text="Helden"/><Tab text="Tägliche Herausforderungen"/><Tab text="Ежедневные"/></Tabs></Box>
    <ScrollArea size="fill 460"><WorkshopHints/><Box size="fill 100"><WorkshopHint button="#head" extendLayoutGroup="#area"/>
      <Column id="area" size="fill auto" anchor="Top"><Box size="fill 100"/>
        <Note size="fill 110" text="Stages give coins, and so does the patrol while you are away."/></Column>
      <TouchArea id="head" size="fill 100" anchor="Top"><Button/><ListRow icon="help" size="fill 100"/></TouchArea>
    </Box></ScrollArea>
    <GaugeBar size="fill 34"/><GaugeBar size="fill 34" color="#5BD3E6"/><ProgressBar size="fill 34" value="0.6"/><SlideBar/>
    <Row spacing="26"><ButtonToggle/><ButtonToggle/><Switch/><Switch isOn="true"/></Row></Column>)");
  ::Run([&]() -> Task<> {
    auto popup = co_await popups->CreateAsync<Workshop>();
    Node& node = popup->GetNode();
    popup->SetTitle("Workshop");
    node.GetBelow<TabButtonController>(true)->Toggle(0);
    List<std::string> icons;
    // The remainder goes 0, 1, 2, 0 and so on, which gives five of each icon.
    for (int i = 0; i < 15; ++i) icons.Add(std::array{"broadsword", "feather", "shield"}[i % 3]);
    node.GetBelow<WorkshopTools>(true)->Initialize();
    node.GetBelow<WorkshopTools>(true)->SetList(icons);
    node.GetBelow<WorkshopHints>(true)->Initialize();
    node.GetBelow<WorkshopHints>(true)->SetList(
        {"How do heroes grow?", "Where do coins come from?", "What is a rune?", "Pets"});
    // The exchange hands out 0.02 once and 1 from then on, so the picture has a nearly empty gauge
    // beside full ones.
    for (float value = 0.02f; auto& gauge : node.GetAllBelow<Gauge>(true)) gauge->SetValue(std::exchange(value, 1));
    // By the same exchange the first toggle is on and the others are off.
    for (bool on = true; auto& toggle : node.GetAllBelow<ToggleButton>(true))
      toggle->Initialize(std::exchange(on, false), "AUTO", "AUTO");
    (co_await popup->AddBottomButtonAsync({"Not yet", ButtonType::Yes}))->Button()->SetInteractable(false);
    co_await popup->AddBottomCloseButtonAsync();
    co_await popup->ShowAsync();
    // Comes after the window is shown, and puts one hint of the list in its clicked state for the
    // picture.
    node.GetAllBelow<WorkshopHint>()[1]->GetNode().GetBelow<Button>()->Click();
  }).Forget();
  // Gives the coroutine above time to reach its last click before the picture is taken.
  Frames(40);
  Picture("pieces");
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(PopupLookTest, BehindAWindowStandsTheScreenOfItsOpening) {
  auto screen = Add<Image>(*canvas, {{0, 0}, {1080, 1920}});
  Color corners[2];
  for (Color& corner : corners) {
    // The address is that of the first element in the first round only: blue then, orange in the
    // second.
    screen->SetColor(&corner == corners ? Color::Hex(0x3E9BDC) : Color::Hex(0xE27A3E));
    Open("Sword", "A fine one", {}).Forget();
    Picture("behind");
    // The point (20, 20) lies near a corner of the screen, away from the window, where the ground
    // behind it shows.
    corner = Gpu::Capture().At(20, 20);
    popups->CloseAll();
    // A node that is no window stays in the root for the second round. The second opening must
    // take a new picture of the screen all the same.
    Node::Create("a panel among the windows", popups->ContentsRoot().GetNode());
  }
  // Red and blue are compared rather than exact colours, so a shade over the ground does no harm.
  // Blue has 0x3E of red against 0xDC, orange 0xE2 against 0x3E; an old picture kept for the
  // second window would fail the next line.
  EXPECT_LT(corners[0].R, corners[0].B);
  EXPECT_GT(corners[1].R, corners[1].B);
}

namespace {
struct ScNextPresenter : SceneBase {};
}  // namespace

TEST_F(PopupLookTest, BehindAWindowThatStaysOpenOverASwitchStandsTheNewScene) {
  TypeRegistry::Shared().Add<ScNextPresenter>();
  AddPrefab("Scene/ScNext.xml", "<Node><Node><ScNextPresenter/></Node></Node>");
  auto screen = Add<Image>(*canvas, {{0, 0}, {1080, 1920}});
  screen->SetColor(Color::Hex(0x3E9BDC));
  Open("Notice", "Your purchase has been delivered.", {}).Forget();
  Picture("before-switch");
  // The window is still open over the blue ground. Orange can appear behind it only if the ground
  // is renewed with the switch.
  screen->SetColor(Color::Hex(0xE27A3E));
  SceneManager::LoadSceneAsync<ScNextPresenter>("ScNext").Forget();
  Frames(10);
  ASSERT_TRUE(SceneManager::CurrentScene());
  Picture("after-switch");
  const Color corner = Gpu::Capture().At(20, 20);
  EXPECT_GT(corner.R, corner.B);
  // The scene manager is static and would carry this scene into the next test.
  SceneManager::Reset();
}

TEST_F(PopupLookTest, TheLastPictureOpensFromTheMiddle) {
  auto fader = Prefab::Load("Prefab/CaptureScreenFader")->CopyTo(Scenes::Permanent()->Top())->Get<CaptureScreenFader>();
  fader->FadeIn().Forget();
  Picture("captured");
  const Bitmap before = Gpu::Capture();
  // Added once the capture is up, so blue can be seen only where the fader has opened.
  Add<Image>(*canvas, {{0, 0}, {1080, 1920}})->SetColor(Color::Hex(0x3E9BDC));
  // Picture() lets about one second pass, which leaves this fade part of the way through.
  fader->FadeOut(5).Forget();
  Picture("opening");
  const Bitmap now = Gpu::Capture();
  // (300, 300) is still covered by the old picture, while (540, 960), the middle of the screen, is
  // already open.
  EXPECT_EQ(now.At(300, 300), before.At(300, 300));
  EXPECT_EQ(now.At(540, 960), Color::Hex(0x3E9BDC));
}

TEST_F(PopupLookTest, Covers) {
  Animations animations{loop};
  Animations::RegisterTypes();
  Ui::RegisterTypes();  // the cover shows the best players
  Prefab::Load("Prefab/Connecting")->CopyTo(Scenes::Permanent()->Top());
  ConnectingCounter::Connect();
  Picture("connecting");
  // Ends the connection begun above, so that it doesn't run on into the picture of the fader.
  ConnectingCounter::Complete();

  auto fader = Prefab::Load("Prefab/ScreenFader")->CopyTo(Scenes::Permanent()->Top())->Get<ScreenFader>();
  Frames(1, 6);
  fader->SetTip("Common");
  fader->FadeIn().Forget();
  Picture("fader");
  EXPECT_EQ(errors, std::vector<std::string>());
}
