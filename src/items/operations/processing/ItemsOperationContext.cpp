/*
 * Sets up what an operation works with, and replaces two missing services by null objects, so that
 * operations can call them without a check. Other services stay as they were passed, even when
 * null.
 */
#include "items/operations/processing/ItemsOperationContext.h"

#include <utility>

#include "items/account/ILeaderboardManager.h"
#include "items/equipment/IMetaEquipmentManager.h"

namespace items {

ItemsOperationContext::ItemsOperationContext(IDataProvider& dataProvider, IItemsManager& itemsManager,
                                             core::IOperationSender& operationSender,
                                             core::IEventPublisher& eventPublisher, Services services)
    : _dataProvider(dataProvider),
      _itemsManager(itemsManager),
      _operationSender(operationSender),
      _eventPublisher(eventPublisher),
      _services(std::move(services)) {
  // Checks the member, since the parameter has already been moved from.
  if (!_services.LeaderboardManager) _services.LeaderboardManager = &ILeaderboardManager::Null();
  if (!_services.MetaEquipmentManager) _services.MetaEquipmentManager = &IMetaEquipmentManager::Null();
}

}  // namespace items
