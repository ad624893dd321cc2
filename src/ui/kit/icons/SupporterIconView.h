/*
 * Declares the companion cell that is filled from a supporter's data.
 */
#pragma once
#include "ui/kit/icons/CompanionIconView.h"

class DataCharacterSupporter;

/// Its piece is `SupporterCell`.
class SupporterIconView : public CompanionIconView {
public:
  Task<> InitializeAsync(Ref<DataCharacterSupporter> data);
};
