#include "ui/Register.h"

#include "core/data/RepositoryList.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/types/TypeRegistry.h"
#include "ui/SharedControllers.h"
#include "ui/calendars/BattlePassController.h"
#include "ui/construction/ModuleBuildHubController.h"
#include "ui/construction/ModulesListView.h"
#include "ui/construction/ShelterModuleBuildController.h"
#include "ui/construction/ShelterModuleInListController.h"
#include "ui/construction/ShelterModuleInfoView.h"
#include "ui/construction/ShelterModuleView.h"
#include "ui/construction/ShelterModulesBuildListController.h"
#include "ui/construction/ShelterModulesListController.h"
#include "ui/construction/UnlockRequirementController.h"
#include "ui/construction/UpgradeButtonWidgetController.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/ChangeValueController.h"
#include "ui/controllers/CountdownLocalizedTimerController.h"
#include "ui/controllers/CountdownTimerController.h"
#include "ui/controllers/CountdownWithProgressController.h"
#include "ui/controllers/DistanceMeter.h"
#include "ui/controllers/DoInstantlyView.h"
#include "ui/controllers/DropdownButtonsListController.h"
#include "ui/controllers/HintBoxController.h"
#include "ui/controllers/ImageInformationController.h"
#include "ui/controllers/InteractionProgressController.h"
#include "ui/controllers/LoadingHintController.h"
#include "ui/controllers/LoadingTransitionController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/controllers/PageBarController.h"
#include "ui/controllers/ProgressBarController.h"
#include "ui/controllers/QuestUiElementGuidelineController.h"
#include "ui/controllers/StackViewController.h"
#include "ui/controllers/StockControllers.h"
#include "ui/controllers/StopwatchController.h"
#include "ui/controllers/TabBarConfigurationData.h"
#include "ui/controllers/TabBarController.h"
#include "ui/controllers/TabBarHeaderController.h"
#include "ui/controllers/ToggleControllers.h"
#include "ui/crafting/CraftHub.h"
#include "ui/fingers/FingerHintControllers.h"
#include "ui/fingers/FingerHintManager.h"
#include "ui/framework/AlertGridAnimator.h"
#include "ui/framework/Bindings.h"
#include "ui/framework/BusyIndicatorView.h"
#include "ui/framework/EffectAnimators.h"
#include "ui/framework/FitToWidth.h"
#include "ui/framework/GenericLevelView.h"
#include "ui/framework/GlowView.h"
#include "ui/framework/HighlightingView.h"
#include "ui/framework/ImageRotation.h"
#include "ui/framework/LayoutHelpers.h"
#include "ui/framework/MessageHelpers.h"
#include "ui/framework/PlacementHelpers.h"
#include "ui/framework/PointerHelpers.h"
#include "ui/framework/ProgressBars.h"
#include "ui/framework/ScrollEventsRouting.h"
#include "ui/framework/ScrollViewAutoScroll.h"
#include "ui/framework/ScrollViewAutoScrollTo.h"
#include "ui/framework/ScrollViewRectMaskPaddingController.h"
#include "ui/framework/StyleControllers.h"
#include "ui/framework/Switchers.h"
#include "ui/framework/TextAnimators.h"
#include "ui/framework/Timers.h"
#include "ui/framework/ToggleView.h"
#include "ui/framework/UrlLinkInTextController.h"
#include "ui/framework/ValueMappedColorPalette.h"
#include "ui/framework/ViewInteractionTracker.h"
#include "ui/framework/WidgetHelpers.h"
#include "ui/framework/WorldSpaceAnchor.h"
#include "ui/globalmap/GlobalMapFakeController.h"
#include "ui/globalmap/GlobalMapFakeManager.h"
#include "ui/globalmap/GlobalMapLocationInformationController.h"
#include "ui/globalmap/TopDownCameraControl.h"
#include "ui/globalmap/UnitInformationController.h"
#include "ui/guidance/HighlightAttentionMarkerManager.h"
#include "ui/guidance/HighlightAttentionMarkerUpdateSystem.h"
#include "ui/guidance/HighlightRequesterController.h"
#include "ui/guidance/HighlightWaypointHandleSystem.h"
#include "ui/guidance/HighlightWaypointUpdateSystem.h"
#include "ui/guidance/HighlightZoneMarkerManager.h"
#include "ui/guidance/HighlightZoneMarkerUpdateSystem.h"
#include "ui/guidance/NavigationElementParts.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/guidance/TutorialInteractiveObjectLookingSystem.h"
#include "ui/guidance/WaypointDirectionHintsController.h"
#include "ui/guidance/WaypointDrawer.h"
#include "ui/hud/CharacterDissectingController.h"
#include "ui/hud/CharacterLootingController.h"
#include "ui/hud/CharacterTabsController.h"
#include "ui/hud/ConnectionIssues.h"
#include "ui/hud/CoreTutorialHudController.h"
#include "ui/hud/CrosshairController.h"
#include "ui/hud/DamageOverlay.h"
#include "ui/hud/DamageReactionMessagesController.h"
#include "ui/hud/EndGame.h"
#include "ui/hud/HitRegistration.h"
#include "ui/hud/HudStatusBars.h"
#include "ui/hud/HudTimers.h"
#include "ui/hud/InGameHudController.h"
#include "ui/hud/InGameMenuController.h"
#include "ui/hud/InGameUiController.h"
#include "ui/hud/InteractionProgressButtonController.h"
#include "ui/hud/InteractiveObjectActionsListController.h"
#include "ui/hud/InteractiveObjectPointerController.h"
#include "ui/hud/NoiseIndicator.h"
#include "ui/hud/SoundSourceView.h"
#include "ui/hud/SoundVisualization.h"
#include "ui/hud/StatusEffects.h"
#include "ui/items/screens/character/AccountBalanceController.h"
#include "ui/items/screens/character/CharacterEquipmentController.h"
#include "ui/items/screens/character/CharacterLootingItemsContainerController.h"
#include "ui/items/screens/character/CharacterVisualController.h"
#include "ui/items/screens/character/EquipmentController.h"
#include "ui/items/screens/character/OverallWeightController.h"
#include "ui/items/screens/character/SwapButtonsPanelController.h"
#include "ui/items/screens/containers/FlexibleContainerController.h"
#include "ui/items/screens/containers/ItemSlotController.h"
#include "ui/items/screens/containers/ItemsContainerController.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/items/screens/containers/PlaceItemsController.h"
#include "ui/items/screens/dragging/DraggableViewController.h"
#include "ui/items/screens/dragging/ItemReceiverButtons.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/items/screens/information/CraftProcessInteractionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/ItemAttributesInformationController.h"
#include "ui/items/screens/information/ItemContainerInformationController.h"
#include "ui/items/screens/information/ItemControlPanelController.h"
#include "ui/items/screens/information/ItemHeaderController.h"
#include "ui/items/screens/information/ItemInformationController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/screens/information/ItemPositionSettings.h"
#include "ui/items/screens/information/RepairProgressController.h"
#include "ui/items/screens/information/SlotItemsContainerInformationController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/screens/information/UiItemController.h"
#include "ui/items/views/containers/ListItemsContainerController.h"
#include "ui/items/views/containers/SlotContainerView.h"
#include "ui/items/views/containers/SplittedItemsContainerView.h"
#include "ui/items/views/containers/VisualGridView.h"
#include "ui/items/views/equipment/HudEquipSlotView.h"
#include "ui/items/views/equipment/LevelArmorView.h"
#include "ui/items/views/equipment/OverallWeightView.h"
#include "ui/items/views/interactions/DropItemViewAnimation.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"
#include "ui/items/views/interactions/RefusalHintView.h"
#include "ui/items/views/item/ItemInformationView.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/items/views/item/ItemViewBoundsDrawer.h"
#include "ui/items/views/item/ItemViewDataAdapter.h"
#include "ui/items/views/item/ItemViewSettingsAsset.h"
#include "ui/items/views/item/LevelCartridgeView.h"
#include "ui/layout/ControlSchemeView.h"
#include "ui/layout/CustomLayoutController.h"
#include "ui/layout/CustomLayoutEditorController.h"
#include "ui/layout/CustomizableElement.h"
#include "ui/layout/MouseHintView.h"
#include "ui/lobby/LobbyUiController.h"
#include "ui/lobby/LogoScreenController.h"
#include "ui/lobby/SocialButtonsController.h"
#include "ui/loot/MoveItemsGroupView.h"
#include "ui/loot/MoveItemsGroupsController.h"
#include "ui/loot/MoveItemsToInventoryAfterSessionController.h"
#include "ui/mailbox/MailboxController.h"
#include "ui/mailbox/MailboxLetterFullView.h"
#include "ui/mailbox/MailboxLetterPreviewView.h"
#include "ui/market/BuyMarketController.h"
#include "ui/market/MarketController.h"
#include "ui/market/MarketLotView.h"
#include "ui/market/MarketManager.h"
#include "ui/market/SellMarketController.h"
#include "ui/missions/ShelterModuleMissionsController.h"
#include "ui/navigation/FullMapSwitchController.h"
#include "ui/navigation/HorizontalCompassView.h"
#include "ui/navigation/MapLegend.h"
#include "ui/navigation/NavigationSystemController.h"
#include "ui/notifications/HudNotificationsController.h"
#include "ui/notifications/ListNotificationController.h"
#include "ui/notifications/NotificationsListener.h"
#include "ui/notifications/PinnedNotificationController.h"
#include "ui/notifications/QuestNotificationListener.h"
#include "ui/quests/LobbyQuestHubController.h"
#include "ui/quests/QuestFullController.h"
#include "ui/quests/QuestHubController.h"
#include "ui/quests/QuestHubTabController.h"
#include "ui/quests/QuestObjectiveController.h"
#include "ui/quests/QuestPreviewListDelimiterView.h"
#include "ui/quests/QuestPreviewView.h"
#include "ui/quests/QuestTableView.h"
#include "ui/quests/QuestTimerController.h"
#include "ui/repair/BodyPartHealthHudView.h"
#include "ui/repair/BodyPartHealthView.h"
#include "ui/repair/CharacterAttributesController.h"
#include "ui/repair/CharacterBodyPartReplacementController.h"
#include "ui/repair/CharacterHealthView.h"
#include "ui/repair/CharacterStatusAndItemsController.h"
#include "ui/repair/CharacterStatusController.h"
#include "ui/repair/ItemTuningController.h"
#include "ui/repair/StatusEffectViews.h"
#include "ui/rewards/ClaimLetterItemsController.h"
#include "ui/rewards/LevelExperienceController.h"
#include "ui/rewards/LevelUpAndQuestCompletedController.h"
#include "ui/rewards/PlayerLevelView.h"
#include "ui/screens/KeyButton.h"
#include "ui/screens/UiElements.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/AccountSettingsController.h"
#include "ui/settings/CheatHubController.h"
#include "ui/settings/DebugOverlay.h"
#include "ui/settings/GamePreferencesController.h"
#include "ui/settings/NicknameSettingsController.h"
#include "ui/settings/SecretButtonController.h"
#include "ui/settings/SendItemToMailboxCheatSettingsView.h"
#include "ui/settings/SettingsButtons.h"
#include "ui/settings/SettingsSliders.h"
#include "ui/settings/SettingsToggles.h"
#include "ui/shelter/BlockInformationPanelView.h"
#include "ui/shelter/ModulesUiController.h"
#include "ui/shelter/ShelterHudController.h"
#include "ui/shelter/ShelterHudView.h"
#include "ui/shelter/ShelterUiController.h"
#include "ui/shops/InAppStoreController.h"
#include "ui/shops/ShoppingController.h"
#include "ui/shops/ShoppingNpcController.h"
#include "ui/shops/ShoppingTabs.h"
#include "ui/skills/SkillHubController.h"
#include "ui/skills/SkillRows.h"
#include "ui/skills/UpdatePointsView.h"
#include "ui/social/LeaderboardController.h"
#include "ui/voices/NpcMessageController.h"
#include "ui/voices/PopupMessageController.h"
#include "ui/voices/PopupNotificationController.h"

namespace ui {

void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("ui");
  r.Add<BaseView, BusyIndicatorView, EmptyController, AdvancedEmptyController, ControllersCollectionController,
        ButtonController, MessageBox, UiManager, KeyButton, LobbyUiController, LogoScreenController,
        GamePreferencesController, DebugOverlay, FrameRateMonitor, SecretButtonController, CheatHubController,
        CheatButtonController, SendItemToMailboxCheatSettingsView>();
  r.Add<AccountSettingsController, NicknameSettingsController, ButtonSettingsController, InputTextSettingsController,
        ToggleSettingsController, ToggleGroupSettingsController, SliderSettingsController,
        InputSensitivitySettingsController>();
  r.Add<ControlSchemeView, CustomizableElement, CustomizableElementEditModeController, CustomLayoutController,
        CustomLayoutEditorController, MouseHintView>();
  r.Add<ColorPresetAsset, TextStylePresetAsset, PanelStylePresetAsset, GradientPresetAsset, ToggleStylePresetAsset,
        ColorButtonStylePresetAsset, ValueMappedColorPaletteAsset>();
  r.Add<ButtonStyleController, CanvasGroupStyleController, GradientStyleController, GraphicArrayStyleController,
        GraphicStyleController, PanelStyleController, TextStyleController, ToggleStyleController>();
  r.Add<Switcher, SwitcherBaseView, MultiSwitcher, CanvasGroupMultiSwitcher, ColorSwitcher, SwitchersCollection,
        ChangeVisibility, AssetImageController, ButtonView, QuestUiElementGuidelineController, GlowView, ToggleView,
        DoInstantlyView, ImageInformationController, ToggleController, PreferenceToggleController,
        ChangeValueController, UrlLinkInTextController, CountdownLocalizedTimerController>();
  r.Add<TabSelectorController, TabBarView, TabBarItemInfo, TabBarController, TabBarHeaderController, PageBarController,
        SocialButtonView, SocialButtonsListView, SocialButtonsController>();
  r.Add<ItemViewDataAdapter, ItemsListView, ListItemsContainerController>();
  r.Add<StackViewController, TransitionController, LoadingTransitionController>();
  r.Add<IFingerHintController, FingerHintAnchorComponent, FingerHintAnchorsManager, FingerHintCanvasView,
        FingerHintCanvasController, FingerHintView, FingerHintDragAndDropController, FingerHintShowAtPointController>();
  r.Add<LoadingHintsAsset, HintView, LoadingStateView, LoadingHintController>();
  r.Add<HighlightingView, FitToWidth, ImageRotation, FillProgressBarView, RadialProgressBarView,
        RectMaskProgressBarView, RectProgressBarView, ProgressBarSegmentView, SegmentedProgressBarView,
        TextProgressBarView, DigitalClockTimerView, SecondsTimerView, SecondsTimerLocalizedView, ProgressBarController,
        CountdownTimerController, CountdownWithProgressController, InteractionProgressController,
        StopwatchController>();
  r.Add<TextAnimator, RandomTextAnimator, LoadingCodeAnimator, AlertGridAnimator, GradientAnimator, OldScreenAnimator,
        PixelGridAnimator, SteppedUvAnimator, RandomMovingAnimation, SelectableScalableAnimator>();
  r.Add<OnClickEventTrigger, OnPointerDownEventTrigger, PointerButtonEventPropagation, PointerClickEventPropagation,
        PointerDownEventPropagation, PointerUpEventPropagation, DragEventPropagation, EndDragEventPropagation,
        DragObjectRotator>();
  r.Add<GridCellView, VisualGridView, ItemView, ItemViewSettingsAsset, LevelArmorView, LevelCartridgeView,
        OverallWeightView, ItemsContainerView, SplittedItemsContainerView>();
  r.Add<ScrollEventsPropagation, HorizontalEventsRouter, ScrollViewAutoScroll, ScrollViewAutoScrollTo,
        ScrollViewRectMaskPaddingController, CycleThroughAutoScroll>();
  r.Add<ContentSizeFitterExtended, ChangeSizeOfParent, OnRectTransformChangeExpose, MinMaxLayoutController,
        PositionTracker, ScaleTracker, SafeAreaFitter, FillScreenRect, FillGridBackgroundWithPlaceholders>();
  r.Add<EquipmentView, EquipSlotView, HudEquipSlotView, EquipmentController, CharacterVisualController,
        CharacterEquipmentController, AccountBalanceController, OverallWeightController, ItemHeaderController,
        ItemContainerInformationController, RepairProgressController, ItemControlPanelController, SellItemController,
        ItemMessageBoxController, MultipleItemsSelectionController>();
  r.Add<UiItemController, ItemPositionSettings>();
  r.Add<InformationObjectView, PlaceItemsController, CraftProcessInteractionController>();
  r.Add<GenericLevelView, ItemAttributeView, ItemAttributesInformationController, DraggableViewController,
        ItemInformationView, SlotContainerView, SplitItemController, ItemInformationController,
        ItemActionListController>();
  r.Add<ViewInteractionTracker, ShowMessageBoxHelper, ShowMessageHelper, FeedbackButtonHelper, CopyToClipboardFromText,
        SliderAddValue>();
  r.Add<ItemSelectionController, ItemsContainerController, FlexibleContainerController, ItemSlotController,
        SlotItemsContainerInformationController, SlotsInfoAsset>();
  r.Add<DraggableItemController, DropItemViewAnimation, RefusalHintView, RegisterHighlightingHandlerComponent>();
  r.Add<ItemReceiverView, PutToContainerButtonController, TakeButtonController, RemoveItemController,
        SwapItemsController, SwapButtonsPanelController>();
  r.Add<BlockInformationPanelView, ShelterUiController, ShelterHudView, ShelterHudController, ModulesUiController,
        SharedControllers, DropdownListView, DropdownButtonsListController, PageItemsContainerController,
        CharacterLootingItemsContainerController>();
  r.Add<ClaimLetterItemsController, MailboxView, MailboxLetterPreviewView, MailboxLetterFullView, MailboxController>();
  r.Add<MoveItemsGroupView, MoveItemsGroupsController, MoveItemsToInventoryAfterSessionController>();
  r.Add<CharacterHealthView, BodyPartHealthView, CharacterStatusController, CharacterStatusAndItemsController,
        CharacterAttributesController, CharacterBodyPartReplacementController, ItemTuningController,
        ItemViewBoundsDrawer>();
  r.Add<TabView, ShopVendorsTabView, ShoppingNpcController, ShopCartView, ShopCartController,
        AbstractShoppingTabController, ShoppingBuyController, ShoppingSellController, ShoppingController>();
  r.Add<WorldSpaceAnchor, TopDownCameraControl, GlobalMapFakeManager, GlobalMapFakeController,
        GlobalMapLocationInformationView, GlobalMapLocationInformationController, UnitInformationController>();
  r.Add<LevelExperienceView, LevelExperienceController, PlayerLevelView, LevelUpAndQuestCompletedController>();
  r.Add<QuestObjectiveController, QuestFullController, QuestTimerController, QuestPreviewView,
        QuestPreviewListDelimiterView, QuestTableView, QuestHubView, QuestHubController, QuestHubTabController,
        LobbyQuestHubController>();
  r.Add<InAppEntryView, InAppStoreView, InAppStoreController>();
  r.Add<PlayerEntryView, OwnMarketLotView, MarketLotView, PaginationView, BuyMarketView, BuyMarketController,
        SellMarketView, SellMarketController, MarketView, MarketController>();
  r.Add<EventRewardView, EventView, BattlePassView, BattlePassController>();
  r.Add<UpgradeButtonWidgetController, ModuleRequirementController, UnlockRequirementController, ShelterModuleView,
        ShelterModuleInfoView, ShelterModuleBuildView, ShelterModuleBuildController, ModulesListView, LevelInListView,
        ModuleLevelView, ShelterModulesBuildListController, ModuleBuildHubController, ModulePowerView,
        ModulePowerController, ShelterModuleInListView, ShelterModuleInListController, ShelterModulesListController>();
  r.Add<CraftHubView, BindableCraftBenchView, ItemInRecipeView, ModuleView, PowerGeneratorView, CraftHub>();
  r.Add<MissionView, MissionController, ShelterModuleMissionsView, ShelterModuleMissionsController>();
  r.Add<UpdatePointsView, SkillView, SkillHubView, SkillModificationController, SkillPerkController,
        SkillInformationController, SkillHubController>();
  r.Add<LeaderboardEntryView, LeaderboardToggleView, LeaderboardView, LeaderboardController>();
  r.Add<NpcMessageView, NpcMessageController, PopupNotificationController, PopupMessageController>();
  r.Add<HintBoxController, NotificationController, PinnedNotificationController, CoreTutorialHudController,
        WaypointDirectionHintsController, WaypointDrawer, UiElementComponent, UiElementsStateManager>();
  r.Add<HudNotificationsController, ListNotificationController, NotificationsListener, QuestNotificationListener>();
  r.Add<AttentionMarkersArea, HighlightRequesterController, CompassBarElement, IndicatorElement, MinimapElement,
        RadiusToScale>();
  r.Add<HorizontalCompassSegmentView, HorizontalCompassView, FullMapSwitchController, MapLegendEntryView, MapLegendView,
        MapLegendController, NavigationSystemController>();
  r.Add<InGameUiController, InGameHudController, InGameHudView, CrosshairCollectionAsset, CrosshairController,
        ObstacleWarningControllerView, BodyPartHealthHudView, HudArmorBarController, HudStaminaController,
        HudWeaponGlowController, ShowSprintController, InteractionProgressButtonController, InGameMenuController,
        SessionTimerView, SessionTimerController, ExitTimerController, ConnectionStatusView,
        ConnectionIssuesController>();
  r.Add<HitRegistrationView, HitRegistrationController, DamageReactionSettingsContainerAsset, DamageDirectionView,
        DirectDamageDirectionsController, OnScreenDamageView, DamageOverlayController, DistanceMeterView,
        DistanceMeterController, DigitalEqualizerView, SoundSourceView, SoundVisualizationView,
        SoundVisualizationController, NoiseIndicatorView, NoiseIndicatorController>();
  r.Add<InteractiveObjectActionsListView, InteractiveObjectActionsListController, InteractiveObjectPointerController,
        CharacterStatusEffectController, BodyPartStatusEffectController, OverloadStatusEffectController,
        BodyPartStatusEffectElementView, OverloadStatusEffectElementView, EndSessionStatisticElementController,
        EndGameEarnedExperienceView, EndGameEarnedExperienceController, EndGameTutorialController>();
  r.Add<CharacterTabsController, CharacterLootingController, CharacterDissectingController>();
}

void RegisterRepositories(core::RepositoryList& repositories) {
  repositories.Add<TabBarConfigurationDataRepository, ITabBarConfigurationDataRepository>();
  repositories.Add<SocialButtonsSettingsRepository, ISocialButtonsSettingsRepository>();
}

void RegisterConfigVars(core::ConfigVarManager& vars) {
  CrosshairController::RegisterConfigVars(vars);
  FeedbackButtonHelper::RegisterConfigVars(vars);
  InGameHudView::RegisterConfigVars(vars);
  ItemView::RegisterConfigVars(vars);
  LobbyUiController::RegisterConfigVars(vars);
  MarketManager::RegisterConfigVars(vars);
  ModuleBuildHubController::RegisterConfigVars(vars);
  NicknameSettingsController::RegisterConfigVars(vars);
  HighlightWaypointUpdateSystem::RegisterConfigVars(vars);
  QuestGuidelineManager::RegisterConfigVars(vars);
  TutorialInteractiveObjectLookingSystem::RegisterConfigVars(vars);
}

void RegisterSystems(engine::SystemRegistry& r) {
  r.Add<HighlightWaypointUpdateSystem, HighlightWaypointHandleSystem, TutorialInteractiveObjectLookingSystem,
        HighlightAttentionMarkerUpdateSystem, HighlightZoneMarkerUpdateSystem>();
}

}  // namespace ui
