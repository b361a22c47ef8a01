#pragma once

#include <functional>

#include "core/values/UniqueId.h"
#include "engine/ui/PointerEvents.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/data/ItemTargets.h"
#include "ui/repair/CharacterHealthView.h"

namespace ui {

class ItemSelectionController;

// Shows the current state of the player's body. Accepts items that the player drops on a body part, or holds while
// tapping a body part.
class CharacterStatusController final : public GenericController<CharacterHealthView>,
                                        public IDropItemHandler,
                                        public engine::IPointerHandler {
 public:
  ENGINE_TYPE(CharacterStatusController)
  using DropItemCallback = std::function<void(const core::UniqueId& itemId, int32_t bodyPartId)>;

  // Both arguments have to stay valid until Shutdown.
  void InitializeFrom(const items::ItemsOperationContext::IDataProvider& dataProvider,
                      ItemSelectionController& itemSelectionController, DropItemCallback dropItemCallback);
  void Shutdown();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  // Shows a repair of the body part, like CharacterHealthView. The shown health only changes after the animation.
  void PlayFakeAnimation(int32_t bodyPartId, float time, std::function<void()> callback);
  void StopFakeAnimation(int32_t bodyPartId) const { View().StopFakeAnimation(bodyPartId); }

  void OnDropItem(engine::PointerEvent& e, items::Item& item) override;
  engine::PointerKinds Handles() const override { return engine::Pointer::Click; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnUpdate() override;

 private:
  void Refresh();

  const items::ItemsOperationContext::IDataProvider* _dataProvider = nullptr;
  ItemSelectionController* _itemSelectionController = nullptr;
  DropItemCallback _dropItemCallback;
  bool _isFakeAnimationPlaying = false;
};

}  // namespace ui
