/*
 * Takes a snapshot of what lies on top of the screen. Now starts from the node that a touch in the
 * middle would hit, climbs to a popup around it or else to a screen class, and falls back to the
 * scene when there is neither. From the items below that node it gathers the buttons, the empty
 * input lines and a text of how things look, by which two snapshots can be compared. A view isn't
 * refreshed later, so a caller takes a new one after an action.
 */
#include "tools/playtest/tour/View.h"

#include <map>

#include "base/screen/SystemTextView.h"
#include "battle/root/BattleManager.h"
#include "engine/core/Format.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/InputField.h"
#include "framework/fader/ScreenFader.h"
#include "framework/popup/PopupBase.h"
#include "framework/scene/SceneManager.h"
#include "platform/device/DeviceSheet.h"
#include "tools/driver/Screen.h"
#include "tools/driver/ScreenClasses.h"
#include "ui/main/stage/StageCover.h"

namespace {
/// What lies over the rest covers it; a banner or a bar lets the touches through.
const Node* TouchedInTheMiddle() {
  Box* middle = Pointer::FindTouched(Vec2(Interface::ScreenSize()) * 0.5f);
  return middle ? &middle->GetNode() : nullptr;
}

/// Empty for other components.
const std::string& ScreenClassOf(const Component& component) {
  static const std::vector<std::string> classes = ScreenClasses();
  static std::unordered_map<std::type_index, std::string> known;
  // Keyed by the runtime type, with an empty name stored for classes that are no screens, so the
  // list is searched once per type. The returned reference lasts, because unordered_map doesn't
  // move its elements.
  auto [entry, isNew] = known.try_emplace(typeid(component));
  if (!isNew) return entry->second;
  const std::string name = ClassOf(component);
  if (std::ranges::count(classes, name) || name == "DeviceSheet" || name == "ScreenSaverView") entry->second = name;
  return entry->second;
}

std::string ScreenOn(const Node& node) {
  if (node.Get<PopupParent>()) {
    auto window = node.GetBelow<PopupBase>();
    return window ? ClassOf(*window) : "";
  }
  for (auto& component : node.Components()) {
    if (component->IsEnabled() && !ScreenClassOf(*component).empty()) return ScreenClassOf(*component);
  }
  return "";
}

std::string SceneName(const Screen& screen) {
  auto* scene = dynamic_cast<Component*>(SceneManager::CurrentScene().get());
  const std::string name = scene ? ClassOf(*scene) : "nothing";
  // The battle scene serves as two views, told apart by whether "idle" is found on the screen.
  return name != "ScBattlePresenter" ? name : screen.Find("idle") ? "idle stage" : "fight";
}

/// What a window asks, but not what its buttons say.
std::string WordsOf(const Screen& screen, const Node& window) {
  std::string words;
  for (auto& item : screen.Items()) {
    auto text = item.Shown->Get<Text>();
    if (text && Screen::IsBelow(*item.Shown, window) && !item.Shown->GetAbove<Button>()) words += " " + text->GetText();
  }
  // Without digits, "Buy 3 for 200?" and "Buy 5 for 90?" make the same view name.
  return View::WithoutNumbers(words);
}

bool WaitsInAList(const Screen& screen, const Screen::Item& item) {
  auto list = item.IsClipped ? item.Shown->GetAbove<ScrollView>() : nullptr;
  auto window = list ? std::ranges::find(screen.Items(), &list->GetNode(), &Screen::Item::Shown) : screen.Items().end();
  // An item waits when its middle lies outside the list's window. In a window from 0 to 400, an
  // item at 380 that is 100 high has its middle at 430 and waits; at 300 its middle is 350, so
  // scrolling isn't what it lacks.
  return window != screen.Items().end() && !window->Pixels().Contains(item.Pixels().Min + item.Pixels().Size * 0.5f);
}

void Describe(const Screen::Item& item, std::string& look) {
  const Node& node = *item.Shown;
  look += Format("{0} {1:0} {2:0} ", node.Name(), item.Pixels().Min.x, item.Pixels().Min.y);
  if (auto text = node.Get<Text>()) look += text->GetText();
  if (auto image = node.Get<Image>()) {
    // The fill is rounded to one decimal: 0.42 and 0.44 both give 0.4 and don't change the look.
    look += Format("{0} {1:0.0} {2}", image->Icon(), image->FillAmount(), image->GetColor().ToText());
  }
  look += "\n";
}
}  // namespace

std::string View::WithoutNumbers(std::string words) {
  // Bytes of letters beyond ASCII can be negative as plain char, for which isdigit is undefined;
  // hence the unsigned parameter.
  std::erase_if(words, [](unsigned char letter) { return std::isdigit(letter) || letter == '\n'; });
  return words;
}

bool View::IsCovered() {
  const Node* middle = TouchedInTheMiddle();
  return middle && (middle->GetAbove<ScreenFader>() || middle->GetAbove<StageCover>());
}

View View::Now() {
  const Screen screen;
  View view;
  const Node* top = TouchedInTheMiddle();
  // A popup comes first, so that a panel inside it doesn't give the view its name.
  if (auto window = top ? top->GetAbove<PopupParent>() : nullptr) top = &window->GetNode();
  while (top && (view.Name = ScreenOn(*top)).empty()) top = top->Parent().get();
  if (!top) view.Name = SceneName(screen);
  if (view.Name == "PopupPlain" || view.Name == "SelectButtonPopup") view.Name += WordsOf(screen, *top);

  std::map<std::string, int32_t> counts;
  for (auto& item : screen.Items()) {
    const bool isInside = !top || Screen::IsBelow(*item.Shown, *top);
    if (isInside || item.Shown->GetAbove<SystemTextView>()) Describe(item, view.Look);
    if (auto line = isInside ? item.Shown->Get<InputField>() : nullptr; line && line->GetText().empty()) {
      if (auto pixel = screen.TryReach(*item.Shown))
        view.EmptyLines.push_back({Screen::PathOf(*item.Shown), item.Shown, pixel});
    }
    auto button = isInside ? item.Shown->Get<::Button>() : nullptr;
    if (!button || !button->IsEnabled() || !button->IsInteractable() || !button->TakesPress()) continue;
    const std::string path = Screen::PathOf(*item.Shown);
    // Counted before the reach is tested, so a button keeps its number when one before it is
    // covered: three equal paths give "buy", "buy[1]" and "buy[2]".
    const int32_t place = counts[path]++;
    auto pixel = screen.TryReach(*item.Shown);
    if (pixel || WaitsInAList(screen, item))
      view.Buttons.push_back({place ? Format("{0}[{1}]", path, place) : path, item.Shown, pixel});
  }
  return view;
}

std::set<std::string> View::ClassesInSight() {
  std::set<std::string> classes;
  if (auto* scene = dynamic_cast<Component*>(SceneManager::CurrentScene().get())) classes.insert(ClassOf(*scene));
  const Screen screen;
  for (auto& item : screen.Items()) {
    for (auto& component : item.Shown->Components()) {
      if (component->IsEnabled() && !ScreenClassOf(*component).empty()) classes.insert(ScreenClassOf(*component));
    }
  }
  return classes;
}

const View::Button* View::Find(const std::string& button) const {
  // The pointer leads into Buttons and is no longer valid once the view is replaced.
  auto found = std::ranges::find(Buttons, button, &Button::Name);
  return found == Buttons.end() ? nullptr : &*found;
}
