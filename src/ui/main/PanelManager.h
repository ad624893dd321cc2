#pragma once
#include <functional>
#include <map>
#include <string>

#include "engine/core/TypeName.h"
#include "ui/main/RewardDisplay.h"

enum class E_Contents : int32_t;
enum class E_StoryStamp : int32_t;

/// What it means to the battle that a panel shows. A panel with a meaning has `IsShow()`, and tells it:
///
///   static constexpr PanelRole Role = PanelRole::FullScreen;
enum class PanelRole { None, FullScreen, Raid, Story };

/// Makes and keeps the panels that lie over the battle screen, and shows rewards. A panel is a component on the root of
/// the prefab of its name in Panel/.
///
///   co_await PanelManager::Instance()->Show<LabAbilityPanel>(user, hero);
class PanelManager : public RewardDisplay {
public:
  /// That of the battle screen. A scene without one gets one on a canvas of its own.
  static Handle<PanelManager> Instance();

  /// The scene's one panel of this prefab, made at the first call.
  template <class T>
  Handle<T> GetPanel(const std::string& prefab = std::string(TypeName<T>())) {
    if (Handle<T> kept = Find<T>(prefab)) return kept;
    Handle<T> panel = Make<T>(nullptr, prefab);
    KeptPanel& kept = _panels[prefab] = {&panel->GetNode()};
    if constexpr (requires { T::Role; }) {
      kept.Role = T::Role;
      kept.IsShow = [panel] { return panel && panel->IsShow(); };
    }
    return panel;
  }
  /// Empty where it was never made.
  template <class T>
  Handle<T> Find(const std::string& prefab = std::string(TypeName<T>())) const {
    auto kept = _panels.find(prefab);
    return kept != _panels.end() && kept->second.Root ? kept->second.Root->template Get<T>() : Handle<T>();
  }
  /// Awaits the kept panel's `ShowAsync`; ends at once where it shows already.
  template <class T, class... Arguments>
  Task<> Show(Arguments... arguments) {
    Handle<T> panel = GetPanel<T>();
    if (!panel->IsShow()) co_await panel->ShowAsync(arguments...);
  }

  /// Ends when neither a window nor a story lies over the panels. Whatever comes by itself waits for that: the player
  /// would find it beneath, or what it leads to would.
  static Task<> UntilUncoveredAsync();

  /// A new one, on top, which is the caller's to show and to destroy.
  template <class T>
  Handle<T> Make(Handle<Node> parent = nullptr, const std::string& prefab = std::string(TypeName<T>())) {
    return MakePanel(prefab, parent ? *parent : *_root)->template Get<T>();
  }
  /// The same for the panels of a cleared stage, a defeat and a new level.
  template <class T>
  Handle<T> MakeResult() {
    return Make<T>(ResultRoot());
  }

  bool IsFullScreenPanelShow() const { return Shows(PanelRole::FullScreen) || IsRaidPanelShow(); }
  bool IsRaidPanelShow() const { return Shows(PanelRole::Raid); }
  bool IsStoryShow() const { return Shows(PanelRole::Story); }

  /// Whether a story has lines, and the player hasn't its stamp. A stamp below 1 is never had.
  static bool IsStoryDue(const std::string& groupkey, int32_t storyStamp);
  /// Tells it if it is due, and ends with it. It waits for open windows and other stories, behind which the player may
  /// leave the place that it belongs to: then `isWanted` says no.
  Task<> ShowStoryAnimation(std::string groupkey, int32_t storyStamp, std::function<bool()> isWanted = nullptr);
  Task<> ShowStoryAnimation(E_StoryStamp story, std::function<bool()> isWanted = nullptr);
  /// For each way into a content that has a story: tells it first, where the automatic battle has held it back.
  Task<> IntroduceAsync(E_Contents contents);

protected:
  void Awake() override;

private:
  struct KeptPanel {
    Handle<Node> Root;
    PanelRole Role = PanelRole::None;
    std::function<bool()> IsShow;
  };

  bool Shows(PanelRole role) const;
  Handle<Node> ResultRoot() const;

  std::map<std::string, KeptPanel> _panels;
  Handle<Node> _rootForGameResultPanel;
  FIELDS(_rootForGameResultPanel)
};
