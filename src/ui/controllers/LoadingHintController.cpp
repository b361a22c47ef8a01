/*
 * Keeps a list of loading tips and moves the highlight from one to the next on a timer, while a
 * separately loaded panel displays them. The controller owns the state and changes it whether or
 * not the panel exists; the views subscribe to that state and read its current values when they
 * are bound. So the panel may arrive late and still show the right tip and clock. Before the panel
 * is released its view has to be cleared, because it is bound to the controller's state.
 */
#include "ui/controllers/LoadingHintController.h"

#include <memory>

#include "battle/stage/scene/AssetLoadUtils.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/progress/StopwatchController.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"

namespace ui {

namespace {

class HintMapper final : public IController<LoadingHintData, LoadingHintViewData> {
 public:
  void InitializeFrom(const LoadingHintData& hint, LoadingHintViewData& view) override {
    view.ImagePath.OnNext(hint.ImagePath);
    view.HintText.OnNext(core::LocalizationUtils::CreateLocalizedString(hint.Text));
  }
  void Clear(LoadingHintViewData& view) override {
    view.ImagePath.OnNext();
    view.HintText.OnNext();
  }
};

}  // namespace

void LoadingHintData::Describe(engine::TypeBuilder<LoadingHintData>& t) {
  t.Field("ImagePath", &LoadingHintData::ImagePath);
  t.Field("Text", &LoadingHintData::Text);
}

void LoadingHintsAsset::Describe(engine::TypeBuilder<LoadingHintsAsset>& t) {
  t.Base<engine::SettingsAsset>();
  t.Field("_hints", &LoadingHintsAsset::_hints);
}

// --- HintView

void HintView::Describe(engine::TypeBuilder<HintView>& t) {
  t.Base<BaseView>();
  t.Field("_image", &HintView::_image);
  t.Field("_hintText", &HintView::_hintText);
  t.Field("_canvasGroup", &HintView::_canvasGroup);
  t.Field("_highlightedAlpha", &HintView::_highlightedAlpha);
  t.Field("_dimmedAlpha", &HintView::_dimmedAlpha);
}

void HintView::Initialize(LoadingHintViewData& data) {
  _image->InitializeFrom(data.ImagePath.Value());
  _hintText->SetString(data.HintText.Value());
  // Only the selection is followed after this point; picture and text are read once, when the view
  // is bound.
  _selection = data.Selected.Subscribe([this](bool selected) { ShowSelected(selected); });
  ShowSelected(data.Selected.Value());
}

void HintView::Clear() {
  // Ends the binding first, then lets the picture go.
  BoundView::Clear();
  _image->Shutdown();
}

void HintView::ShowSelected(bool selected) const {
  _canvasGroup->SetAlpha(selected ? _highlightedAlpha : _dimmedAlpha);
}

// --- LoadingStateView

void LoadingStateView::Describe(engine::TypeBuilder<LoadingStateView>& t) {
  t.Base<BaseView>();
  t.Field("_hintsList", &LoadingStateView::_hintsList);
  t.Field("_stopwatchController", &LoadingStateView::_stopwatchController);
  t.Field("_autoScrollTo", &LoadingStateView::_autoScrollTo);
  t.Field("_containerRoot", &LoadingStateView::_containerRoot);
}

void LoadingStateView::Initialize(LoadingStateViewData& data) {
  // The list is bound before the scrolling below, which looks for the tips among the container's
  // children.
  _hintsList.Bind(data.Hints.Map().AsIndexed());
  _timerChanges = data.TimerActive.Subscribe([this](bool active) { ShowTimer(active); });
  _selectionChanges = data.SelectedHint.Subscribe([this](std::optional<int32_t> index) { ScrollToHint(index); });
  // Applies the state that was set before the panel had loaded, without waiting for the next
  // change.
  ShowTimer(data.TimerActive.Value());
  ScrollToHint(data.SelectedHint.Value());
}

void LoadingStateView::Cleanup(LoadingStateViewData&) {
  _timerChanges.End();
  _selectionChanges.End();
  _hintsList.Clear();
}

void LoadingStateView::ShowTimer(bool active) const {
  active ? _stopwatchController->StartStopwatch() : _stopwatchController->Stop();
}

void LoadingStateView::ScrollToHint(std::optional<int32_t> index) const {
  const engine::SceneObject& hints = _containerRoot->Object();
  // The cast also rejects negative positions: -1 becomes a huge number, beyond any child count. A
  // position without a child is ignored.
  if (!index || static_cast<size_t>(*index) >= hints.ChildCount()) return;
  if (const auto* hint = hints.Child(static_cast<size_t>(*index)).Find<engine::RectTransform>())
    _autoScrollTo->ScrollTo(*hint, {.Position = ScrollToOptions::ClampPosition::Center});
}

// --- LoadingHintController

void LoadingHintController::Describe(engine::TypeBuilder<LoadingHintController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &LoadingHintController::_view);
  t.Field("_loadingStatePath", &LoadingHintController::_loadingStatePath);
  t.Field("_contentParent", &LoadingHintController::_contentParent);
  t.Field("_hintsAsset", &LoadingHintController::_hintsAsset);
  t.Field("_hintShowTime", &LoadingHintController::_hintShowTime);
}

void LoadingHintController::OnCreate() {
  auto& hints = _loadingState.Hints;
  // Selection and mapper are in place before the tips are filled in, so the first tip can be
  // selected and each tip gets its view data. Without an asset the list stays empty.
  hints.AddSelection(_loadingState.SelectedHint, {.SelectFirst = true});
  hints.AddController(std::make_shared<HintMapper>());
  if (_hintsAsset) hints.InitializeFrom(_hintsAsset->GetAll());
}

void LoadingHintController::SetVisible(bool value) {
  // Published even when there is no panel yet: LoadingStateView reads it on binding. The check
  // below starts a load only if there is neither a panel nor a load in progress, so repeated calls
  // don't create a second panel.
  _loadingState.TimerActive.OnNext(value);
  if (!value || _panel || !_panelLoading.IsFinished()) return;
  _panelLoading = battle::AssetLoadUtils::InstantiateWithCallback(
      *this, _loadingStatePath, [this](engine::SceneObject& panel) { ShowPanel(panel); }, _contentParent);
}

void LoadingHintController::ShowPanel(engine::SceneObject& panel) {
  panel.SetActive(true);
  _panel = &panel;
  _loadingStateView = panel.Find<LoadingStateView>();
  if (LoadingStateView* view = _loadingStateView.Get()) view->Bind(_loadingState);
}

void LoadingHintController::OnUpdate() {
  // The tip changes in the first frame that finds the timer above the limit, and that frame's own
  // time isn't counted. With a limit of 2 and frames of 0.5 seconds, five frames bring the timer
  // to 2.5 and the sixth moves on.
  if (_timer <= _hintShowTime) {
    _timer += engine::FrameClock::Get().Delta();
    return;
  }
  _timer = 0;
  const int32_t count = _loadingState.Hints.Count();
  // Wraps around: with three tips, 0, 1 and 2 are followed by 0. The count check prevents a
  // division by zero.
  if (const auto selected = _loadingState.SelectedHint.Value(); selected && count > 0)
    _loadingState.SelectedHint.OnNext((*selected + 1) % count);
}

void LoadingHintController::OnDestroy() {
  if (LoadingStateView* view = _loadingStateView.Get()) view->Clear();
  battle::AssetLoadUtils::ReleaseInstance(_panel);
}

}  // namespace ui
