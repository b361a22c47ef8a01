#include "items/Register.h"

#include "core/data/RepositoryList.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/types/TypeRegistry.h"
#include "items/account/AccountComponent.h"
#include "items/components/BaseComponent.h"
#include "items/components/ContainerComponents.h"
#include "items/components/SessionInfoComponent.h"
#include "items/components/StackableComponent.h"
#include "items/components/StatusesComponent.h"
#include "items/containers/ItemSlot.h"
#include "items/damage/BodyPartState.h"
#include "items/data/GameplayConstantsData.h"
#include "items/data/UnclassifiedGameParametersData.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/events/ItemEvents.h"
#include "items/filters/CountFilter.h"
#include "items/filters/FilterGroups.h"
#include "items/filters/ItemComponentFilter.h"
#include "items/model/ItemTemplatesRepository.h"
#include "items/model/ProcessData.h"
#include "items/operations/ContinuousOperationMessages.h"
#include "items/operations/ItemOperationResponses.h"
#include "items/scripting/ItemsFilterProperty.h"

namespace items {

void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("items");
  r.Add<Item, ItemSlot, ContinuousOperationDto, BodyPartState, ProcessData>();
  r.Add<BaseComponent, StackableComponent, StatusesComponent>();
  r.Add<SimpleContainerComponent, SlotItemsContainerComponent, SplittedContainerComponent, ParentResizeComponent,
        NestedItemsComponent, PagedContainerViewComponent>();
  r.Add<AccountComponent, DefaultAccountCounters, PermanentAccountCounters, SessionInfoComponent>();
  r.Add<ItemsFilterGroup, ItemListFilterGroup, TrueFilter, CountFilter>();
  r.Add<ItemComponentFilter, ItemsFilterProperty>();
  r.Add<DissectBodyEventArgs, DissectItemEventArgs>();
  r.Add<SuccessItemOperationResponse, FailedItemOperationResponse, SuccessfullyStartedContinuousItemOperationResponse,
        CancelContinuousItemOperationRequest>();
  r.Add<StringRewardText, EmptyRewardText, LocalizedReferenceRewardText, NpcReferenceRewardText>();
  engine::AddMsgPackRoot(IRewardText::StaticType());
}

void RegisterRepositories(core::RepositoryList& repositories) {
  repositories.Add<ItemTemplatesRepository, IItemTemplatesRepository>();
  repositories.Add<ItemStatusDataRepository, IItemStatusDataRepository>();
  repositories.Add<GameplayConstantsDataRepository, IGameplayConstantsDataRepository>();
  repositories.Add<UnclassifiedGameParametersDataRepository, IUnclassifiedGameParametersDataRepository>();
  repositories.Add<EquipmentSettingsRepository, IEquipmentSettingsRepository>();
  repositories.Add<DefaultEquipmentDataRepository, IDefaultEquipmentDataRepository>();
  repositories.Add<StartEquipmentDataRepository, IStartEquipmentDataRepository>();
  repositories.Add<OfflineEquipmentDataRepository, IOfflineEquipmentDataRepository>();
  repositories.Add<TutorialEquipmentDataRepository, ITutorialEquipmentDataRepository>();
  repositories.Add<DemoEquipmentDataRepository, IDemoEquipmentDataRepository>();
  repositories.Add<DefaultInventoryDataRepository, IDefaultInventoryDataRepository>();
  repositories.Add<OfflineInventoryDataRepository, IOfflineInventoryDataRepository>();
  repositories.Add<DemoInventoryDataRepository, IDemoInventoryDataRepository>();
}

}  // namespace items
