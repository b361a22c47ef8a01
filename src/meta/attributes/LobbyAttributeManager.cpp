/*
 * Recalculates the attribute modifiers of an account whenever something changes that they may
 * depend on: a container or stack in the equipment, a skill level, a shelter module or a quest.
 * InitializeFrom has to run first; it sets the account, builds the provider and then subscribes.
 * The handlers end in Refresh, which lets the provider do the calculation and then tells listeners
 * about it.
 */
#include "meta/attributes/LobbyAttributeManager.h"

#include "core/events/EventManager.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "meta/account/Account.h"
#include "meta/account/AccountEvents.h"
#include "meta/quests/QuestEvents.h"
#include "meta/shelter/ShelterEvents.h"

namespace meta {

void AttributesChangedEventArgs::Describe(engine::TypeBuilder<AttributesChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

LobbyAttributeManager::LobbyAttributeManager(const items::IAttributeDataRepository& attributeDataRepository,
                                             const AttributeModificationsUtils::Repositories& repositories,
                                             core::EventManager& eventManager)
    : _repositories(repositories), _eventManager(eventManager), _attributeHost(attributeDataRepository) {}

LobbyAttributeManager::~LobbyAttributeManager() {
  // The handlers capture `this`, so they have to be gone before the members are destroyed. The key
  // is the one that the Subscribe calls passed.
  _eventManager.UnsubscribeByKey(this);
}

void LobbyAttributeManager::InitializeFrom(const Account& account,
                                           items::AttributeModificationSourcePtr shelterModulesSource,
                                           std::function<const AccountQuests&()> accountQuests,
                                           items::IItemsManager& itemsManager) {
  _account = &account;
  // Built before the subscriptions, because Refresh dereferences the optional without a check.
  _attributesDataProvider.emplace(itemsManager, _repositories, _attributeHost, account, std::move(shelterModulesSource),
                                  std::move(accountQuests));
  _eventManager.Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& eventArgs) { OnContainerChanged(eventArgs); }, this);
  _eventManager.Subscribe<items::ItemChangedEventArgs>(  // a stack that grows or shrinks where it lies
      [this](const auto& eventArgs) { OnContainerChanged(items::ContainerChangedEventArgs(eventArgs.ItemId)); }, this);
  const auto refresh = [this](const auto&) { Refresh(); };
  _eventManager.Subscribe<SkillLevelChangedEventArgs>(refresh, this);
  _eventManager.Subscribe<ShelterModuleChangedEventArgs>(refresh, this);
  _eventManager.Subscribe<QuestInfoChangedEventArgs>(refresh, this);
}

void LobbyAttributeManager::OnContainerChanged(const items::ContainerChangedEventArgs& eventArgs) {
  const items::Equipment* equipment = _account->GetEquipment();
  if (!equipment) return;
  const core::UniqueId& containerId = eventArgs.ContainerItemId;
  // A change matters if it is in the equipment itself or in something that lies inside it.
  if (equipment->Id() == containerId || equipment->ContainsItem(containerId)) Refresh();
}

void LobbyAttributeManager::Refresh() {
  _attributesDataProvider->RefreshAttributes();
  _eventManager.Publish(AttributesChangedEventArgs());
}

}  // namespace meta
