#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "ui/controllers/AbstractController.h"
#include "ui/shelter/ShelterHudView.h"

namespace battle {
class ClientMetaQuestManager;
class InputActions;
class IShelterHudDataProvider;
}  // namespace battle
namespace core {
class EventManager;
}
namespace engine {
class ClipPlayer;
}
namespace meta {
class Account;
class IAlertNotificationManager;
class ShelterModulesManager;
struct TabData;
}  // namespace meta

namespace ui {

class BlockInformationPanelView;
class GamePreferencesController;
class HintBoxController;
class ModulesUiController;
class QuestGuidelineManager;
class ShowHintBoxEventArgs;
class UiManager;

// The screen of the shelter while no full screen is open: buttons for the other screens, the global map and the
// settings, and a panel about the block at which the player looks. Publishes events for these buttons, but opens no
// screens itself. Also shows the hints of quests.
class ShelterHudController final : public GenericController<ShelterHudView>, public ShelterHudView::IEventsHandler {
 public:
  ENGINE_TYPE(ShelterHudController)

  // A control of the HUD that guidelines can mark, and the tab that the control opens.
  struct FollowGuidelineHelper {
    ENGINE_RECORD(FollowGuidelineHelper)
    int32_t UiControlId = 0;
    meta::ShelterTabId TabName = meta::ShelterTabId::NullTab;
  };

  void InjectFrom(engine::Scope& scope) override;
  // Call it once the player's account and its modules are loaded. The account has to stay valid until Shutdown.
  void Initialize(const meta::Account& account);
  void Shutdown();

  // Shows or hides the panel with the buttons. Hints stay visible.
  void SetShelterPanelVisible(bool value);
  bool IsPanelVisible() const { return _shelterPanelView->IsVisible(); }
  bool IsInFront() const;          // the panel is visible, and the settings don't cover it
  int32_t GetUiElementId() const;  // the id of the panel; -1 if it has none
  void PlayStartupAnimation() const;

  // --- The block at which the player's character looks

  // Null, as at the start, while the player has no character.
  void SetDataProvider(const battle::IShelterHudDataProvider* hudDataProvider) { _dataProvider = hudDataProvider; }
  // Whether the HUD itself uses the input of this frame.
  bool HandleInput(const battle::InputActions& inputActions);
  // Describes the block of that module; an empty id hides the panel.
  void SetInteractionPanel(const core::UniqueId& id);
  // Makes the panel show the block anew in the next frame.
  void DropInteractionPanelCache() { _currentPanelModuleId = {}; }
  const core::UniqueId& CurrentPanelModuleId() const { return _currentPanelModuleId; }
  bool IsInteractionPanelVisible() const;

  void EnterShelterModule(const meta::TabData& tabData) const;
  void EnterGlobalMap() const;
  // Whether a guideline requires the player to open another tab first. If so, tells the player.
  bool IsFollowGuidelineRequired(const meta::TabData& tabData) const;

  bool HasTab(meta::ShelterTabId tabId) const override;
  bool IsAvailable(meta::ShelterTabId tabId) const override;
  bool HasAlert(meta::ShelterTabId tabId) const override;
  void OnTabClick(meta::ShelterTabId tabName) override;
  void OnSettingsClick() override;
  void OnDeployClick() override { EnterGlobalMap(); }

 private:
  GamePreferencesController& Settings() const;
  void SetInteractivePanelVisible(bool value) const;
  void OnActionButtonPressed() const;
  bool HasAlertInInventory() const;
  bool HasAlertInBuild() const;
  void HandleShowHintBoxEvent(const ShowHintBoxEventArgs& eventArgs);
  void UpdateGuidelines() const;

  engine::Ref<BlockInformationPanelView> _interactivePanelView;
  engine::Ref<ModulesUiController> _modulesUiController;
  engine::Ref<BaseView> _shelterPanelView;
  engine::Ref<HintBoxController> _hintBoxController;
  engine::Ref<engine::ClipPlayer> _shelterPanelAnimation;  // plays when the player comes home; may be null

  UiStyleGroupConfig<bool> _cursorStyleConfig;  // by whether the panel is shown
  std::vector<FollowGuidelineHelper> _followGuidelineHelper;

  core::UniqueId _currentPanelModuleId;
  const battle::IShelterHudDataProvider* _dataProvider = nullptr;
  UiManager* _uiManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  const meta::ShelterModulesManager* _modulesManager = nullptr;
  const meta::Account* _account = nullptr;
  std::vector<core::UniqueId> _moduleIdsForBuildAlertCheck;
  core::UniqueId _storageModuleId;  // empty if there is none
};

}  // namespace ui
