#pragma once

#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "battle/raid/hud/IHudDataProvider.h"
#include "engine/locale/LocalizedString.h"
#include "items/components/RepairComponents.h"
#include "items/spawn/ItemPresets.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/style/UiStyleConfig.h"
#include "ui/hud/InGameUiEvents.h"
#include "ui/hud/InteractiveObjectActionsListView.h"

namespace battle {
class IPhotoStudio;
class IUiManager;
class InputManager;
}  // namespace battle
namespace core {
class EventManager;
}
namespace engine {
class CanvasGroup;
}
namespace items {
class IItemsManager;
class PlaceItemInteractionComponent;
}  // namespace items
namespace meta {
class IAlertNotificationManager;
class IPriceManager;
}  // namespace meta

namespace ui {

class ColorButtonStylePresetAsset;
class IItemsInteractionManager;
class IUiItemsManager;
class InteractiveObjectPointerController;
class NpcMessageController;
class FingerHintManager;
class QuestGuidelineManager;

struct SpriteConfiguration {
  ENGINE_RECORD(SpriteConfiguration)
  std::string AtlasName;
  std::string SpriteName;
};

enum class ActionButtonState : int32_t { Normal = 0, Disabled = 1, Locked = 2 };
void Describe(engine::TypeBuilder<ActionButtonState>& t);

// Offers what the player can do with the object in view. A button that can't be used stays there, and tells why when it
// is pressed. The list is only made anew when something has changed.
class InteractiveObjectActionsListController final : public GenericController<InteractiveObjectActionsListView> {
 public:
  ENGINE_TYPE(InteractiveObjectActionsListController)
  // Gets the action's index, and the player at whom it is aimed; -1 for nobody.
  using ActionCallback = std::function<void(int32_t action, int32_t targetPlayerId)>;

  void InjectFrom(engine::Scope& scope) override;

  // The arguments have to be valid until Shutdown.
  void InitializeFrom(items::Equipment* equipment, battle::IHudDataProvider& dataProvider,
                      std::function<void(const InGameUiEventArgs&)> onUiEvent);
  void Shutdown();

  // Call it once a frame. Returns whether the list is shown. While the character is busy, all actions are disabled.
  bool TryShowInteractiveActionView(const ActionCallback& onActionCallback, bool isDisabled);
  void Cancel();
  // Clicks one of the buttons, in the order in which they were made. Does nothing for a missing one.
  void InvokeAction(size_t index);
  bool IsInputBlock() const { return View().IsInputBlock(); }
  bool IsDimmed() const { return _isDimmed; }  // while the player aims or fights
  bool IsDynamicPointerAnchorEnabled() const;  // the pointer follows a point of the world
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

 private:
  struct ActionButtonInfo {
    bool Interactable = true;
    std::function<void()> OverrideCallback;  // called in place of the action
    engine::LocalizedString Name;            // empty: that of the action type
    SpriteConfiguration Icon;
    items::InteractiveActionType ActionType = items::InteractiveActionType::Undefined;
    bool IsSecondaryAction = false;
    bool IsSpecialAction = false;
  };
  struct ItemState {
    core::UniqueId ItemId;
    bool ProcessInProgress = false;
    bool IsDoorLocked = false;
    bool CanUnlockDoor = false;
    bool HasName = false;  // a body has one until somebody takes its chip

    friend bool operator==(const ItemState&, const ItemState&) = default;
  };

  bool IsLookingAtObject(bool& isChanged);
  ItemState GetItemState() const;
  void OnItemChanged(const core::UniqueId& itemId);
  void Hide();

  // These describe the object and store its buttons. They return false when there is nothing to show.
  bool SetupView();
  void SetupPointer() const;
  void SetCharacter(const core::UniqueId& characterItemId);
  void SetDoor(const battle::HudDoorInfo& door);
  void TellOfMissingKey(const items::Item* key);  // the key may be unknown
  void SetCrafting(const battle::ProcessInteractionInfo& info);
  void SetPlaceItems(const battle::HudPlaceItemsInfo& info);
  bool SetInteractiveItem(const core::UniqueId& itemId);
  bool SetRunningProcess(const items::Item& item) const;
  void SetContainer(items::Item& item);
  void AddSwapButtons(items::Item& item);
  void AddInteractButton(items::Item& item);
  void AddDissectButton(const items::Item& item);
  bool HasDisk() const;  // for the angle grinder
  void AddDissectVictimButton(const items::Item& character);
  void AddPickupButton(items::Item& item);
  void AddButton(int32_t index, ActionButtonInfo info);

  void CreateActionButtons();
  void CreateActionButton(int32_t index, const ActionButtonInfo& info);
  void SetKeyHint(const ButtonController& button, size_t index) const;
  void ClearButtons();
  void OnActionClick(int32_t index);
  void TryShowPopupMessage(const engine::LocalizedString& message);
  engine::LocalizedString NameOfTemplate(const core::UniqueId& templateId) const;
  // The item that the object takes, as a picture for the player. Null when any item of a kind will do.
  items::ItemPtr GetItemToPlace(const items::PlaceItemInteractionComponent& place) const;
  items::ItemPtr GetOnlyItem(const items::IItemsFilter* filter) const;  // null for filters that let several kinds pass

  engine::Ref<InteractiveObjectPointerController> _objectPointerController;
  engine::Ref<engine::CanvasGroup> _group;
  float _popupMessageDuration = 2;  // seconds
  UiStyleConfig<ActionButtonState, ColorButtonStylePresetAsset> _interactionButtonStyle;
  engine::LocalizedString _characterName;  // with {character-name}
  engine::LocalizedString _unknownObjectName;
  engine::LocalizedString _unknownCharacterName;
  engine::LocalizedString _noSpacePopupMessage;
  engine::LocalizedString _noKeyPopupMessage;  // with {item-name} and {item-short-name}
  engine::LocalizedString _doorIsLockedLabel;
  engine::LocalizedString _disableMessage;
  engine::LocalizedString _dontHaveRequiredItemMessage;
  SpriteConfiguration _actionDefault;
  SpriteConfiguration _actionInspect;
  SpriteConfiguration _actionOpen;
  SpriteConfiguration _actionPlace;
  SpriteConfiguration _actionLoot;
  SpriteConfiguration _actionDissect;
  SpriteConfiguration _actionDissectVictim;
  SpriteConfiguration _actionUnlock;
  SpriteConfiguration _actionPush;
  SpriteConfiguration _actionClimb;
  SpriteConfiguration _actionPickUp;
  SpriteConfiguration _actionSwap;
  SpriteConfiguration _actionSwapFirst;
  SpriteConfiguration _actionSwapSecond;
  SpriteConfiguration _actionStartCraft;

  battle::IPhotoStudio* _photoStudioManager = nullptr;
  battle::IUiManager* _uiManager = nullptr;
  const items::IItemPresetDataRepository* _presetDataRepository = nullptr;
  const items::IItemTemplatesRepository* _itemTemplatesRepository = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  IUiItemsManager* _uiItemsManager = nullptr;
  const IItemsInteractionManager* _interactionManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  FingerHintManager* _fingerHintManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  NpcMessageController* _npcMessageController = nullptr;
  meta::IPriceManager* _priceManager = nullptr;
  const battle::InputManager* _input = nullptr;

  items::Equipment* _equipment = nullptr;
  battle::IHudDataProvider* _dataProvider = nullptr;  // null without a character
  std::function<void(const InGameUiEventArgs&)> _onUiEvent;
  ActionCallback _onActionCallback;
  std::map<int32_t, ActionButtonInfo> _actionButtonInfos;  // by the action's index
  std::vector<std::pair<engine::Ref<ButtonController>, std::function<void()>>> _boundActions;
  std::vector<int32_t> _possibleInteractionActions;
  engine::Entity _lookAtEntity;
  int32_t _targetPlayerId = -1;
  ItemState _lastItemState;
  bool _isDisabled = false;
  bool _isDimmed = false;
  uint32_t _lastPopupMessage = 0;    // the hash of its text
  double _nextPopupMessageTime = 0;  // in seconds since the scene was loaded
};

}  // namespace ui
