/*
 * Adds the quest types to the engine's type registry: notifications, operation requests and
 * responses, quest filters, availability conditions, modifiers, objectives and guidance data.
 * RegisterQuestTypes is one straight list of calls without conditions, so each call of it adds the
 * same set. Types are passed as template arguments, one or several per call, and the registry
 * belongs to the caller.
 */
#include "meta/quests/Register.h"

#include "engine/types/TypeRegistry.h"
#include "meta/guidance/FingerHints.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/guidance/TutorialStage.h"
#include "meta/quests/QuestModifiers.h"
#include "meta/quests/QuestOperations.h"
#include "meta/quests/availability/QuestAvailabilityConditions.h"
#include "meta/quests/daily/DynamicQuestRefresh.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "meta/quests/objectives/CarriedItemsObjectives.h"
#include "meta/quests/objectives/ItemPlaceObjectives.h"
#include "meta/quests/objectives/QuestItemFilters.h"
#include "meta/quests/objectives/RaidObjectives.h"

namespace meta {

// A new type needs its line here and the header that declares it among the includes. A new
// availability condition also needs a branch in QuestAvailabilityChecker::IsAvailable, which
// throws for condition types it doesn't know.
void RegisterQuestTypes(engine::TypeRegistry& r) {
  r.Add<QuestNotification>();
  r.Add<ShowMessageBoxNotification>();

  // Each request is listed right before its response, here for three operations and below for two
  // more. Keep the pairs together, so that a missing half is easy to see.
  r.Add<SendItemsToQuestOperationRequest, SendItemsToQuestOperationResponse, TakeQuestItemsOperationRequest,
        TakeQuestItemsOperationResponse, TakeQuestRewardOperationRequest, TakeQuestRewardOperationResponse>();
  r.Add<GetDynamicQuestsSettingsRequest, GetDynamicQuestsSettingsResponse, RefreshDynamicQuestOperationRequest,
        RefreshDynamicQuestOperationResponse>();

  // Requirements
  r.Add<ActiveQuestFilter>();
  r.Add<CompletedQuestFilter>();
  r.Add<ReadyToGiveRewardQuestFilter>();
  r.Add<ReadyToGiveRewardOrCompletedQuestFilter>();

  // Conditions for a quest to be offered
  r.Add<AccountLevelCondition, ConditionsCombination, QuestCompletedCondition, QuestProgressCondition,
        SessionsFinishedCountCondition, ShelterModuleLevelCondition>();

  // Modifiers are told apart by their type where they are used. The stages look for
  // ForceCompleteStageOnObjectiveCompleted and ObjectiveIsOptionalModifier on objectives to decide
  // completion, and OnMapQuestFilter reads the map ids of OnMapModifier and ShowOnMapModifier. A
  // modifier that should affect such decisions needs code there as well as its entry here.
  r.Add<ForceCompleteStageOnObjectiveCompleted, ObjectiveIsOptionalModifier, ShowOnMapModifier,
        RequestPartialWipeOnQuestCompleted, ByWeaponModifier, EnemyTypeModifier, FromDistanceModifier,
        OnBodyPartModifier, WithShoppingNpcModifier, ChangeStageProgressModifier, InOneSessionModifier,
        WithoutDeathModifier, OnMapModifier, OnLocationModifier, OnExitZoneModifier,
        CompatibleWithFilterInSessionModifier, WhileCarryingItemModifier>();

  // Objectives
  r.Add<BuyItemsObjective, CraftItemsObjective, EarnCurrencyObjective, SpendCurrencyObjective, GiveItemObjective,
        TakeItemsObjective, QuestAccomplishmentObjective, TakeAllQuestCompleteRewardObjective,
        TakeAllGlobalMapMissionRewardObjective, SentItemsToShelterModuleObjective, UpgradeShelterModuleObjective,
        ConnectExternalLoginProviderObjective, GameEventTriggerredObjective, UiWindowInteractObjective,
        ReactOnNotificationObjective, ReactOnNotificationObjective::QuestNotificationCondition,
        RelativeTimeObjective>();
  r.Add<EquipmentSlotItemObjective, ItemsInContainerObjective, ObtainItemObjective, CollectWeightInSessionObjective>();
  r.Add<EnterSessionObjective, LeaveSessionAliveObjective, BattleFinishedObjective, EnterLocationObjective,
        ClientConfirmedObjective, KillObjective, DissectObjective, InteractWithActiveObjectOnSceneObjective,
        InteractWithItemObjective, InspectItemsContainerObjective, PlaceItemObjective, SwapItemsObjective,
        GivePhantomItemObjective>();

  // Guidance for the player
  r.Add<ActivateObjectAttentionMarkEventArgs, ActivateExitZoneAttentionMarkEventArgs,
        ActivateItemAttentionMarkEventArgs, ActivateSingleItemAttentionMarkEventArgs,
        ActivateLocationAttentionMarkEventArgs, UserActivateAtPositionAttentionMarkEventArgs,
        ActivateAttentionMarkerEventArgs, ActivateWaypointEventArgs, ActivateWaypointHighlightEventArgs,
        ActivateWaypointHighlightForLocationEventArgs, ActivateExitZoneEventArgs, ObjectActionEventArgs,
        MessageFromNpcEventArgs, ShowQuestHintBoxEventArgs, ShowQuestMessageBoxEventArgs, ChangeUiElementStateEventArgs,
        OpenUiWindowEventArgs, SetInputEnabledEventArgs, OpenUrlButtonScriptingEventArgsArgs, SendNotificationEventArgs,
        ClearNotificationEventArgs, AnalyticStageCompletedEventArgs, TutorialStageCompletedEventArgs>();
  r.Add<FingerHintIdAnchor, FingerHintInteractionAnchor, FingerHintEquipmentSlotAnchor, FingerHintItemAnchor,
        FingerHintUiElementAnchor>();
  // These guideline types are added one per call, so a new one takes a line of its own.
  r.Add<QuestUiElementGuidelineData>();
  r.Add<QuestUiElementWithOperationCheckerGuidelineData>();
  r.Add<QuestEquipmentSlotGuidelineData>();
  r.Add<QuestSlotInContainerGuidelineData>();
  r.Add<QuestItemsGuidelineData>();
  r.Add<QuestTapAndTapItemInteractionGuidelineData>();
  r.Add<QuestInteractionGuidelineData>();
  r.Add<QuestShelterModuleGuidelineData>();
  r.Add<QuestGlobalMapMissionGuidelineData>();
  r.Add<QuestOrderGuidelineData>();
  r.Add<QuestRewardGuidelineData>();
}

}  // namespace meta
