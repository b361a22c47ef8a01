#pragma once

#include "items/operations/ItemsOperationContext.h"
#include "ui/controllers/AbstractController.h"

namespace core {
class EventManager;
}
namespace meta {
class Account;
}

namespace ui {

class ModulesUiController;
class SharedControllers;
class ShelterHudController;

// All screens of the shelter: what is seen at home, and the full screens to which it leads.
class ShelterUiController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ShelterUiController)

  void InjectFrom(engine::Scope& scope) override;
  // Once the player's account is there. Both have to stay until Shutdown.
  void Initialize(const meta::Account& account, const items::ItemsOperationContext::IDataProvider& dataProvider);
  void Shutdown();

  ui::SharedControllers& SharedControllers() const;

 private:
  engine::Ref<ShelterHudController> _shelterHudController;
  engine::Ref<ModulesUiController> _modulesUiController;
  engine::Ref<ui::SharedControllers> _sharedControllers;

  core::EventManager* _eventManager = nullptr;
};

}  // namespace ui
