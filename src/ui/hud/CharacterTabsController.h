#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "items/model/Item.h"
#include "ui/controllers/AbstractController.h"

namespace battle {
class AnalyticManager;
class BattleSession;
class ClientSessionQuestManager;
class IHudDataProvider;
class InputActions;
class SceneManager;
}  // namespace battle
namespace items {
class Equipment;
class IAttributesDataProvider;
}  // namespace items

namespace ui {

class ButtonController;
class CharacterDissectingController;
class CharacterEquipmentController;
class CharacterLootingController;
class CharacterLootingItemsContainerController;
class ControllersCollectionController;
class InteractionTracker;
class ItemActionListManager;
class ItemMessageBoxController;
class NpcMessageController;
class PopupNotificationController;
class QuestGuidelineManager;
class QuestHubController;
class SplitItemController;
class TabBarController;
class UiManager;

// The screens that cover the HUD of a raid: the character's equipment, alone or beside a container or a body that the
// player loots, and the quests. A stun closes them, and some kinds of work don't allow them.
class CharacterTabsController final : public engine::Component, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterTabsController)

  void InjectFrom(engine::Scope& scope) override;

  // Everything has to be valid until Shutdown.
  struct Character {
    battle::BattleSession& Session;
    int32_t PlayerId = -1;
    const battle::IHudDataProvider& DataProvider;
    const battle::ClientSessionQuestManager& QuestManager;
    const InteractionTracker& Tracker;
    std::function<void(bool)> SetHudVisible;
    std::function<void()> FinishAction;  // ends the character's work on the object that the player has looted
  };
  void InitializeFrom(const Character& character);
  void Shutdown();

  bool IsVisible() const;
  // The screens for the player's own things, and for quests. Closes them if they are open.
  void ToggleEquipment();
  void ToggleQuests();
  void ShowQuest(const core::UniqueId& questId);
  // Opens a container or a body. With `autoInspect`, begins to search a container that the player doesn't know.
  void ShowLootingView(items::Item& item, bool autoInspect);
  // For the body that the player loots: shows its parts, which can be cut off, or again the things on it.
  void ShowDissectingView();
  void ShowBodyLootingView();
  // As the player does with the close button, which may be refused.
  void TryClose();
  // Call it once a frame, while no modal screen is open. Returns whether the screens use the keys.
  bool HandleInput(const battle::InputActions& inputActions);
  // Call it regularly, after the tracker's update.
  void Update();

  void OnCreate() override;

 private:
  static constexpr int32_t kCharacterTabIndex = 0;
  static constexpr int32_t kQuestsTabIndex = 1;
  static constexpr uint32_t kActionFinishedTickTolerance = 5;

  void BuildTabs();
  bool IsLooting() const;
  // False while the character does something that its player has to watch.
  bool CanShowScreenView() const;
  bool CanOpenOrTell() const;  // the same, but the player is told why not
  bool IsSearchStarting() const;
  // Whether another player has picked up the container, or put it into something that he carries.
  bool IsCarriedByOther(const items::Item& item) const;
  void TellOfOther() const;
  // `container` has the things of the looted item: the item itself, or one made for a body.
  void ShowContainer(items::Item& item, items::Item& container, bool autoInspect);
  void DissectLootedItem();
  void BeginLooting(AbstractController& screen, items::Item& item);
  void Open(int32_t tabIndex);
  void SelectTab(int32_t index);
  void OnTabSelected(int32_t index);
  void Close();
  void FinishLooting();

  items::Equipment* OwnEquipment() const;
  items::IAttributesDataProvider* Attributes() const;

  engine::Ref<TabBarController> _tabBar;
  engine::Ref<ButtonController> _closeButton;
  engine::Ref<ControllersCollectionController> _characterScreens;
  engine::Ref<CharacterEquipmentController> _equipmentController;
  engine::Ref<CharacterLootingItemsContainerController> _lootingItemsContainerController;
  engine::Ref<CharacterLootingController> _lootingController;
  engine::Ref<CharacterDissectingController> _dissectingController;
  engine::Ref<QuestHubController> _questHubController;
  std::vector<engine::Ref<AbstractController>> _hideAllTabsForControllerInList;  // screens without tabs above them

  UiManager* _uiManager = nullptr;
  ItemActionListManager* _itemActionListManager = nullptr;
  ItemMessageBoxController* _itemMessageBoxController = nullptr;
  SplitItemController* _splitItemController = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  PopupNotificationController* _popupNotificationController = nullptr;
  NpcMessageController* _npcMessageController = nullptr;
  battle::AnalyticManager* _analyticManager = nullptr;
  const battle::SceneManager* _sceneManager = nullptr;

  std::optional<Character> _character;              // absent while there is none
  engine::Ref<AbstractController> _selectedScreen;  // the screen in the character's tab
  items::ItemPtr _lootedItem;                       // null while the player loots nothing
  items::ItemPtr _shownContainer;                   // keeps the container that was made for a body
  uint32_t _lootingFinishedAt = 0;                  // tick
  bool _isSearchRefused = false;
  bool _areTabsBuilt = false;
};

}  // namespace ui
