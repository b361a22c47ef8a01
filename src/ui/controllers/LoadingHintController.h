#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "engine/locale/LocalizedString.h"
#include "engine/scene/TemplateReader.h"
#include "engine/tasks/Task.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/framework/lists/GenericListView.h"

namespace engine {
class CanvasGroup;
class LocalizedText;
class RectTransform;
}  // namespace engine

namespace ui {

class AssetImageController;
class ScrollViewAutoScrollTo;
class StopwatchController;

struct LoadingHintData {
  ENGINE_RECORD(LoadingHintData)
  std::string ImagePath;  // the address of a sprite
  core::LocalizedReference Text;
  friend bool operator==(const LoadingHintData&, const LoadingHintData&) = default;
};

// The tips that players read while the game loads, in their order.
class LoadingHintsAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(LoadingHintsAsset)
  const std::vector<LoadingHintData>& GetAll() const { return _hints; }

 private:
  std::vector<LoadingHintData> _hints;
};

struct LoadingHintViewData final : ISelectableView {
  Property<std::string> ImagePath;
  Property<engine::LocalizedString> HintText;
  Property<bool> Selected;
  void SetSelected(bool value) override { Selected.OnNext(value); }
};

struct LoadingStateViewData {
  Property<std::optional<int32_t>> SelectedHint;  // the position of the highlighted tip
  Property<bool> TimerActive;
  ListViewData<int32_t, LoadingHintData, LoadingHintViewData> Hints;
};

// One tip: a picture with a text, dimmed unless it is selected.
class HintView final : public BoundView<LoadingHintViewData> {
 public:
  ENGINE_TYPE(HintView)
  void Clear() override;  // also releases the picture

 private:
  void Initialize(LoadingHintViewData& data) override;
  void Cleanup(LoadingHintViewData&) override { _selection.End(); }
  void ShowSelected(bool selected) const;

  engine::Ref<AssetImageController> _image;
  engine::Ref<engine::LocalizedText> _hintText;
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  float _highlightedAlpha = 1;
  float _dimmedAlpha = 0.35f;
  engine::Subscription _selection;
};

// The row of tips, and the time since loading has begun.
class LoadingStateView final : public BoundView<LoadingStateViewData> {
 public:
  ENGINE_TYPE(LoadingStateView)

 private:
  void Initialize(LoadingStateViewData& data) override;
  void Cleanup(LoadingStateViewData& data) override;
  void ShowTimer(bool active) const;
  void ScrollToHint(std::optional<int32_t> index) const;

  GenericListView _hintsList;
  engine::Ref<StopwatchController> _stopwatchController;
  engine::Ref<ScrollViewAutoScrollTo> _autoScrollTo;
  engine::Ref<engine::RectTransform> _containerRoot;  // holds the tips
  engine::Subscription _timerChanges;
  engine::Subscription _selectionChanges;
};

// Shows tips while the loading screen covers everything, and highlights one after the other. Their panel is loaded when
// it is first needed.
class LoadingHintController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(LoadingHintController)

  using AbstractController::SetVisible;
  // Starts or stops the clock. The panel itself comes and goes with the loading screen.
  void SetVisible(bool value) override;

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void ShowPanel(engine::SceneObject& panel);

  std::string _loadingStatePath;  // the panel's address
  engine::Ref<engine::SceneObject> _contentParent;
  engine::AssetRef<LoadingHintsAsset> _hintsAsset;
  float _hintShowTime = 2;  // seconds

  LoadingStateViewData _loadingState;
  engine::Task<> _panelLoading;
  engine::Ref<engine::SceneObject> _panel;
  engine::Ref<LoadingStateView> _loadingStateView;
  float _timer = 0;
};

}  // namespace ui
