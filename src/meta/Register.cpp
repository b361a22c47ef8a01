/*
 * Makes the types, data repositories and config variables of this library known to the rest of the
 * program. RegisterTypes fills the type registry, hands over to the quest module for its types and
 * finally numbers the notification kinds for MessagePack. RegisterRepositories pairs each
 * repository class with its interface, and RegisterConfigVars passes the call on to the skills
 * code. The three entry points don't call each other, so the caller has to run each one it needs.
 */
#include "meta/Register.h"

#include "core/data/RepositoryList.h"
#include "core/events/NotificationData.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/types/TypeRegistry.h"
#include "meta/account/AccountCountersResetNotification.h"
#include "meta/calendars/EventCalendarComponent.h"
#include "meta/calendars/EventCalendarFilters.h"
#include "meta/calendars/EventCalendarOperations.h"
#include "meta/crafting/CraftOperations.h"
#include "meta/crafting/CraftProcesses.h"
#include "meta/events/TrustedEvents.h"
#include "meta/experience/LevelProgressSettingsData.h"
#include "meta/guidance/GuidanceNotifications.h"
#include "meta/guidance/SceneObjectIdProperty.h"
#include "meta/lobby/SkillHubManager.h"
#include "meta/mailbox/DeathGiftData.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/maps/MapSettingsData.h"
#include "meta/market/BuyItemAndSendToMailboxOperation.h"
#include "meta/market/BuyLotOperation.h"
#include "meta/market/CancelLotOperation.h"
#include "meta/market/InternalOperations.h"
#include "meta/market/MarketComponents.h"
#include "meta/market/MarketConfigurationData.h"
#include "meta/market/MarketQueries.h"
#include "meta/market/PlaceLotOperation.h"
#include "meta/matchmaking/MatchmakingMapSettingsData.h"
#include "meta/missions/InsuranceMissionData.h"
#include "meta/missions/MissionEvents.h"
#include "meta/missions/MissionTemplateData.h"
#include "meta/notifications/BattleSessionNotification.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/notifications/PopupNotificationConfiguration.h"
#include "meta/notifications/SoundEventNotification.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/operations/AddFuelToPowerGeneratorOperation.h"
#include "meta/operations/GetLeaderboardTopOperation.h"
#include "meta/operations/MoveItemsToInventoryOperation.h"
#include "meta/operations/SendTrustedGameEventArgsOperation.h"
#include "meta/operations/ShelterModuleSwitchPowerGeneratorOperation.h"
#include "meta/payments/PaymentServiceConfigurationData.h"
#include "meta/payments/Prices.h"
#include "meta/purchases/InAppPurchaseComponent.h"
#include "meta/purchases/PurchaseItemsOperation.h"
#include "meta/quests/QuestData.h"
#include "meta/quests/Register.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"
#include "meta/quests/daily/DynamicQuestsSettingsData.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/session/SessionEvents.h"
#include "meta/shelter/SendItemsToModuleBuildOperation.h"
#include "meta/shelter/ShelterBlockData.h"
#include "meta/shelter/ShelterEvents.h"
#include "meta/shelter/ShelterModuleFoundationData.h"
#include "meta/shelter/ShelterModuleFoundationFilter.h"
#include "meta/shelter/ShelterNotifications.h"
#include "meta/shops/BuyOperations.h"
#include "meta/shops/OpenShopContinuousOperation.h"
#include "meta/shops/SellOperation.h"
#include "meta/shops/ShopNotifications.h"
#include "meta/shops/ShopTemplateData.h"
#include "meta/skills/SkillData.h"
#include "meta/skills/SkillUtils.h"
#include "meta/state/CraftBench.h"
#include "meta/state/CraftRecipeData.h"
#include "meta/state/ShopComponent.h"

namespace meta {

namespace {

// Numbers the kinds of notifications that battle servers and clients exchange. Kinds that are needed only between raids
// have no number: their content isn't sent.
void RegisterNotificationData() {
  // The index in this list is the number of the kind, so the size is the highest number plus one:
  // 12 + 1 = 13. A further kind needs a larger list. The elements start as null pointers.
  std::vector<const engine::TypeInfo*> kinds(13);
  // Sender and receiver must agree on these numbers. If two entries were swapped, one side would
  // read a quest notification as a battle session notification, so existing kinds have to keep
  // their places.
  kinds[0] = &QuestNotification::StaticType();
  kinds[1] = &BattleSessionNotification::StaticType();
  kinds[2] = &core::ScriptingGameEventNotification::StaticType();
  kinds[3] = &SoundEventNotification::StaticType();
  kinds[4] = &LocationAttentionMarkerNotification::StaticType();
  kinds[5] = &ExitZoneAttentionMarkerNotification::StaticType();
  kinds[6] = &SceneObjectAttentionMarkerNotification::StaticType();
  kinds[7] = &ItemAttentionMarkerNotification::StaticType();
  kinds[8] = &AttentionMarkerNotification::StaticType();
  kinds[9] = &WaypointNotification::StaticType();
  // Index 10 is left null. Closing the gap would move the two kinds below to 10 and 11 and change
  // their numbers.
  kinds[11] = &AccountCountersResetNotification::StaticType();
  kinds[12] = &ContentUpdateRequiredNotification::StaticType();
  // The numbers belong to the common base type, so a field declared as INotificationData can carry
  // any of the kinds listed above.
  engine::AddMsgPackUnion(core::INotificationData::StaticType(), std::move(kinds));
}

}  // namespace

// A type that isn't added can't be found by id or name, so each new described type that data or
// messages refer to needs an entry here or in RegisterQuestTypes.
void RegisterTypes(engine::TypeRegistry& r) {
  // The module is named before the first type is added.
  r.Module("meta");
  // Being in the registry and having a number are separate things. Of these, only the account
  // counters, battle session, sound event and content update notifications also appear in
  // RegisterNotificationData.
  r.Add<PopupNotificationConfiguration, AccountCountersResetNotification, CraftNotification, BattleSessionNotification,
        SoundEventNotification, MailboxNotification, BuildShelterModuleNotification, ShelterTabNotification,
        ContentUpdateRequiredNotification, SkillNotification>();
  // These six all have numbers too, from 4 to 9. The order here doesn't follow those numbers and
  // has no influence on them.
  r.Add<ExitZoneAttentionMarkerNotification, ItemAttentionMarkerNotification, LocationAttentionMarkerNotification,
        SceneObjectAttentionMarkerNotification, AttentionMarkerNotification, WaypointNotification>();
  r.Add<PlayerFinishedMatchGiftEventArgs, SoldItemsGiftEventArgs, DroppedItemGiftEventArgs>();
  // MapScriptSettingsData is nested in MapSettingsData and is added under its qualified name,
  // separately from the outer type.
  r.Add<MapSettingsData::MapScriptSettingsData, ReadyForBattleEventArgs, LocationInteractionEventArgs,
        ActiveObjectOnSceneInteractionEventArgs, InteractWithItemEventArgs>();

  r.Add<LetterInfoSelectedEventArgs, QuestInfoSelectedEventArgs, ShelterModuleInfoSelectedEventArgs,
        ShelterModuleOpenedEventArgs, UiWindowInteractEventArgs, UiControlInteractEventArgs,
        MoveItemsToInventoryAfterSessionControllerClosedEventArgs, MoveItemsToInventoryAfterSessionDeclinedEventArgs,
        ReactOnNotificationEventArgs>();
  // The single property and its list variant are distinct types, so each is added.
  r.Add<SceneObjectIdProperty, ListSceneObjectIdProperty>();
  // Added as a single type, unlike the operations below that consist of a request and a response.
  r.Add<SendTrustedGameEventArgsOperation>();
  // Request and response are two independent types. Adding one doesn't bring in the other, so a
  // new operation of this form needs both.
  r.Add<GetLeaderboardTopOperationRequest, GetLeaderboardTopOperationResponse>();
  // Besides its request and response, this operation has event arguments for success.
  r.Add<MoveItemsToInventoryOperationRequest, MoveItemsToInventoryOperationResponse,
        MoveItemsToInventoryOperationSuccessEventArgs>();
  r.Add<AddFuelToPowerGeneratorOperationRequest, AddFuelToPowerGeneratorOperationResponse>();
  r.Add<ShelterModuleSwitchPowerGeneratorOperation>();
  r.Add<ShelterModuleFoundationFilter, SendItemsToModuleBuildRequest, SendItemsToModuleBuildResponse,
        MoveItemsToInventoryAfterSessionEventArgs>();
  // A response without a request of its own in this list.
  r.Add<market::MarketUnavailableResponse>();
  r.Add<market::MarketLotComponent, market::OwnerComponent, market::TraderAccountComponent>();
  // Four pairs of request and response: placing, buying and cancelling a lot, and buying an item
  // that goes to the mailbox.
  r.Add<market::PlaceLotItemOperationRequest, market::PlaceLotItemOperationResponse, market::BuyLotItemOperationRequest,
        market::BuyLotItemOperationResponse, market::CancelLotItemOperationRequest,
        market::CancelLotItemOperationResponse, market::BuyItemAndSendToMailboxOperationRequest,
        market::BuyItemAndSendToMailboxOperationResponse>();
  r.Add<market::GetItemsInfoItemOperationRequest, market::GetItemsInfoItemOperationResponse,
        market::TakeItemsFromAccountItemOperationRequest, market::TakeItemsFromAccountItemOperationResponse,
        market::SendLotItemToMailboxItemOperationRequest, market::SendLotItemToMailboxItemOperationResponse>();
  // Five pairs that only ask for data: lots to buy, two kinds of lot counts, the market
  // configuration and the slots.
  r.Add<market::GetLotsToBuyItemOperationRequest, market::GetLotsToBuyItemOperationResponse,
        market::GetLotsCountItemOperationRequest, market::GetLotsCountItemOperationResponse,
        market::GetLotsCountInsideCategoryItemOperationRequest, market::GetLotsCountInsideCategoryItemOperationResponse,
        market::GetMarketConfigurationItemOperationRequest, market::GetMarketConfigurationItemOperationResponse,
        market::GetSlotsItemOperationRequest, market::GetSlotsItemOperationResponse>();
  // The alternative forms of a price. Data that uses one of them has to be able to name it, so a
  // new form belongs in this list.
  r.Add<CurrencyPrice, ForFree, InAppPrice, WatchRewardedAd>();
  r.Add<InAppPurchaseComponent, PurchaseItems, PurchaseItemsOperation, PurchaseAcknowledgedOperation>();
  // The three start date types are alternatives as well. The calendar component is added in its
  // normal and its compressed form.
  r.Add<AbsoluteStartDate, RelativeStartDate, DisabledStartDate, EventCalendarPaidFilter, EventCalendarComponent,
        EventCalendarComponentCompressed, EventCalendarsModuleComponent>();
  r.Add<RefreshEventCalendarModuleOperationRequest, RefreshEventCalendarModuleOperationResponse,
        TakeEventCalendarRewardOperationRequest, TakeEventCalendarRewardOperationResponse, PurchaseEventCalendar,
        PurchaseEventCalendarOperation>();
  r.Add<InsuranceMission, RandomMission, InsuranceMissionData, MissionNotification>();
  r.Add<ShopComponent, UnlockShopNotification, UnlockItemsInShopNotification>();
  // FinishConfirmation is nested in the continuous operation and needs its own entry beside it.
  r.Add<BuyItemOperationRequest, BuyItemOperationResponse, BuyItemInSessionOperationRequest,
        BuyItemInSessionOperationResponse, SellItemOperationRequest, SellItemOperationResponse,
        OpenShopContinuousOperation, OpenShopContinuousOperation::FinishConfirmation>();
  // Four pairs for crafting: start, boost, take the result and list the benches.
  r.Add<StartCraftOperationRequest, StartCraftOperationResponse, BoostCraftRecipeOperationRequest,
        BoostCraftRecipeOperationResponse, TakeCraftResultOperationRequest, TakeCraftResultOperationResponse,
        GetCraftBenchesOperationRequest, GetCraftBenchesOperationResponse>();
  // These types belong to the craft process and are separate from the StartCraft pair above,
  // despite the similar names.
  r.Add<CraftProcessDescription, StartCraftProcessRequest, StartCraftProcessResponse,
        PutCraftResultToContainerOperation>();
  // The quest types go into the same registry, but their list is kept with the quest code.
  RegisterQuestTypes(r);
  // Adds no types to the registry. It runs in this function so that whoever registers the types
  // also gets the numbers of the notifications.
  RegisterNotificationData();
}

// The first type of each pair is the class that holds the data, the second the interface that it
// is listed under. A new repository needs both.
void RegisterRepositories(core::RepositoryList& repositories) {
  repositories.Add<LevelProgressSettingsDataRepository, ILevelProgressSettingsDataRepository>();
  repositories.Add<SkillDataRepository, ISkillDataRepository>();
  repositories.Add<ShelterModuleFoundationDataRepository, IShelterModuleFoundationDataRepository>();
  repositories.Add<ShelterBlockDataRepository, IShelterBlockDataRepository>();
  repositories.Add<CraftRecipeDataRepository, ICraftRecipeDataRepository>();
  repositories.Add<DeathGiftDataRepository, IDeathGiftDataRepository>();
  // Both names need the market qualifier, as the class and its interface live in the nested
  // namespace.
  repositories.Add<market::MarketConfigurationDataRepository, market::IMarketConfigurationDataRepository>();
  // Matchmaking has map settings of its own; they are a different repository from the general map
  // settings on the next line.
  repositories.Add<MatchmakingMapSettingsDataRepository, IMatchmakingMapSettingsDataRepository>();
  repositories.Add<MapSettingsDataRepository, IMapSettingsDataRepository>();
  repositories.Add<MissionTemplateDataRepository, IMissionTemplateDataRepository>();
  repositories.Add<QuestDataRepository, IQuestDataRepository>();
  repositories.Add<ShopTemplateDataRepository, IShopTemplateDataRepository>();
  repositories.Add<ShopRandomByCriteriaSettingsDataRepository, IShopRandomByCriteriaSettingsDataRepository>();
  repositories.Add<PaymentServiceConfigurationDataRepository, IPaymentServiceConfigurationDataRepository>();
  repositories.Add<NpcBioDataRepository, INpcBioDataRepository>();
  repositories.Add<EventCalendarTemplateRepository, IEventCalendarTemplateRepository>();
  // Dynamic quests use two repositories, one for the pool and one for the settings.
  repositories.Add<DynamicQuestsPoolDataRepository, IDynamicQuestsPoolDataRepository>();
  repositories.Add<DynamicQuestsSettingsDataRepository, IDynamicQuestsSettingsDataRepository>();
}

// Only the skills code has variables to register here; the manager is passed on unchanged.
void RegisterConfigVars(core::ConfigVarManager& vars) {
  SkillUtils::RegisterConfigVars(vars);
}

}  // namespace meta
