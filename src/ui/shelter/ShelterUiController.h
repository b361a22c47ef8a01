#pragma once

#include <functional>
#include <vector>

#include "engine/base/Event.h"
#include "engine/tween/Tween.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/shelter/ShelterTabId.h"
#include "ui/controllers/AbstractController.h"
#include "ui/screens/InputLock.h"

namespace battle {
class ClientMetaQuestManager;
class ILightingManager;
class InputManager;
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
class ModulesUiController;
class NpcMessageController;
class QuestGuidelineManager;
class QuestTimerController;
class SharedControllers;
class ShelterHudController;
class TransitionController;
class UiManager;
class UpgradeButtonClickedEventArgs;

// All screens of the shelter: what is seen at home, and the full screens and the global map to which it leads.
// Everybody who wants one of them opened tells it by an event.
class ShelterUiController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ShelterUiController)

  void InjectFrom(engine::Scope& scope) override;
  // Gives it its screen. Without a map all wishes for it are passed over.
  void SetGlobalMapManager(GlobalMapFakeManager& globalMapFakeManager);
  // Once the player's account is there. Both have to stay until Shutdown.
  void Initialize(const meta::Account& account, const items::ItemsOperationContext::IDataProvider& dataProvider);
  void Shutdown();

  ui::SharedControllers& SharedControllers() const;
  ui::ModulesUiController& ModulesUiController() const;
  ui::ShelterHudController& ShelterHudController() const;

  // The callback comes as soon as the screen is asked to open, whether it does or not.
  void EnterShelterModuleWithFade(meta::ShelterTabId shelterTabId, std::function<void()> enterModuleCallback);
  void EnterShelterModuleWithoutFade(meta::ShelterTabId shelterTabId, const std::function<void()>& enterModuleCallback);
  // Offers to bring home what came from the last raid, if there is anything.
  void ShowMoveItemsToInventoryAfterSession(bool withFade);

  // --- For those who walk through the shelter

  // Whether the screens take this frame's input.
  bool HandleUserInput() const;
  // Whether a button was pressed that lies below the pointer.
  static bool IsPointerOverUiObject();
  void PlayStartupAnimation() const;
  // How one moves. It goes by itself as soon as the player does.
  void ShowMovementHint() { SetMovementHintVisible(true, 0); }
  void HideMovementHint(float delay) { SetMovementHintVisible(false, delay); }

 private:
  void SubscribeToEvents();
  void EnterShelterModule(const meta::TabData& tabData) const;
  void OpenUpgrade(const UpgradeButtonClickedEventArgs& request);
  void OpenWindow(int32_t windowId);
  void OpenShelterTab(int32_t windowId) const;

  // --- The global map
  void OnGlobalMapOpened();
  void OpenGlobalMap();
  void ShowGlobalMapError();
  bool IsGlobalMapVisible() const;
  void SetGlobalMapVisible(bool value, std::function<void()> afterTransition = {});
  // Covers the screen, changes what lies below, and uncovers it; the player can't do anything meanwhile.
  void Transit(float backgroundOpacity, std::function<void()> change, std::function<void()> afterTransition);

  void OpenQuest(const core::UniqueId& questId) const;

  // --- The merchant who stands in the shelter
  void UpdateMerchantButton();
  void OpenActiveMerchant() const;

  // Marks the way out of the open screen when a quest points at something that isn't seen there.
  void UpdateGuidelines();
  bool IsElementElsewhere(int32_t uiElementId) const;

  void SetMovementHintVisible(bool visible, float delay);

  engine::Ref<ui::ShelterHudController> _shelterHudController;
  engine::Ref<ui::ModulesUiController> _modulesUiController;
  engine::Ref<ui::SharedControllers> _sharedControllers;
  engine::Ref<GlobalMapFakeController> _globalMapFakeController;
  engine::Ref<TransitionController> _transitionController;
  engine::Ref<QuestTimerController> _questTimerController;
  engine::Ref<ButtonController> _closeButtonController;  // of the full screens
  engine::Ref<ButtonController> _merchantButton;         // leads to whoever is there
  int32_t _shelterGlobalMapWindowId = 17;
  int32_t _shelterGlobalMapTabId = 0;  // of the button that leads to it
  float _fadeDuration = 0.5f;          // of the movement's hint, in seconds
  std::vector<engine::Ref<engine::Graphic>> _imagesToFadeOut;
  engine::Vec2 _imagesToFadeAlphaRange = {0, 1};  // hidden, shown

  UiManager* _uiManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  battle::InputManager* _inputManager = nullptr;
  net::AccountManager* _accountManager = nullptr;
  const battle::ILightingManager* _lightingManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  NpcMessageController* _npcMessageController = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  const battle::ClientMetaQuestManager* _questManager = nullptr;
  const meta::LobbyShopManager* _lobbyShopManager = nullptr;
  engine::Ref<GlobalMapFakeManager> _globalMapFakeManager;
  core::UniqueId _activeMerchantShopId;  // empty when nobody is there
  InputLock _transitionLock;
  bool _opensGlobalMapOnExit = false;  // a screen still has to close

  bool _hintImagesVisible = false;
  engine::Tween _imageFadeOutTween;
  std::vector<engine::Subscription> _movements;  // while the hint is shown
};

}  // namespace ui
