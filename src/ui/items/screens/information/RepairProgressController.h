#pragma once

#include <span>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/scene/Template.h"
#include "items/damage/RepairTask.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class EventList;
}

namespace ui {

class ButtonController;
class FillProgressBarView;

// How far repairs are: a bar in segments, one for each step, as wide as it takes of the whole time.
class RepairProgressController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(RepairProgressController)

  // Shows the steps for one part of the body, or with a negative id for all. Widths are those in the whole schedule.
  void SetRepairSchedule(std::span<const items::RepairTask> repairSchedule, int32_t bodyPartId);
  void SetRepairSchedule(float maxValue);  // one step
  void SetProgress(float progress);        // in the unit of the steps: seconds since the first one began
  void SetVisibleCancelButton(bool visible) const;
  // Clicks on the cancel button: whoever runs the repairs ends them.
  engine::EventList& OnCancel() const;
  bool IsEmpty() const { return _segmentValues.empty(); }
  void Clear();

  // Hidden, it forgets its steps.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

 private:
  void AddSegment(float value, float total, bool isVisible);

  engine::Ref<ButtonController> _cancelButton;
  engine::AssetRef<engine::Template> _segmentTemplate;
  engine::Ref<engine::SceneObject> _segmentsRoot;
  std::vector<engine::Ref<FillProgressBarView>> _segments;  // also those that aren't needed now
  std::vector<float> _segmentValues;
};

}  // namespace ui
