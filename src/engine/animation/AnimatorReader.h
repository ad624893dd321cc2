#pragma once
#include "engine/animation/AnimatorController.h"

struct ContentElement;

/// Makes a controller from the text form that AnimatorController.h describes.
class AnimatorReader {
public:
  /// Null, with a report, where there is no such file.
  Ref<AnimatorController> Read(const std::string& path);

private:
  using Layer = AnimatorController::Layer;
  using State = AnimatorController::State;
  using Transition = AnimatorController::Transition;

  bool ReadOverride(const ContentElement& element);
  void ReadParameter(const ContentElement& element);
  void ReadLayer(const ContentElement& element);
  void ReadState(const ContentElement& element, State& state);
  void ReadMotions(const ContentElement& element, State& state);
  void ReadTransitions(const ContentElement& element, const Layer& layer, std::vector<Transition>& transitions);
  bool ReadConditions(const ContentElement& element, Transition& transition);

  /// -1, with a report where something was named, if there is none.
  int32_t FindClip(const ContentElement& element, const char* attribute);
  int32_t FindParameter(const ContentElement& element, const std::string& name);

  Ref<AnimatorController> _controller = New<AnimatorController>();
  std::string _clips;  // where those without a full path stand
};
