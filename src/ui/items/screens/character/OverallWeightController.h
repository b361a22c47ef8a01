#pragma once

#include "ui/controllers/AbstractController.h"
#include "ui/items/views/equipment/OverallWeightView.h"

namespace core {
class EventManager;
}
namespace items {
class IAttributesDataProvider;
}

namespace ui {

// Shows the weight that the character carries, and the greatest weight that it can carry.
class OverallWeightController final : public GenericController<OverallWeightView> {
 public:
  ENGINE_TYPE(OverallWeightController)

  void InjectFrom(engine::Scope& scope) override;
  // Follows the attributes until Shutdown. The provider has to stay valid until then.
  void InitializeFrom(const items::IAttributesDataProvider& attributesDataProvider);
  void Shutdown();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  void OnDestroy() override { Shutdown(); }

 private:
  void Refresh() const;

  const items::IAttributesDataProvider* _attributesDataProvider = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace ui
