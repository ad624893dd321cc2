#include "framework/Framework.h"

#include "engine/core/TypeRegistry.h"
#include "framework/input/DefaultInputBlocker.h"
#include "framework/popup/PopupAnimationFade.h"
#include "framework/popup/PopupAnimationScale.h"
#include "framework/popup/PopupPlain.h"
#include "framework/popup/PopupRoot.h"

void Framework::RegisterTypes() {
  TypeRegistry& types = TypeRegistry::Shared();
  types.Add<PopupRoot, ScreenSnapshot, PopupParent, PopupAnimationFade, PopupAnimationScale, PopupButton, PopupPlain>();
  types.Add<DefaultInputBlocker>();
}
