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

// A body, each part of which may have several views. Parts are named by the numbers that their templates give them;
// those without a view are passed over.
class CharacterHealthView final : public AbstractHealthView {
 public:
  ENGINE_TYPE(CharacterHealthView)

  struct BodyPartHealthView {
    ENGINE_RECORD(BodyPartHealthView)
    int32_t Id = 0;
    std::vector<engine::Ref<AbstractHealthView>> Views;
  };

  // As it is now. Costs little when nothing has changed.
  void Show(const items::IHealthDataProvider& health);
  void UpdateView() override;
  void SetVisible(bool value) override;

  // The part of which one of these objects is a view; -1 when there is none.
  int32_t GetHoveredBodyPartViewId(std::span<engine::SceneObject* const> hovered) const;

  // On the part's own view; without one nothing happens, and nobody is called back.
  void PlayFakeAnimation(int32_t bodyPartId, float time, std::function<void()> callback) const;
  void StopFakeAnimation(int32_t bodyPartId) const;

 private:
  const BodyPartHealthView* FindPart(int32_t partId) const;
  ui::BodyPartHealthView* FindDetailedView(int32_t partId) const;

  std::vector<BodyPartHealthView> _bodyPartHealthViews;
};

}  // namespace ui
