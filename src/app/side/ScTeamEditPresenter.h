#pragma once
#include "app/scene/ScenePresenterBase.h"
#include "app/side/ScTeamEditModel.h"
#include "app/side/ScTeamEditView.h"
#include "framework/scene/DebugStarterBase.h"

/// A team of two heroes beside each other, either of which can be exchanged.
class ScTeamEditPresenter : public ScenePresenterBase {
  Ref<ScTeamEditModel> _model;
  ScTeamEditModel::Hero _currentSelect;  // whose place is to be filled
  Handle<ScTeamEditView> _view;
  FIELDS(_view)

public:
  Task<> InitializeAsync() override;
};

class ScTeamEditDebugPresenter : public DebugStarterBase<ScTeamEditPresenter> {};
