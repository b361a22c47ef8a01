#pragma once

#include <functional>
#include <optional>

#include "core/events/GameEventArgs.h"
#include "items/attributes/AttributeHost.h"
#include "meta/attributes/AccountAttributesDataProvider.h"

namespace core {
class EventManager;
}
namespace items {
class ContainerChangedEventArgs;
}

namespace meta {

// The attributes of this client's account were recalculated.
class AttributesChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AttributesChangedEventArgs)
};

// Keeps the attributes of the client's account up to date while the player is in the shelter.
class LobbyAttributeManager {
 public:
  // All arguments, also those of InitializeFrom, have to outlive the manager.
  LobbyAttributeManager(const items::IAttributeDataRepository& attributeDataRepository,
                        const AttributeModificationsUtils::Repositories& repositories,
                        core::EventManager& eventManager);
  ~LobbyAttributeManager();

  // Call it when all data of the account is loaded.
  void InitializeFrom(const Account& account, items::AttributeModificationSourcePtr shelterModulesSource,
                      std::function<const AccountQuests&()> accountQuests, items::IItemsManager& itemsManager);

  items::IAttributeHost& GetAttributeHost() { return _attributeHost; }
  items::IAttributesDataProvider& GetAttributesDataProvider() { return *_attributesDataProvider; }

 private:
  void OnContainerChanged(const items::ContainerChangedEventArgs& eventArgs);
  void Refresh();

  const AttributeModificationsUtils::Repositories _repositories;
  core::EventManager& _eventManager;
  items::AttributeHost _attributeHost;
  const Account* _account = nullptr;
  std::optional<AccountAttributesDataProvider> _attributesDataProvider;
};

}  // namespace meta
