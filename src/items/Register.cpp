#include "items/Register.h"

#include "core/data/RepositoryList.h"
#include "engine/types/TypeRegistry.h"
#include "items/components/BaseComponent.h"
#include "items/components/ContainerComponents.h"
#include "items/components/StackableComponent.h"
#include "items/components/StatusesComponent.h"
#include "items/containers/ItemSlot.h"
#include "items/model/ItemTemplatesRepository.h"

namespace items {

void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("items");
  r.Add<Item, ItemSlot, ContinuousOperationDto>();
  r.Add<BaseComponent, StackableComponent, StatusesComponent>();
  r.Add<SimpleContainerComponent, SlotItemsContainerComponent, SplittedContainerComponent, ParentResizeComponent,
        NestedItemsComponent, PagedContainerViewComponent>();
}

void RegisterRepositories(core::RepositoryList& repositories) {
  repositories.Add<ItemTemplatesRepository, IItemTemplatesRepository>();
  repositories.Add<ItemStatusDataRepository, IItemStatusDataRepository>();
}

}  // namespace items
