/*
 * Enters the types of the items library in the type registry, and its settings in the manager of
 * config variables. RegisterTypes names the module, then adds the types in groups by subject, and
 * hands the same registry to the functions that enter operations and named id assets. Two
 * interfaces of rewards are also made roots for MsgPack. Nothing here checks the lists for
 * completeness: a type that is left out still compiles, so each new one has to be added by hand.
 */
#include "items/Register.h"

#include "engine/serial/MsgPackRecord.h"
#include "engine/types/TypeRegistry.h"
#include "items/account/AccountComponent.h"
#include "items/account/LeaderboardAccountCounters.h"
#include "items/attributes/AttributeModificationSources.h"
#include "items/components/AccessComponents.h"
#include "items/components/AttributeComponents.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/BodyComponents.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/CharacterComponent.h"
#include "items/components/ConditionComponent.h"
#include "items/components/ContainerComponents.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/DissectableComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/components/EnvironmentalConditionComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/components/LockComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/OriginComponents.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/components/RepairComponents.h"
#include "items/components/SessionInfoComponent.h"
#include "items/components/ShelterComponents.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/components/StackableComponent.h"
#include "items/components/UsageComponents.h"
#include "items/components/ZoneComponents.h"
#include "items/containers/ItemSlot.h"
#include "items/damage/DamageComponents.h"
#include "items/data/LetterDescription.h"
#include "items/data/NamedIdsAssets.h"
#include "items/data/RewardData.h"
#include "items/events/ItemEvents.h"
#include "items/filters/AccountFilters.h"
#include "items/filters/AttributeFilters.h"
#include "items/filters/CountFilter.h"
#include "items/filters/FilterGroups.h"
#include "items/filters/ItemComponentFilter.h"
#include "items/filters/ItemPlaceFilters.h"
#include "items/filters/ItemStateFilters.h"
#include "items/filters/ItemValueFilters.h"
#include "items/filters/WeaponFilters.h"
#include "items/interactions/DissectOperations.h"
#include "items/interactions/DissectResults.h"
#include "items/interactions/InteractionComponents.h"
#include "items/mailbox/ItemsReward.h"
#include "items/model/BaseComponent.h"
#include "items/model/BodyPartState.h"
#include "items/model/ProcessData.h"
#include "items/model/StatusesComponent.h"
#include "items/operations/Register.h"
#include "items/operations/moving/PickupPredictedItemOperation.h"
#include "items/operations/processing/OperationRules.h"
#include "items/scripting/ItemsFilterProperty.h"
#include "items/spawn/BodyPartComponentModificator.h"
#include "items/spawn/ItemAtSpawnPointProperty.h"
#include "items/spawn/LootGenerators.h"
#include "items/spawn/SpawnItemResult.h"

namespace items {

void RegisterTypes(engine::TypeRegistry& r) {
  // Names the module before the first type is added; keep it ahead of all the lists.
  r.Module("items");
  r.Add<Item, ItemSlot, ContinuousOperationDto, BodyPartState, ProcessData>();
  r.Add<BaseComponent, StackableComponent, StatusesComponent>();
  r.Add<SimpleContainerComponent, SlotItemsContainerComponent, SplittedContainerComponent, ParentResizeComponent,
        NestedItemsComponent, PagedContainerViewComponent>();
  r.Add<TagComponent, CategoryComponent, RarityComponent, InfoComponent, EditorDataComponent, VisualComponent,
        MaterialOverrideComponent, HighlightedObjectOverride, NetworkPrototypeComponent, VisualStateComponent>();
  r.Add<BasePriceComponent, InsurancePriceComponent, CurrencyComponent, ExperienceComponent, CommodityComponent,
        FleaMarketCategory>();
  r.Add<UsableItemComponent, InspectTimeOverride, SupportWeaponReloadComponent, ThrowableComponent, FuelComponent,
        PhantomItemComponent, NotWipeableComponent, IsPickableComponent>();
  r.Add<FirearmComponent, MeleeWeaponComponent, ProjectileComponent, WeaponModuleComponent, SightComponent,
        SilencerComponent, FirearmTacticalHandleComponent>();
  // The data type nested in the component has an entry of its own. Naming it needs the full
  // definition of MagazineComponent, so a forward declaration in place of the include wouldn't
  // compile.
  r.Add<MagazineComponent, MagazineComponent::CartridgesCompressedDataDto, CartridgeComponent>();
  r.Add<ConditionComponent, DurabilityComponent, ConditionRestoreKitComponent, RepairKitComponent, ToolItemComponent,
        AngleGrinderDiskComponent, ShootOffComponent>();
  // Here too, the nested CompressedData is listed apart from its component.
  // SessionEntranceRestrictionComponent has a filter with a similar name, which is added with the
  // filters further down.
  r.Add<LockComponent, KeyComponent, InteractionRequirementsComponent, UnlockRequirementsComponent,
        SessionEntranceRestrictionComponent, AuthenticatorChipComponent, AuthenticatorChipComponent::CompressedData,
        ShopTemplateComponent>();
  r.Add<InteractableComponent, InteractionResultComponent, PlaceItemInteractionComponent, DissectableComponent>();
  // The results of dissecting stand together with two operations. Operations are thus entered in
  // two places: in this list, and through RegisterOperations below.
  r.Add<BreakLockDissectResult, DismemberBodyDissectResult, UnlockEquipmentDissectResult, SpawnItemsDissectResult,
        DissectBodyOperation, UnlockEquipmentOperation>();
  r.Add<ExitZoneComponent, CharacterComponent, EquipmentComponent, BodyPartComponent, ArmorComponent,
        EquipmentSlotModifierComponent, BodyPartTunerComponent, AttributeModifierComponent,
        AttributeCollectionComponent, AttributeHostComponent>();
  // StoredResourceCompressedDataDto belongs to ShelterModuleComponent alone; other components have
  // nested data types of their own, listed beside them.
  r.Add<ShelterComponent, ShelterModuleComponent, ShelterModuleComponent::StoredResourceCompressedDataDto,
        PowerGeneratorComponent, InventoryPagesComponent, RecipeCrafterMarkerComponent, RecipeRecycleMarkerComponent,
        RecyclerComponent, WeaponsWorkbenchComponent>();
  r.Add<TriggerZoneComponent, LocationComponent, EnvironmentalConditionComponent, DamageZoneComponent,
        SelfInflictDamageComponent>();
  r.Add<ItemAtSpawnPointProperty, ListItemAtSpawnPointProperty>();
  // Holds the modifiers as well as the sources that they come from. The component and the filter
  // for modifiers are separate types in other lists.
  r.Add<AttributeAbsoluteModifier, AttributeRelativeModifier, AttributeOverwriteModifier, AttributeSwitchModifier,
        AttributeModificationsSource, AttributeDynamicModificationsSource, BodyPartAttributeModificationsSource>();
  // CompressedProcess is a third case of a nested type with its own entry. Whoever adds such a
  // type to a component has to extend the list too, as the component's name doesn't include it.
  r.Add<ProcessOwnerComponent, ProcessOwnerComponent::CompressedProcess>();
  r.Add<TrackingComponent, FromSpawnPointComponent>();
  r.Add<ItemByTemplateId, ItemByCriteria, ItemByItemPresetId, ItemByRandomPreset, ItemsByLeveledPreset, ItemsByList,
        ItemByContainer, NullItem, BodyPartComponentModificator>();
  r.Add<SpawnItemResult, ItemProcessDescription>();
  r.Add<AccountComponent, DefaultAccountCounters, PermanentAccountCounters, LeaderboardAccountCounters,
        SessionInfoComponent>();
  // The filters are spread over several calls: groups and general ones here, then those for an
  // item's kind, its state, its place, and finally attributes, accounts and sessions. The split is
  // only for reading; each call adds to the same registry.
  r.Add<ItemsFilterGroup, ItemListFilterGroup, TrueFilter, CountFilter>();
  r.Add<ItemCategoryFilter, ItemSubCategoryFilter, ItemTagFilter, ItemTemplateIdFilter, ItemComponentFilter,
        BodyPartIdFilter, ItemCaliberFilter, ItemWeaponTypeFilter>();
  r.Add<ItemSelfStatusesFilter, ItemCompositeStatusesFilter, ItemMintFilter, ItemConditionFilter, DurabilityFilter,
        BodyPartStatusFilter, AmmoInMagazineFilter, FirearmRequiredPartsEquippedFilter>();
  r.Add<ItemPositionFilter, ParentFilter, ItemContainsFilter, ItemFromSpawnPointFilter>();
  r.Add<AttributeFilter, AttributeModifierFilter, AccountLevelFilter, AccountCountersFilter, SessionNumberFilter,
        SessionSurvivedCountFilter, PlayersCountFilter, DateTimeFilter, SessionEntranceRestrictionFilter>();
  r.Add<ItemsFilterProperty>();
  r.Add<DissectBodyEventArgs, DissectItemEventArgs>();
  // Passes the registry on, so that the list of operations can grow without a change here.
  RegisterOperations(r);
  r.Add<StringRewardText, EmptyRewardText, LocalizedReferenceRewardText, NpcReferenceRewardText>();
  // The root is the interface, while the list above holds the concrete texts. A new kind of text
  // goes into that list; this call names none of them.
  engine::AddMsgPackRoot(IRewardText::StaticType());
  r.Add<ItemsRewardData, ExperiencePointsRewardData, CounterRewardData, InventoryPagesRewardData,
        SafeStashRewardData>();
  // The same pattern as for the texts: the concrete reward data is added first, then its interface
  // becomes a root.
  engine::AddMsgPackRoot(IRewardData::StaticType());
  // ItemsReward is a different type from ItemsRewardData in the list before, so both need their
  // entry. The origins tell apart where items came from, such as a quest, a purchase or the
  // market.
  r.Add<ItemsReward, QuestCompleteRewardOrigin, QuestItemsOrigin, GlobalMapMissionRewardOrigin, PurchaseItemsOrigin,
        MarketOrigin>();
  RegisterNamedIdsAssets(r);
}

// Separate from RegisterTypes because it fills another object. Each class declares its own
// variables, and this function only calls them in turn; a further class with variables needs its
// call here.
void RegisterConfigVars(core::ConfigVarManager& vars) {
  Utils::RegisterConfigVars(vars);
  PickupPredictedItemOperation::RegisterConfigVars(vars);
}

}  // namespace items
