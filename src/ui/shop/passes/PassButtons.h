#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"

class BuffAdsManager;
class SideButton;

// Each of these is added to the node of its side button, whose badge it keeps. They may be initialised again.

/// Opens the advert buffs. Its badge tells that one can be started or raised.
class BuffAdsButton : public Component {
public:
  void Initialize(Ref<BuffAdsManager> manager);

private:
  void CheckNew() const;
  Task<> OpenAsync();

  Ref<BuffAdsManager> _manager;
  Subscriptions _dispose;
};

/// Opens the monthly passes. Its badge tells that a day can be claimed.
class SideMonthlyButtonView : public Component {
public:
  Task<> InitializeAsync();

private:
  Task<> OpenAsync();

  Subscriptions _dispose;
};

/// Opens a pass that goes by the player's level. Its badge tells that a free step can be claimed.
class SideGrowEventPassButtonView : public Component {
public:
  Task<> InitializeAsync();
  void CheckNew() const;

private:
  Task<> OpenAsync();

  Subscription _dispose;
};
