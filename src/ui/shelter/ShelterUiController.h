#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/tween/Tween.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/state/ShelterTabId.h"
#include "ui/controllers/AbstractController.h"
#include "ui/screens/InputLock.h"

namespace battle {
class AnalyticManager;
class ClientMetaQuestManager;
class ILightingManager;
class IShelterHudDataProvider;
class InputManager;
class JoystickController;
class SceneManager;
}  // namespace battle
namespace core {
class EventManager;
}
namespace engine {
class Graphic;
}
namespace meta {
class Account;
class IAlertNotificationManager;
class IShelterBlockDataRepository;
class LobbyShopManager;
struct TabData;
}  // namespace meta
namespace net {
class AccountManager;
}

namespace ui {

class ButtonController;
class GlobalMapFakeController;
class GlobalMapFakeManager;
class HudNotificationsController;
class ModulesUiController;
class NpcMessageController;
class FingerHintManager;
class QuestGuidelineManager;
class QuestTimerController;
class SharedControllers;
class ShelterHudController;
class ShelterScreenRequests;
class TransitionController;
class UiManager;
class UpgradeButtonClickedEventArgs;

// All screens of the shelter: the HUD, the full screens, and the global map. To open one of these screens from other
// code, publish its event.
class ShelterUiController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ShelterUiController)
  ShelterUiController();
  ~ShelterUiController() override;

  void InjectFrom(engine::Scope& scope) override;
  // Connects the global map with its screen. Without a map, events for it are ignored.
  void SetGlobalMapManager(GlobalMapFakeManager& globalMapFakeManager);
  // Call it once the player's account is loaded. Both arguments have to stay valid until Shutdown.
  void Initialize(const meta::Account& account, const items::ItemsOperationContext::IDataProvider& dataProvider);
  void Shutdown();

  ui::SharedControllers& SharedControllers() const;
  ui::ModulesUiController& ModulesUiController() const;
  ui::ShelterHudController& ShelterHudController() const;

  // Calls back when the screen was asked to open, even if it refuses.
  void EnterShelterModuleWithFade(meta::ShelterTabId shelterTabId, std::function<void()> enterModuleCallback);
  void EnterShelterModuleWithoutFade(meta::ShelterTabId shelterTabId, const std::function<void()>& enterModuleCallback);
  // Lets events open no screen while the player is on his way to a raid.
  void SetSearchingRaid(bool value);
  // Offers to move the items of the last raid to the stash, if there are any.
  void ShowMoveItemsToInventoryAfterSession(bool withFade);

  // --- For walking through the shelter

  // The player's character; null when he has none. The provider has to stay valid until the next call.
  void SetHudDataProvider(const battle::IShelterHudDataProvider* dataProvider);
  // Whether the screens use the input of this frame. Call it once a frame.
  bool HandleUserInput() const;
  void SetMovementAllowed(bool allowed) const;
  // Whether the player has pressed a button of a screen.
  static bool IsPointerOverUiObject();
  void PlayStartupAnimation() const;
  // Shows how to move. The hint disappears as soon as the player moves.
  void ShowMovementHint() { SetMovementHintVisible(true, 0); }
  void HideMovementHint(float delay) { SetMovementHintVisible(false, delay); }

  void OnUpdate() override;

 private:
  void SubscribeToEvents();
  void OpenUpgrade(const UpgradeButtonClickedEventArgs& request);
  void OpenWindow(int32_t windowId);
  void OpenShelterTab(int32_t windowId) const;

  // --- The global map
  void OnGlobalMapOpened();
  void OpenGlobalMap();
  bool IsGlobalMapVisible() const;
  void SetGlobalMapVisible(bool value, std::function<void()> afterTransition = {});
  // Covers the screen, calls `change`, and uncovers the screen. Locks the input meanwhile.
  void Transit(float backgroundOpacity, std::function<void()> change, std::function<void()> afterTransition);

  // --- The merchant in the shelter
  void UpdateMerchantButton();
  void OpenActiveMerchant() const;

  // Marks the close button of the open screen if a guideline points at an element that isn't visible there.
  void UpdateGuidelines();
  bool IsElementElsewhere(int32_t uiElementId) const;

  void SetMovementHintVisible(bool visible, float delay);

  engine::Ref<ui::ShelterHudController> _shelterHudController;
  engine::Ref<ui::ModulesUiController> _modulesUiController;
  engine::Ref<ui::SharedControllers> _sharedControllers;
  engine::Ref<GlobalMapFakeController> _globalMapFakeController;
  engine::Ref<TransitionController> _transitionController;
  engine::Ref<QuestTimerController> _questTimerController;
  engine::Ref<HudNotificationsController> _newsController;  // begins when the player sees his shelter
  engine::Ref<ButtonController> _closeButtonController;     // closes the full screens
  engine::Ref<ButtonController> _merchantButton;            // opens the shop of the present merchant
  engine::Ref<BaseView> _market;                            // opens the market; hidden when the market is switched off
  engine::Ref<battle::JoystickController> _joystickController;
  int32_t _shelterGlobalMapWindowId = 17;
  int32_t _shelterGlobalMapTabId = 0;  // the id of the button for the global map
  float _fadeDuration = 0.5f;          // seconds; for the hint about moving
  std::vector<engine::Ref<engine::Graphic>> _imagesToFadeOut;
  engine::Vec2 _imagesToFadeAlphaRange = {0, 1};  // the opacity when hidden, and when shown

  UiManager* _uiManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  battle::InputManager* _inputManager = nullptr;
  net::AccountManager* _accountManager = nullptr;
  const battle::ILightingManager* _lightingManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  NpcMessageController* _npcMessageController = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  FingerHintManager* _fingerHintManager = nullptr;
  const battle::ClientMetaQuestManager* _questManager = nullptr;
  const meta::LobbyShopManager* _lobbyShopManager = nullptr;
  battle::AnalyticManager* _analyticManager = nullptr;
  const battle::SceneManager* _sceneManager = nullptr;
  const meta::IShelterBlockDataRepository* _shelterBlockDataRepository = nullptr;
  engine::Ref<GlobalMapFakeManager> _globalMapFakeManager;
  const battle::IShelterHudDataProvider* _hudDataProvider = nullptr;
  core::UniqueId _activeMerchantShopId;                    // empty if no merchant is present
  std::unique_ptr<ShelterScreenRequests> _screenRequests;  // exists between Initialize and Shutdown
  InputLock _transitionLock;
  bool _opensGlobalMapOnExit = false;  // waits for a screen to close

  bool _hintImagesVisible = false;
  engine::Tween _imageFadeOutTween;
  std::vector<engine::Subscription> _movements;  // exists while the hint about moving is shown
};

}  // namespace ui
