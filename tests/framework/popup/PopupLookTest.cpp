#include <cstdlib>

#include "engine/render/gpu/Display.h"
#include "engine/render/gpu/Gpu.h"
#include "framework/fader/ScreenFader.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/popup/PopupFixture.h"
#include "framework/popup/PopupPlain.h"

/// Windows as a player sees them. PICTURES=folder keeps the pictures, to look at.
struct PopupLookTest : PopupTest {
  struct Game : Services {
    std::string Tip(std::string_view) const override {
      return "Skills of one element make each other stronger. Try a whole squad of fire.";
    }
    void ShowItemIcon(Handle<Image> image, int32_t) const override {
      image->SetIcon("two-coins");
      image->SetColor(Color::Hex(0xFFE27A));
      image->GetNode().SetActive(true);
    }
  };
  std::unique_ptr<Display> display = Display::Open({.Width = 1080, .Height = 1920, .Offscreen = true}).value();

  PopupLookTest() {
    GameServices::Set(New<Game>());
    Prefab::Load("prefabs/samples/SampleWindow")->CopyTo(*canvas);
  }
  ~PopupLookTest() override { Text::SetLanguage("Eng"); }

  void Picture(const std::string& name) {
    for (double seconds : {0.01, 1.0}) {
      Gpu::Draw(nullptr);
      Gpu::Clear(Color::Hex(0x7DBB5C));
      Frames(1, seconds);
    }
    const char* folder = std::getenv("PICTURES");
    if (folder) EXPECT_TRUE(Gpu::Capture().Save(std::string(folder) + "/" + name + ".png"));
  }

  Task<> Open(std::string title, std::string text, std::vector<ButtonData> buttons) {
    auto popup = co_await popups->CreateAsync<PopupPlain>();
    popup->SetTitle(title);
    (co_await popup->AddComponentAsync<Text>("PopupText"))->SetText(text);
    for (auto& button : buttons) co_await popup->AddBottomButtonAsync(button);
    co_await popup->ShowAsync();
  }
};

TEST_F(PopupLookTest, Windows) {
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
      {"Eng", "Sunforged Blade", "A window without buttons is closed by the cross or by a touch outside.", {}},
  };
  for (auto& row : rows) {
    Text::SetLanguage(row.font);
    Open(row.title, row.text, row.buttons).Forget();
    Picture("window-" + std::to_string(&row - rows));
    popups->CloseAll();
  }
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(PopupLookTest, Covers) {
  Prefab::Load("prefabs/Connecting")->CopyTo(Scenes::Permanent()->Top());
  ConnectingCounter::Connect();
  Picture("connecting");
  ConnectingCounter::Complete();

  auto fader = Prefab::Load("prefabs/ScreenFader")->CopyTo(Scenes::Permanent()->Top())->Get<ScreenFader>();
  Frames(1, 6);
  fader->SetTip("Common");
  fader->FadeIn().Forget();
  Picture("fader");
  EXPECT_EQ(errors, std::vector<std::string>());
}
