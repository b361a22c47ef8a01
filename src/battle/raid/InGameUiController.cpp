/*
 * Loads the button's screen, keeps the current action text and passes clicks on as ActionClicked.
 * The text may be set before loading has finished, since it is stored and shown later.
 */
#include "battle/raid/InGameUiController.h"

#include "battle/raid/InGameView.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "engine/log/Log.h"
#include "engine/ui/Widgets.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("InGameUiController");

}  // namespace

InGameUiController::InGameUiController(engine::SceneObject& parent) {
  AssetLoadUtils::InstantiateWithCallback(
      *this, "UI/Screens/RaidResultView", [this](engine::SceneObject& object) { Initialize(object); }, &parent);
}

InGameUiController::~InGameUiController() {
  // The loading callback captures this object, so its tasks end before anything else is taken
  // down.
  EndTasks();
  // The click handler captures this object too; the view is the key under which it was added.
  if (const InGameView* view = _view.Get())
    if (engine::Button* button = view->ActionButton()) button->OnClick().Remove(view);
  if (_object) AssetLoadUtils::ReleaseInstance(_object);
}

void InGameUiController::Initialize(engine::SceneObject& object) {
  _object = &object;
  const InGameView* view = object.Find<InGameView>();
  if (!view) return kLog.Error("The screen of the raid lacks its view");
  _view = view;
  if (engine::Button* action = view->ActionButton()) action->OnClick().Add(view, [this] { ActionClicked.Raise(); });
  // Shows what was offered while the screen was still loading.
  view->SetAction(_action);
}

void InGameUiController::ShowAction(const std::string& text) {
  // Callers may repeat the same text every frame without touching the widgets.
  if (text == _action) return;
  _action = text;
  if (const InGameView* view = _view.Get()) view->SetAction(_action);
}

}  // namespace battle
