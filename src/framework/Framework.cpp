/*
 * Enters the framework's component classes in the shared type registry, from which prefabs know
 * them. The includes bring in the classes that the calls name; several of these, such as TipView
 * and ToggleIndicatorItem, have no include under their own name and come with another class's
 * header.
 */
#include "framework/Framework.h"

#include "engine/core/TypeRegistry.h"
#include "framework/carousel/Indicator.h"
#include "framework/carousel/ToggleIndicator.h"
#include "framework/fader/CaptureScreenFader.h"
#include "framework/fader/ScreenFader.h"
#include "framework/image/CameraCapture.h"
#include "framework/input/DefaultInputBlocker.h"
#include "framework/network/ConnectingView.h"
#include "framework/popup/PopupAnimationFade.h"
#include "framework/popup/PopupAnimationScale.h"
#include "framework/popup/PopupPlain.h"
#include "framework/popup/PopupRoot.h"
#include "framework/sound/BGMPlayer.h"
#include "framework/ui/ButtonAction.h"
#include "framework/ui/EventTriggerHandler.h"
#include "framework/ui/TabButtonController.h"
#include "framework/ui/ToggleButton.h"
#include "framework/ui/UIDragEventHandler.h"
#include "framework/ui/values/EaseSlider.h"
#include "framework/ui/values/EaseText.h"
#include "framework/ui/values/Gauge.h"

// Has to run before the first prefab that uses one of these classes is loaded. A new component
// class needs its place in one of the lists below, or this call doesn't make it known.
void Framework::RegisterTypes() {
  TypeRegistry& types = TypeRegistry::Shared();
  types.Add<PopupRoot, ScreenSnapshot, PopupParent, PopupAnimationFade, PopupAnimationScale, PopupButton, PopupPlain>();
  types.Add<DefaultInputBlocker, ConnectingView, ScreenFader, CaptureScreenFader, TipView>();
  types.Add<EaseSlider, EaseText, Gauge, TabButtonController, TabButtonView, ToggleButton>();
  types.Add<ButtonAction, EventTriggerHandler, UIDragEventHandler>();
  types.Add<Indicator, ToggleIndicator, ToggleIndicatorItem>();
  types.Add<SoundPlayer, BGMPlayer, CameraCapture>();
}
