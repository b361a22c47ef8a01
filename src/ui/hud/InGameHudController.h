#pragma once

#include <optional>

#include "battle/rules/world/InteractionData.h"
#include "core/time/SparseUpdateManager.h"
#include "ui/hud/DamageReactionMessagesController.h"
#include "ui/hud/HudEquipment.h"
#include "ui/hud/InGameHudView.h"
#include "ui/hud/InGameUiEvents.h"

namespace battle {
class HudNotificationSettings;
struct GameplayActions;
class InputActions;
class IPhotoStudio;
}  // namespace battle
namespace core {
class EventManager;
}
namespace engine {
class CanvasGroup;
}
namespace items {
class IItemsManager;
}
namespace meta {
struct PopupNotificationConfiguration;
}

namespace ui {

class ExitTimerController;
class HitRegistrationController;
class InteractiveObjectActionsListController;
class NavigationSystemController;
class NoiseIndicatorController;
class QuestGuidelineManager;
class SoundVisualizationController;

// What the player sees of the own character during a raid, and the actions for the object in view.
class InGameHudController final : public GenericController<InGameHudView>, public core::ISparseTickable {
 public:
  ENGINE_TYPE(InGameHudController)

  void InjectFrom(engine::Scope& scope) override;

  // What the HUD shows, from the character's arrival until Shutdown. Everything has to be valid for that time.
  struct Character {
    battle::IHudDataProvider& DataProvider;
    const battle::INavigationDataProvider& NavigationDataProvider;
    const battle::ISoundVisualizationDataProvider& SoundVisualizationDataProvider;
    const battle::INoiseIndicatorDataProvider& NoiseIndicatorDataProvider;
    items::Equipment& Equipment;
    const items::RepairScheduler& RepairScheduler;
    std::function<void(const InGameUiEventArgs&)> OnUiEvent;
    std::string SessionId;
    bool IsTutorial = false;  // shows a simpler HUD
  };
  void InitializeFrom(const Character& character);
  void Shutdown();

  // For frames in which no screen uses the keys. Returns whether the map or the list of actions does.
  bool HandleInput(const battle::InputActions& inputActions);
  bool IsMapOpen() const;
  // Shows the progress of repairs and reloads in their own buttons. Returns false for everything else.
  bool TrySetInteraction(items::InteractionId interactionId, float duration, bool canBeCanceled);
  // While set, no actions are offered.
  void SetInteractionDisabled(bool value) { _interactionDisabled = value; }
  void SetCancelDisabled() { View().SetNoAction(); }

  bool IsReloading() const { return _isReloading; }
  const battle::ReloadingInfo& ReloadingInfo() const { return _reloadingInfo; }
  ui::ExitTimerController& ExitZoneTimerController() const;

  void SetVisible(bool value) override;
  void SetEnabled(bool value) const;

  int32_t GetUpdateFrequencyPerSecond() const override { return 10; }
  void SparseTick(float deltaTime) override;
  void OnUpdate() override;

 private:
  void SubscribeToEvents();
  void ShowMessage(const meta::PopupNotificationConfiguration& configuration, const engine::LocalizedString& text,
                   int32_t priority = 0) const;
  void ShowItemMessage(engine::LocalizedString text, const core::UniqueId& itemId,
                       const meta::PopupNotificationConfiguration* configuration) const;
  void UpdateInteraction();
  void TellStun();
  void UpdateHits();
  void UpdateStamina(float deltaTime);
  void UpdateWeapon(float deltaTime);
  void UpdateArmor();
  void ShowSupportedActions();
  void AnswerKeysInVain(const battle::GameplayActions& actions) const;
  void Answer(const char* text) const;
  void TellOfGrinderInHand() const;
  void TellReloadRefusal() const;
  void TellOfEmptyPlaces(const battle::GameplayActions& actions) const;
  void OnInteractiveAction(int32_t action, int32_t targetPlayerId);

  engine::Ref<engine::CanvasGroup> _visibilityGroup;
  engine::Ref<NoiseIndicatorController> _noiseIndicatorController;
  engine::Ref<ShowSprintController> _showSprintController;
  engine::Ref<SoundVisualizationController> _soundVisualizationController;
  engine::Ref<InteractiveObjectActionsListController> _actionsList;
  engine::Ref<NavigationSystemController> _navigationSystemController;
  engine::Ref<ui::ExitTimerController> _exitZoneTimerController;
  engine::Ref<HitRegistrationController> _hitRegistrationController;
  engine::LocalizedString _noAmmo;
  engine::LocalizedString _reloadRequired;
  engine::LocalizedString _dropItemMessage;
  engine::AssetRef<battle::HudNotificationSettings> _notificationSettings;
  DamageReactionMessagesController _damageReactionMessagesController;

  const items::IItemsManager* _itemsManager = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  NpcMessageController* _npcMessageController = nullptr;
  const items::GameplayConstantsData* _gameplayConstants = nullptr;
  core::SparseUpdateManager* _sparseUpdateManager = nullptr;
  const battle::IInteractionDataRepository* _interactionDataRepository = nullptr;

  std::optional<Character> _character;  // absent while there is none
  std::optional<HudWeaponStrip> _weaponStrip;
  std::optional<HudRepairActions> _repairActions;
  engine::Subscription _equipmentChanges;
  items::ErrorCodes _lastProcessedError{};
  float _sinceRepairActions = 0;  // seconds
  std::vector<battle::HudRegisteredHitEvent> _registeredHits;
  std::vector<battle::IsDeadEvent> _registeredKills;
  std::vector<engine::Entity> _killedEntities;
  std::vector<engine::Entity> _ignoredDamageEntities;
  bool _interactionDisabled = false;
  bool _isReloading = false;
  bool _isStunned = false;
  bool _isRestarting = false;  // the last repair was that of a part that is out of order
  battle::ReloadingInfo _reloadingInfo;
  std::optional<std::pair<bool, bool>> _depletedStamina;  // legs and arms
};

}  // namespace ui
