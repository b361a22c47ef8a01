/*
 * Answers refresh requests for containers and equipment with just the parts the asking player
 * doesn't have yet. Item events raise a counter for each container id, and a second map holds, for
 * each player, the counter as it stood when that player was last told. A request compares the two,
 * adds a DTO where they differ and copies the counter over. When a player becomes ready for battle
 * their map is dropped, so the next request brings everything again.
 */
#include "battle/rules/items/ContainerVersionManager.h"

#include "battle/rules/session/BattleSession.h"
#include "core/events/EventManager.h"
#include "core/wire/OperationProcessor.h"
#include "items/components/WeaponComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/model/ItemUtils.h"
#include "meta/session/SessionEvents.h"

namespace battle {

using core::UniqueId;
using items::Item;

// The handlers subscribed in Start capture this, so they have to go before the object does. The
// same pointer is their key, and one call removes them all.
ContainerVersionManager::~ContainerVersionManager() {
  _eventManager.UnsubscribeByKey(this);
  _operationProcessor.UnregisterOperationHandler<RefreshItemsContainerRequest>(*this);
}

void ContainerVersionManager::Start() {
  _operationProcessor.RegisterOperationHandler<RefreshItemsContainerRequest>(*this);
  _eventManager.Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& eventArgs) { HandleContainerChanged(eventArgs.ContainerItemId); }, this);
  _eventManager.Subscribe<items::ItemChangedEventArgs>(
      [this](const auto& eventArgs) { HandleItemChanged(eventArgs.ItemId); }, this);
  // A player who connects again may have lost what this server sent before.
  _eventManager.Subscribe<meta::ReadyForBattleEventArgs>(
      [this](const meta::ReadyForBattleEventArgs& eventArgs) { _playerContainersVersion.erase(eventArgs.PlayerId); },
      this);
  // After an inspection the container counts as told at its present version, so the next refresh
  // leaves it out unless it changes again.
  _eventManager.Subscribe<items::ItemInspectedEventArgs>(
      [this](const items::ItemInspectedEventArgs& eventArgs) {
        const Item* item = _battleSession.ItemsManager().Find(eventArgs.ItemId);
        if (eventArgs.PlayerId && item && item->IsContainer())
          UpdatePlayerContainerVersion(*eventArgs.PlayerId, eventArgs.ItemId);
      },
      this);
}

// --- Container versions

void ContainerVersionManager::HandleContainerChanged(const UniqueId& containerId) {
  // Counted before the lookup, so an id for which no item is found gets a new version too. The
  // first change makes it 1.
  ++_containersVersion[containerId];
  Item* item = _battleSession.ItemsManager().Find(containerId);
  if (!item) return;
  // The change may be deep inside, in a module on another module, but others see the whole weapon,
  // so the outermost item decides.
  const Item& root = items::ItemUtils::GetRoot(*item);
  if (!dynamic_cast<const items::SlotItemsContainer*>(root.Container()) ||
      !root.GetComponent<items::IWeaponComponent>())
    return;
  // A changed module changes how the weapon looks to other players, so they get the equipment again.
  items::Equipment* equipment = _battleSession.FindEquipmentContainingItem(root.Id());
  if (equipment && equipment->IsEquipped(root)) equipment->ReworkMeUpdateEquipmentVersion();
}

// Raises the version of whatever holds the item directly: its parent, or the equipment when it has
// no parent. Containers further out keep theirs, which is enough because GatherContainerDtos
// compares each container inside by itself.
void ContainerVersionManager::HandleItemChanged(const UniqueId& itemId) {
  const Item* item = _battleSession.ItemsManager().Find(itemId);
  if (!item) return;
  if (item->HasParent())
    ++_containersVersion[item->Parent()->Id()];
  else if (const items::Equipment* equipment = _battleSession.FindEquipmentContainingItem(itemId))
    ++_containersVersion[equipment->Id()];
}

bool ContainerVersionManager::IsContainerChanged(int32_t playerId, const UniqueId& containerId) {
  const ContainersVersion& told = _playerContainersVersion[playerId];
  const auto version = told.find(containerId);
  // A missing entry differs from version 0: a container that never changed is still sent once, and
  // after that 0 equals 0 and it is left out. With a version of 2 and a player told 1, it is sent
  // again.
  return version == told.end() || version->second != _containersVersion[containerId];
}

void ContainerVersionManager::UpdatePlayerContainerVersion(int32_t playerId, const UniqueId& containerId) {
  _playerContainersVersion[playerId][containerId] = _containersVersion[containerId];
}

// --- Answers to refresh requests

void ContainerVersionManager::HandleOperation(const RefreshItemsContainerRequest& request,
                                              const core::ConnectionIdPtr& sender) {
  const std::optional<int32_t> playerId = _battleSession.FindPlayerIdByConnectionId(sender);
  if (!playerId) return;
  RefreshItemsContainerResponse response;
  // The id may belong to an item or to equipment. The first attempt leaves the response untouched
  // when it fails, so the second can fill the same one. If both fail, no answer goes out.
  if (TryRefreshItemsContainer(request.ContainerId, *playerId, response) ||
      TryRefreshEquipment(request.ContainerId, *playerId, response))
    _operationProcessor.Send(response, sender);
}

bool ContainerVersionManager::TryRefreshItemsContainer(const UniqueId& containerId, int32_t playerId,
                                                       RefreshItemsContainerResponse& response) {
  const Item* item = _battleSession.ItemsManager().Find(containerId);
  // A container inside another is refused here, since it comes along with the outermost one.
  if (!item || item->HasParent() || !item->IsContainer() ||
      !items::ItemUtils::IsInspected(*item, _battleSession.GetItemStatusProvider(playerId)))
    return false;
  // The list is created even if nothing has changed, and an empty one is sent then.
  GatherContainerDtos(*item, playerId, response.ItemsContainerData.emplace());
  return true;
}

bool ContainerVersionManager::TryRefreshEquipment(const UniqueId& equipmentId, int32_t playerId,
                                                  RefreshItemsContainerResponse& response) {
  const items::Equipment* equipment = _battleSession.FindEquipment(equipmentId);
  if (!equipment) return false;
  const items::IItemStatusProvider* statuses = _battleSession.GetItemStatusProvider(playerId);
  // Equipment without a player gives an empty optional, which equals no id, so it is seen with the
  // access for others.
  const auto access = _battleSession.FindPlayerIdByEquipment(*equipment) == playerId ? items::ItemSlotAccess::ForOwner
                                                                                     : items::ItemSlotAccess::ForOthers;
  // The slots have a version apart from those of the containers worn in them. A change inside a
  // backpack sends the backpack again but leaves EquipmentData unset.
  if (IsContainerChanged(playerId, equipmentId)) {
    response.EquipmentData = items::EquipmentFactory::CreateSlotsOnlyDataDtoFrom(*equipment, access, statuses);
    UpdatePlayerContainerVersion(playerId, equipmentId);
  }
  auto& containers = response.ItemsContainerData.emplace();
  for (const auto& [slotIndex, item] : equipment->GetEquippedItems())
    if (equipment->IsSlotSendable(slotIndex, access) && item.IsContainer() && item.IsInspectable() &&
        items::ItemUtils::IsInspected(item, statuses))
      GatherContainerDtos(item, playerId, containers);
  return true;
}

void ContainerVersionManager::GatherContainerDtos(const Item& container, int32_t playerId,
                                                  std::vector<items::ItemsContainerDto>& containers) {
  GatherChangedContainer(container, playerId, containers);
  const items::IItemStatusProvider* statuses = _battleSession.GetItemStatusProvider(playerId);
  // A DTO holds one level only, so containers inside become entries of their own. If a pouch
  // changed and the backpack around it didn't, the list gets just the pouch.
  for (const Item& inside : container.Container()->GetItems(true))
    if (inside.IsContainer() && items::ItemUtils::IsInspected(inside, statuses))
      GatherChangedContainer(inside, playerId, containers);
}

void ContainerVersionManager::GatherChangedContainer(const Item& container, int32_t playerId,
                                                     std::vector<items::ItemsContainerDto>& containers) {
  if (!IsContainerChanged(playerId, container.Id())) return;
  containers.push_back(items::ItemsContainerFactory::CreateTopLevelOnlyDtoFrom(
      *container.Container(), _battleSession.GetItemStatusProvider(playerId)));
  // Marked as told before the response is sent. Whoever gathers must therefore send the result, or
  // the player misses this change until the next one.
  UpdatePlayerContainerVersion(playerId, container.Id());
}

}  // namespace battle
