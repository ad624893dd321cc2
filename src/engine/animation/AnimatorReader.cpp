/*
 * Builds a controller from the XML of one file, either a full state machine or an override that
 * copies another controller and swaps some of its clips. Elements are read in an order that lets
 * them refer to each other by name: parameters before layers, and in a layer all states before the
 * transitions between them. Names of parameters, states and clips end up as indices into the
 * controller's lists, so entries must keep their places once something refers to them. What can't
 * be read is reported and left out, while the rest still loads.
 */
#include "engine/animation/AnimatorReader.h"

#include <algorithm>
#include <sstream>

#include "engine/animation/ContentElement.h"

using Kind = AnimatorController::ParameterKind;
using Condition = AnimatorController::Condition;

// One reader serves one file: its controller is made together with it, and a second call would add
// to the same object.
Ref<AnimatorController> AnimatorReader::Read(const std::string& path) {
  auto file = PrefabFiles::Read(path);
  if (!file) return nullptr;
  _controller->_path = path;
  ContentElement root{*file, file->Xml.document_element()};
  _clips = root.Text("clips");
  if (root.Name() == "AnimatorOverride") return ReadOverride(root) ? _controller : nullptr;
  // Whatever is named anywhere may stand further down.
  for (auto& element : root.Children()) {
    // Whatever isn't a layer is taken for a parameter, so unknown elements are reported there too.
    if (element.Name() != "Layer") ReadParameter(element);
  }
  for (auto& element : root.Children()) {
    if (element.Name() == "Layer") ReadLayer(element);
  }
  return _controller;
}

bool AnimatorReader::ReadOverride(const ContentElement& element) {
  auto base = AnimatorController::Load(element.Text("controller"));
  if (!base) {
    element.ReportBad("controller");
    return false;
  }
  // Motions in the copied layers name their clips by index, so the clips keep the order and number
  // that they have in the base.
  _controller->_parameters = base->_parameters;
  _controller->_layers = base->_layers;
  _controller->_clips = base->_clips;
  auto& overrides = _controller->_overrides = base->_overrides;
  // Where the base is an override itself, its pairs are taken over, and slots are still found by
  // the names of the first clips, not by those of their replacements.
  if (overrides.empty()) {
    for (auto& clip : base->_clips) overrides.push_back({clip, nullptr});
  }
  for (auto& child : element.Children()) {
    auto slot = std::ranges::find(overrides, child.Text("name"), [](auto& pair) { return pair.Base->Name(); });
    if (slot == overrides.end()) {
      child.Report("takes the place of no clip: " + child.Text("name"));
      continue;
    }
    auto clip = AnimationClip::Load(child.Text("clip"));
    if (!clip) {
      child.ReportBad("clip");
      continue;
    }
    // Pair i belongs to clip i, so one index serves both lists. A replacement in slot 2 changes
    // _clips[2], and motions that hold index 2 now mean the new clip.
    _controller->_clips[slot - overrides.begin()] = slot->Replacement = clip;
  }
  return true;
}

void AnimatorReader::ReadParameter(const ContentElement& element) {
  static constexpr std::pair<std::string_view, Kind> kinds[] = {
      {"Float", Kind::Float}, {"Int", Kind::Int}, {"Bool", Kind::Bool}, {"Trigger", Kind::Trigger}};
  auto kind = std::ranges::find(kinds, element.Name(), &std::pair<std::string_view, Kind>::first);
  if (kind == std::end(kinds)) return element.Report("is neither a parameter nor a layer");
  AnimatorController::Parameter parameter{element.Text("name"), element.Text("name"), kind->second};
  // SetFromText goes by the type of its target, so a Bool is read through a real bool and then
  // kept as a number, 0 or 1.
  if (parameter.Kind == Kind::Bool) {
    bool value = false;
    element.Get("value", value);
    parameter.Default = value;
  } else {
    element.Get("value", parameter.Default);
  }
  _controller->_parameters.push_back(std::move(parameter));
}

void AnimatorReader::ReadLayer(const ContentElement& element) {
  Layer layer;
  layer.Name = element.Text("name");
  element.Get("weight", layer.Weight);
  auto children = element.Children();
  for (auto& child : children) {
    if (child.Name() == "State") {
      // This reference holds only until the next state is added, as the vector may move its
      // elements then.
      State& state = layer.States.emplace_back();
      state.Name = child.Text("name");
      state.Hash = state.Name;
      // A state Run in a layer Base can be told by Run alone or by Base.Run.
      state.PathHash = layer.Name + "." + state.Name;
      ReadState(child, state);
    } else if (child.Name() != "Any") {
      child.Report("is no state");
    }
  }
  // Now that all states are known:
  size_t index = 0;
  // The index counts State elements only, in the same order as the loop above, so it meets the
  // state that this very element made. With State, Any, State, the third element gets index 1.
  for (auto& child : children) {
    if (child.Name() == "Any") ReadTransitions(child, layer, layer.FromAny);
    if (child.Name() == "State") ReadTransitions(child, layer, layer.States[index++].Transitions);
  }
  // A layer that is left out takes no index, so the ones after it move up.
  if (layer.States.empty()) return element.Report("has no states");
  _controller->_layers.push_back(std::move(layer));
}

void AnimatorReader::ReadState(const ContentElement& element, State& state) {
  element.Get("speed", state.Speed);
  if (auto by = element.Text("speedBy"); !by.empty()) state.SpeedBy = FindParameter(element, by);
  // Without a clip attribute FindClip gives -1 and no report, so a state may get its motions from
  // Blend alone.
  if (int32_t clip = FindClip(element, "clip"); clip >= 0) state.Motions.push_back({clip});
  for (auto& child : element.Children()) {
    if (child.Name() == "Blend") {
      ReadMotions(child, state);
    } else if (child.Name() != "Go") {
      child.Report("is neither Blend nor Go");
    }
  }
}

void AnimatorReader::ReadMotions(const ContentElement& element, State& state) {
  state.BlendBy = FindParameter(element, element.Text("by"));
  for (auto& child : element.Children()) {
    AnimatorController::Motion motion{FindClip(child, "name")};
    child.Get("at", motion.At);
    if (motion.Clip >= 0) state.Motions.push_back(motion);
  }
  // Motions end up in rising order of At, whatever their order in the file: 1, 0, 0.5 becomes 0,
  // 0.5, 1. Equal places keep the file's order.
  std::ranges::stable_sort(state.Motions, {}, &AnimatorController::Motion::At);
}

void AnimatorReader::ReadTransitions(const ContentElement& element, const Layer& layer,
                                     std::vector<Transition>& transitions) {
  for (auto& child : element.Children()) {
    if (child.Name() != "Go") continue;
    auto state = std::ranges::find(layer.States, child.Text("to"), &State::Name);
    if (state == layer.States.end()) {
      child.ReportBad("to");
      continue;
    }
    Transition transition{int32_t(state - layer.States.begin())};
    child.Get("fade", transition.Fade);
    // An After without a value means that the attribute is absent, hence the test before emplace.
    // Text that doesn't fit is reported and leaves 1.
    if (child.Xml.attribute("after")) child.Get("after", transition.After.emplace(1.0f));
    if (!ReadConditions(child, transition)) continue;
    if (transition.Conditions.empty() && !transition.After) {
      child.Report("needs a condition that holds, or after");
      continue;
    }
    transitions.push_back(std::move(transition));
  }
}

/// False where one can't be read: without it the way would be open too often.
bool AnimatorReader::ReadConditions(const ContentElement& element, Transition& transition) {
  using Test = Condition::Test;
  static constexpr std::pair<std::string_view, Test> tests[] = {
      {"is", Test::Is}, {"not", Test::Not}, {"above", Test::Above}, {"below", Test::Below}};
  // Commas part the conditions and blanks their words. "speed above 0.5, not grounded" becomes
  // speed Above 0.5 and grounded Is 0, and a lone "jump" becomes jump Not 0. Without any text the
  // loop never runs, and the transition has no conditions.
  std::stringstream all(element.Text("if"));
  for (std::string text; std::getline(all, text, ',');) {
    std::stringstream words(text);
    std::string first, second, third;
    words >> first >> second >> third;
    Condition condition{.How = Test::Not, .Value = 0};  // a flag or a trigger that is set
    if (first == "not") {
      condition.How = Test::Is;
      first = second;
    } else if (!second.empty()) {
      auto test = std::ranges::find(tests, second, &std::pair<std::string_view, Test>::first);
      if (test == std::end(tests) || !SetFromText(&condition.Value, TypeOf<float>(), third)) {
        element.Report("has a condition that can't be read: \"" + text + "\"");
        return false;
      }
      condition.How = test->second;
    }
    condition.Parameter = FindParameter(element, first);
    // FindParameter has already reported this.
    if (condition.Parameter < 0) return false;
    transition.Conditions.push_back(condition);
  }
  return true;
}

int32_t AnimatorReader::FindClip(const ContentElement& element, const char* attribute) {
  std::string path = element.Text(attribute);
  if (path.empty()) return -1;
  // With _clips "Hero/Moves", the name "Run" becomes "Hero/Moves/Run", while a name with a slash
  // is taken as it is.
  if (path.find('/') == std::string::npos) path = _clips + "/" + path;
  auto clip = AnimationClip::Load(path);
  if (!clip) {
    element.ReportBad(attribute);
    return -1;
  }
  auto& clips = _controller->_clips;
  // A clip that several motions use is listed once. New ones go to the end, so indices given out
  // before stay right.
  auto known = std::ranges::find(clips, clip);
  if (known == clips.end()) known = clips.insert(known, clip);
  return int32_t(known - clips.begin());
}

int32_t AnimatorReader::FindParameter(const ContentElement& element, const std::string& name) {
  auto& parameters = _controller->_parameters;
  auto found = std::ranges::find(parameters, name, &AnimatorController::Parameter::Name);
  if (found != parameters.end()) return int32_t(found - parameters.begin());
  element.Report("asks for a parameter that isn't there: \"" + name + "\"");
  return -1;
}
