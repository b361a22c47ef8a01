#pragma once

#include "items/dto/ItemDto.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemStatusId.h"
#include "items/model/ItemTemplatesRepository.h"

namespace items {

// Makes items of templates and DTOs, and DTOs of items. What goes wrong is logged.
namespace ItemFactory {

// --- Items, registered nowhere unless it says so. Null when they can't be made.

ItemPtr CreateInstance(const IItemTemplatesRepository& templates, const core::UniqueId& itemId,
                       const core::UniqueId& templateId);
// Also puts it where the DTO says.
ItemPtr CreateInstance(const IItemTemplatesRepository& templates, IItemsManager& itemsManager, const ItemDto& dto);
// Changes the manager's item of that id if there is one.
ItemPtr CreateOrUpdateInstance(const IItemTemplatesRepository& templates, IItemsManager& itemsManager,
                               const ItemDto& dto);
// With its contents, which are registered in any case.
ItemPtr CreateOrUpdateInstance(IItemsManager& itemsManager, const ItemWithContainerDto& dto, bool registration);

// Gives the item the state and the place of the DTO. False when the place won't have it. Then an authoritative manager
// has it back where it was; elsewhere it is left without parent: the server has moved it to where this side can't look.
bool ApplyDto(IItemsManager& itemsManager, Item& item, const ItemDto& dto);
bool ApplyDtoWithContainer(IItemsManager& itemsManager, Item& item, const ItemWithContainerDto& dto);
// The state alone.
void ApplyDtoWithoutRegistration(Item& item, const ItemDto& dto);

// --- DTOs. With a status provider, inspection and statuses are what it knows of the item.

ItemDto CreateDtoFrom(const Item& item, const IItemStatusProvider* itemStatusProvider = nullptr);
ItemWithContainerDto CreateDtoWithContainerFrom(const Item& item);

}  // namespace ItemFactory

// The same for what is inside a container.
namespace ItemsContainerFactory {

ItemsContainerDto CreateDtoFrom(const IItemsContainer& container,
                                const IItemStatusProvider* itemStatusProvider = nullptr);
// Without what lies in containers inside.
ItemsContainerDto CreateTopLevelOnlyDtoFrom(const IItemsContainer& container,
                                            const IItemStatusProvider* itemStatusProvider = nullptr);
// Replaces the contents. Containers inside keep theirs unless the DTO lists some.
void ApplyChanges(IItemsManager& itemsManager, IItemsContainer& target, const ItemsContainerDto& dto);

}  // namespace ItemsContainerFactory
}  // namespace items
