/*
 * Registers the services behind the screens in a scope, in two stages divided by the registration
 * mode. Every mode gets the widget factory, localization, the item views and the shared
 * controllers; modes other than Default also get item interactions, message and hint boxes, quest
 * guidance and finger hints. The type lists name what a service depends on, and part of that, such
 * as UiManager, has to come from the caller.
 */
#include "app/client/ScreenServices.h"

#include "battle/client/loading/SceneManager.h"
#include "core/events/EventManager.h"
#include "engine/scope/ScopeBuilder.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/spawn/ItemPresets.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "ui/fingers/FingerHintManager.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/guidance/QuestGuidelineProcessors.h"
#include "ui/items/views/interactions/ItemActionListManager.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/screens/HintBoxManager.h"
#include "ui/screens/MessageBoxManager.h"
#include "ui/screens/UiElements.h"
#include "ui/screens/UiManager.h"

namespace app {

void AddScreenServices(engine::ScopeBuilder& b, ui::SharedControllers& sharedControllers,
                       ui::SharedControllers::RegistrationMode mode) {
  // Built by a lambda because the factory takes the scope itself, not a list of services.
  b.Make<ui::WidgetPooledFactory>(
      [](engine::Scope& scope) { return std::make_unique<ui::WidgetPooledFactory>(scope); });
  b.Single<ui::LocalizationHelper, items::IItemTemplatesRepository, meta::IShelterModuleFoundationDataRepository>();
  b.Single<ui::UiItemsManager, items::IItemTemplatesRepository, items::IItemPresetDataRepository>()
      .As<ui::IUiItemsManager>();
  sharedControllers.RegisterInstances(b, mode);
  // In Default mode the services below are absent, so nothing in such a scope may depend on them.
  if (mode == ui::SharedControllers::RegistrationMode::Default) return;
  // QuestGuidelineManager is registered only further down, so this service can't be resolved until
  // the whole function has run.
  b.Single<ui::ItemsInteractionManager, battle::IUiManager, items::ItemsOperationContext,
           items::IItemsOperationProcessor, ui::QuestGuidelineManager>()
      .As<ui::IItemsInteractionManager>();
  b.Single<ui::ItemActionListManager, items::ItemsOperationContext>();
  b.Single<ui::MessageBoxManager, core::EventManager, ui::UiManager, meta::IClientNotificationManager>().EntryPoint();
  b.Single<ui::HintBoxManager, core::EventManager, ui::UiManager>().EntryPoint();
  b.Single<ui::UiElementsManager, core::EventManager, ui::UiManager>().EntryPoint();
  b.Single<ui::QuestGuidelineProcessorFactory, core::EventManager, meta::IAlertNotificationManager>();
  // Relies on two services from above, UiElementsManager and QuestGuidelineProcessorFactory, so
  // they belong in the same stage.
  b.Single<ui::QuestGuidelineManager, core::EventManager, ui::UiElementsManager, items::ItemsOperationContext,
           meta::IAlertNotificationManager, ui::QuestGuidelineProcessorFactory>()
      .EntryPoint();
  b.Single<ui::FingerHintManager, ui::UiManager, battle::SceneManager, core::EventManager, items::IItemsManager>()
      .EntryPoint();
}

}  // namespace app
