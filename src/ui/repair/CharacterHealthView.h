#pragma once

#include <functional>
#include <span>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "ui/repair/AbstractHealthView.h"

namespace items {
class IHealthDataProvider;
}

namespace ui {

class BodyPartHealthView;

// A body. Each body part may have several views. Body parts are identified by the numbers in their templates; parts
// without a view are ignored.
class CharacterHealthView final : public AbstractHealthView {
 public:
  ENGINE_TYPE(CharacterHealthView)

  struct BodyPartHealthView {
    ENGINE_RECORD(BodyPartHealthView)
    int32_t Id = 0;
    std::vector<engine::Ref<AbstractHealthView>> Views;
  };

  // Shows the current health. Fast if nothing has changed.
  void Show(const items::IHealthDataProvider& health);
  void UpdateView() override;
  void SetVisible(bool value) override;

  // The id of the body part whose view is one of these objects; -1 if there is none.
  int32_t GetHoveredBodyPartViewId(std::span<engine::SceneObject* const> hovered) const;

  // Plays the animation on the view of the body part. Without a view, does nothing, and never calls back.
  void PlayFakeAnimation(int32_t bodyPartId, float time, std::function<void()> callback) const;
  void StopFakeAnimation(int32_t bodyPartId) const;

 private:
  const BodyPartHealthView* FindPart(int32_t partId) const;
  ui::BodyPartHealthView* FindDetailedView(int32_t partId) const;

  std::vector<BodyPartHealthView> _bodyPartHealthViews;
};

}  // namespace ui
