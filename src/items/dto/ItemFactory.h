#pragma once

#include "items/dto/ItemDto.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemStatusId.h"
#include "items/model/ItemTemplatesRepository.h"

namespace items {

// Makes items from templates and DTOs, and DTOs from items. Errors are logged.
namespace ItemFactory {

// --- Functions that make items. They don't register an item unless they say so, and return null on an error.

ItemPtr CreateInstance(const IItemTemplatesRepository& templates, const core::UniqueId& itemId,
                       const core::UniqueId& templateId);
// Also puts the item into the parent that the DTO names.
ItemPtr CreateInstance(const IItemTemplatesRepository& templates, IItemsManager& itemsManager, const ItemDto& dto);
// Updates the manager's item with the DTO's id if there is one.
ItemPtr CreateOrUpdateInstance(const IItemTemplatesRepository& templates, IItemsManager& itemsManager,
                               const ItemDto& dto);
// Makes the item with its content. The content is always registered.
ItemPtr CreateOrUpdateInstance(IItemsManager& itemsManager, const ItemWithContainerDto& dto, bool registration);

// Gives the item the state and the place of the DTO. False when the item can't be put there. Then an authoritative
// manager puts the item back; on clients it is left without parent, because the server's parent may be unknown there.
bool ApplyDto(IItemsManager& itemsManager, Item& item, const ItemDto& dto);
bool ApplyDtoWithContainer(IItemsManager& itemsManager, Item& item, const ItemWithContainerDto& dto);
// Applies the state, but not the place.
void ApplyDtoWithoutRegistration(Item& item, const ItemDto& dto);

// --- Functions that make DTOs. With a status provider, inspection and statuses are as its player knows them.

ItemDto CreateDtoFrom(const Item& item, const IItemStatusProvider* itemStatusProvider = nullptr);
ItemWithContainerDto CreateDtoWithContainerFrom(const Item& item);

}  // namespace ItemFactory

// The same functions for the content of a container.
namespace ItemsContainerFactory {

ItemsContainerDto CreateDtoFrom(const IItemsContainer& container,
                                const IItemStatusProvider* itemStatusProvider = nullptr);
// Leaves out the content of the containers inside.
ItemsContainerDto CreateTopLevelOnlyDtoFrom(const IItemsContainer& container,
                                            const IItemStatusProvider* itemStatusProvider = nullptr);
// Replaces the content. Containers inside keep their content unless the DTO lists items for them.
void ApplyChanges(IItemsManager& itemsManager, IItemsContainer& target, const ItemsContainerDto& dto);

}  // namespace ItemsContainerFactory
}  // namespace items
