/*
 * Gives animation tests a scene, a component that records what clips do to it, and an empty
 * content folder. Tests write their XML with Write and then load it by path. The content caches
 * are cleared at both ends, so one test never sees content another has loaded under the same path.
 */
#pragma once
#include "Folder.h"
#include "engine/animation/AnimationReceiver.h"
#include "engine/animation/Animations.h"
#include "engine/animation/AnimatorController.h"
#include "engine/data/Files.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/SceneFixture.h"

/// Looks, counts how often its fields changed, and writes down what clips call.
struct Lamp : Component, AnimationReceiver {
  float _alpha = 1;
  Color Tint;
  int32_t Count = 0;
  std::string Text = "old";
  FIELDS(_alpha, Tint, Count, Text)
  CLIP_METHODS(Hit, PlaySound, SetPower, Foot)

  int32_t Changes = 0;
  std::string Calls;
  // Counts notifications, not fields.
  void OnFieldsSet() override { ++Changes; }
  // Each call is appended with a space after it, so a test can compare order and number in one
  // string.
  void Hit(const AnimationEvent& event) { Calls += "hit " + std::to_string(event.Int) + event.Text + " "; }
  void PlaySound(std::string name) { Calls += name + " "; }
  void SetPower(int32_t power) { Calls += std::to_string(power) + " "; }
  void Foot() { Calls += "foot "; }
};

/// A scene with animations, whose content lies in a folder of its own.
struct AnimationTest : SceneTest {
  Animations animations{loop};
  // Read while the members are set up, before the constructor changes the folder, so the
  // destructor can put it back.
  std::string oldFolder = Files::PackageFolder();
  Folder temporary;
  // Must stay below the member it is built from, since members are initialised in the order of
  // declaration.
  std::string folder = temporary / "content";

  AnimationTest() {
    Animations::RegisterTypes();
    TypeRegistry::Shared().Add<Lamp>();
    Files::SetPackageFolder(folder);
    ForgetContent();
  }
  ~AnimationTest() override {
    ForgetContent();
    Files::SetPackageFolder(oldFolder);
  }
  static void ForgetContent() {
    Prefab::ClearCache();
    AnimationClip::ClearCache();
    AnimatorController::ClearCache();
  }
  void Write(const std::string& path, const std::string& text) {
    // On failure this only leaves Write, and the calling test runs on.
    ASSERT_TRUE(Files::Write(folder + "/" + path + ".xml", text));
  }
};
