/*
 * Plays stories line by line over the battle. PanelManager decides whether a story is due, waits
 * for its turn and asks again before it starts the panel. The panel then fades in, and for each
 * line loads the portrait, moves the speakers, shows the text and waits for a touch. Two sides
 * hold what is remembered between lines: whether a speaker is in, at which scale, and how it
 * shines. Finish closes the panel and records the stamp, whether the telling succeeded or threw.
 */
#include "ui/main/stage/CharacterTextAnimationPanel.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/util/ProjectUtilText.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Color.h"
#include "engine/core/Easing.h"
#include "engine/core/Waits.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/BackKey.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/ProjectUtil.h"
#include "master/config/ContentsControlMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/text/CharacterTextMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"

namespace {
// The tweens and the delay all run on this clock, so that they keep one pace.
constexpr Clock storyClock = Clock::Real;
constexpr float secondsToNotice = 0.6f;  // that there is a story, for who was tapping on what it covers

// The settings are whole thousandths: 750 means 0.75.
float StoryShare(E_GlobalConfig key) { return float(GlobalConfigMaster::GetInt(key)) * 0.001f; }
}  // namespace

Task<> PanelManager::ShowStoryAnimation(std::string groupkey, int32_t storyStamp, std::function<bool()> isWanted) {
  if (!IsStoryDue(groupkey, storyStamp)) co_return;
  const Handle<CharacterTextAnimationPanel> panel = GetPanel<CharacterTextAnimationPanel>();
  panel->GetNode().SetAsLastSibling();  // a running story may have been covered since it began
  co_await UntilUncoveredAsync();       // one story after the other; the one that runs may be this one
  panel->GetNode().SetAsLastSibling();  // where the scene has gone, what was to follow ends here, too
  // Asked a second time because the wait may have been long: the story that ran before may have
  // been this very one, and have set its stamp.
  if (!IsStoryDue(groupkey, storyStamp) || (isWanted && !isWanted())) co_return;
  co_await panel->StartAnimation(groupkey, storyStamp);
}

Task<> PanelManager::ShowStoryAnimation(E_StoryStamp story, std::function<bool()> isWanted) {
  return ShowStoryAnimation(std::string(ToText(story)), int32_t(story), std::move(isWanted));
}

Task<> PanelManager::IntroduceAsync(E_Contents contents) {
  const auto control = App::Session()->Contents()->GetContentsControl(contents);
  // Contents without a control introduce nothing, and one setting turns all these introductions
  // off.
  if (!control || GlobalConfigMaster::GetInt(E_GlobalConfig::DisableStory) == 1) co_return;
  const ContentsControlMaster& row = *control->Master();
  co_await ShowStoryAnimation(row.Story, row.StoryStamp);
}

void CharacterTextAnimationPanel::Awake() {
  // The order matters: SideOf takes the lowest bit of a position as the index, 0 for left and 1
  // for right.
  _sides = {Side{_leftAni, _leftImage, _leftCanvas, _leftShiny},
            Side{_rightAni, _rightImage, _rightCanvas, _rightShiny}};
  ButtonClickEventHelper::SetClickSound(_touch);
  _canvas->SetAlpha(0);
  Reset();
}

void CharacterTextAnimationPanel::Reset() {
  _textCanvas->SetAlpha(0);
  _textComponent->SetText("");
  for (Side& side : _sides) {
    side.Group->SetAlpha(0);
    side.Portrait->GetNode().SetLocalPosition(Vec3(0));
    // Back to the state of never having spoken, which PlayAni recognizes by the 0. The shine
    // settings are not reset.
    side.Scale = 0;
    side.IsIn = false;
    side.Ani->Pause();
    side.Ani->SetTime(0);
  }
}

Task<> CharacterTextAnimationPanel::StartAnimation(std::string groupKey, int32_t stampStory) {
  auto lines = CharacterTextMaster::By<&CharacterTextMaster::GroupKey>(groupKey);
  _isShow = !lines.empty();
  GetNode().SetActive(_isShow);
  // A group without lines ends before Finish, so its stamp isn't recorded.
  if (!_isShow) co_return;
  BackKey::Swallow(&GetNode());  // what the talk covers isn't meant

  Reset();
  try {
    co_await TellAsync(lines);
  } catch (...) {
    // Without this a failed story would leave the panel active over the battle, with IsShow still
    // true.
    Finish(stampStory);
    throw;
  }
  Finish(stampStory);
}

Task<> CharacterTextAnimationPanel::TellAsync(List<Ref<CharacterTextMaster>> lines) {
  co_await FadeTo(_canvas, 1, 0.2f).On(storyClock);
  // Taken once, so that every "Current" line of a story shows the same hero.
  auto hero = PlaySession::CurrentHero()->DataCharacter();
  for (auto& line : lines) {
    _textComponent->SetText("");
    auto portrait = SideOf(line->Position).Portrait;
    if (line->Character == "Current") {
      co_await UIExtension::LoadCharacterImageAsync(portrait, hero);
    } else {
      co_await UIExtension::LoadCharacterImageAsync(portrait, line->Character);
    }
    co_await PlayAni(line);
    UIExtension::Set(_textComponent, Localize::GetText(line, hero->Master()));
    if (line == lines.First()) co_await Delay(secondsToNotice, storyClock);
    // Listens only from here on, so touches during the entry or the delay don't skip the line.
    co_await _touch->OnClick().First();
    FadeTo(_textCanvas, 0, 0.1f).On(storyClock);
  }
  co_await FadeTo(_canvas, 0, 0.2f).On(storyClock);
}

void CharacterTextAnimationPanel::Finish(int32_t stampStory) {
  _isShow = false;
  // The panel may be gone by the time its story ends; the stamp is still recorded then, as long as
  // there is a session.
  if (!IsDestroyed()) GetNode().SetActive(false);
  if (stampStory < 1 || !App::Session()) return;
  auto user = PlaySession::CurrentUser();
  user->AddStoryStamp(stampStory);
  New<UserDataUseCase>()->Update(user);
}

// The lowest bit of the position names the side, and 2 or more means towards the middle: 3 is the
// right speaker, moved inwards.
Task<> CharacterTextAnimationPanel::PlayAni(Ref<CharacterTextMaster> master) {
  Side& side = SideOf(master->Position);
  Handle<Node> portrait = &side.Portrait->GetNode();
  FadeTo(side.Group, 1, 0.2f).On(storyClock);
  float scale = master->Scale >= 1 ? float(master->Scale) * 0.001f : 1;
  // A side that hasn't spoken yet takes its size at once; later changes are left to the tween
  // below. A scale of 1200 gives 1.2, and anything below 1 gives 1.
  if (std::exchange(side.Scale, scale) == 0) portrait->SetLocalScale(scale);
  ApplyEffect(side, master->ParamString);

  // One more flips the lowest bit and so names the other side: 2 becomes 3, which is the right
  // one.
  co_await SendOutAsync(master->Position + 1);
  FadeTo(_textCanvas, 0, 0.1f).On(storyClock);

  Vec3 place(0);
  if (master->Position >= 2) {  // towards the middle of the screen
    // Only the local value grows. side.Scale keeps the line's own scale, to which SendOutAsync
    // returns the portrait.
    scale *= StoryShare(E_GlobalConfig::CharacterTextCenterScale);
    const Vec3 home = portrait->Parent()->LocalPosition();
    // The offset undoes the parent's own x. With the parent at -400 and a rate of 500, a speaker
    // who is just entering goes to 200, and one who is already in goes the full 400.
    place = {-home.x * (side.IsIn ? 1 : StoryShare(E_GlobalConfig::CharacterTextCenterPosRate)), 0, home.z};
  }
  const float seconds = GlobalConfigMaster::GetFloat(E_GlobalConfig::CharacterTextEntryColorFadeTime);
  MoveLocalTo(portrait, place, seconds).Ease(Easing::Linear).On(storyClock);
  ScaleTo(portrait, scale, seconds).On(storyClock);
  side.Ani->GetNode().SetAsLastSibling();
  // A colour that can't be read falls back to the default one.
  ColorTo(side.Portrait, Color::Parse(master->Color).value_or(Color()), seconds).On(storyClock);

  // A speaker who is already in doesn't slide in again; only place, scale and colour change.
  if (!side.IsIn) co_await side.Ani->PlayAsync();
  side.IsIn = true;
  co_await FadeTo(_textCanvas, 1, 0.15f).On(storyClock);
}

Task<> CharacterTextAnimationPanel::SendOutAsync(int32_t position) {
  Side& side = SideOf(position);
  // Nothing to do where the other side is empty, as at a story's first line.
  if (!side.IsIn) co_return;
  Handle<Node> portrait = &side.Portrait->GetNode();
  const auto shade = Color::Parse(GlobalConfigMaster::GetString(E_GlobalConfig::CharacterTextOutColor));
  ColorTo(side.Portrait, shade.value_or(Color{0.5f, 0.5f, 0.5f, 1}), 0.1f).On(storyClock);
  MoveLocalTo(portrait, Vec3(0), 0.2f).Ease(Easing::Linear).On(storyClock);
  ScaleTo(portrait, side.Scale, 0.2f).On(storyClock);
  Task<> leaving = side.Ani->PlayBackAsync();
  // The clip has already started to run back; the setting only decides whether the next speaker
  // waits for its end.
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::CharacterTextOutForget) == 0) co_await leaving;
  side.IsIn = false;
}

void CharacterTextAnimationPanel::ApplyEffect(Side& side, const std::string& command) {
  // An empty command stops the shine, while an unknown one leaves it as it is.
  if (command.empty()) return side.Shiny->StopShine();
  const auto words = ProjectUtil::GetStringSplit(command, '/');
  if (words[0] != "Shiny") return;
  for (size_t index = 1; float* setting : {&side.Brightness, &side.ShineTime, &side.ShinePause}) {
    // Missing, unreadable or negative numbers keep the side's earlier value. "Shiny/800/1500" sets
    // the brightness to 0.8 and the time to 1.5, and leaves the pause alone.
    if (int32_t thousandths = GetParsingInt(words, index++); thousandths >= 0) *setting = float(thousandths) * 0.001f;
  }
  // Keeps the shine time above zero, even where the command says 0.
  side.Shiny->PlayShine(std::max(side.ShineTime, 0.001f), side.ShinePause, side.Brightness);
}

int32_t CharacterTextAnimationPanel::GetParsingInt(const std::vector<std::string>& words, size_t index) {
  return index < words.size() ? ParseInt32(words[index]).value_or(-1) : -1;
}
