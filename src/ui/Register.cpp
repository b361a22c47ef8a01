/*
 * Enters the UI library's types, repositories, config variables and systems into the registries
 * that the caller passes in. The four entry functions keep no state here and don't call each
 * other, so each depends only on its own registry. Types and config variables also have item,
 * shelter and raid parts, which the entry functions call themselves; repositories and systems are
 * listed here in full. A new class has to be added by hand to the list that fits its kind.
 */
#include "ui/Register.h"

#include "core/data/RepositoryList.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/types/TypeRegistry.h"
#include "ui/SharedControllers.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/Bindings.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/ChangeValueController.h"
#include "ui/controllers/DistanceMeter.h"
#include "ui/controllers/DoInstantlyView.h"
#include "ui/controllers/DropdownButtonsListController.h"
#include "ui/controllers/DropdownListView.h"
#include "ui/controllers/HintBoxController.h"
#include "ui/controllers/ImageInformationController.h"
#include "ui/controllers/LoadingHintController.h"
#include "ui/controllers/LoadingTransitionController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/controllers/QuestUiElementGuidelineController.h"
#include "ui/controllers/StockControllers.h"
#include "ui/controllers/ToggleControllers.h"
#include "ui/controllers/TransitionController.h"
#include "ui/controllers/ViewInteractionTracker.h"
#include "ui/controllers/progress/CountdownLocalizedTimerController.h"
#include "ui/controllers/progress/CountdownTimerController.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"
#include "ui/controllers/progress/InteractionProgressController.h"
#include "ui/controllers/progress/ProgressBarController.h"
#include "ui/controllers/progress/StopwatchController.h"
#include "ui/controllers/tabs/PageBarController.h"
#include "ui/controllers/tabs/StackViewController.h"
#include "ui/controllers/tabs/TabBarConfigurationData.h"
#include "ui/controllers/tabs/TabBarController.h"
#include "ui/controllers/tabs/TabBarHeaderController.h"
#include "ui/controllers/tabs/TabBarView.h"
#include "ui/controllers/tabs/TabSelectorController.h"
#include "ui/fingers/FingerHintAnchors.h"
#include "ui/fingers/FingerHintCanvas.h"
#include "ui/fingers/FingerHintControllers.h"
#include "ui/framework/ProgressBars.h"
#include "ui/framework/Timers.h"
#include "ui/framework/WidgetHelpers.h"
#include "ui/framework/animation/AlertGridAnimator.h"
#include "ui/framework/animation/BusyIndicatorView.h"
#include "ui/framework/animation/EffectAnimators.h"
#include "ui/framework/animation/GlowView.h"
#include "ui/framework/animation/TextAnimators.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/input/PointerHelpers.h"
#include "ui/framework/input/UrlLinkInTextController.h"
#include "ui/framework/layout/FitToWidth.h"
#include "ui/framework/layout/ImageRotation.h"
#include "ui/framework/layout/LayoutHelpers.h"
#include "ui/framework/layout/PlacementHelpers.h"
#include "ui/framework/layout/ScrollEventsRouting.h"
#include "ui/framework/layout/ScrollViewAutoScroll.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"
#include "ui/framework/layout/ScrollViewRectMaskPaddingController.h"
#include "ui/framework/layout/WorldSpaceAnchor.h"
#include "ui/framework/lists/GenericLevelView.h"
#include "ui/framework/style/HighlightingView.h"
#include "ui/framework/style/StyleControllers.h"
#include "ui/framework/style/StylePresets.h"
#include "ui/framework/style/Switchers.h"
#include "ui/framework/style/ToggleView.h"
#include "ui/framework/style/ValueMappedColorPalette.h"
#include "ui/guidance/HighlightAttentionMarkerUpdateSystem.h"
#include "ui/guidance/HighlightWaypointHandleSystem.h"
#include "ui/guidance/HighlightWaypointUpdateSystem.h"
#include "ui/guidance/HighlightZoneMarkerUpdateSystem.h"
#include "ui/guidance/TutorialInteractiveObjectLookingSystem.h"
#include "ui/layout/ControlSchemeView.h"
#include "ui/layout/CustomLayoutController.h"
#include "ui/layout/CustomLayoutEditorController.h"
#include "ui/layout/CustomizableElement.h"
#include "ui/layout/MouseHintView.h"
#include "ui/lobby/SocialButtonSetting.h"
#include "ui/notifications/HudNotificationsController.h"
#include "ui/notifications/ListNotificationController.h"
#include "ui/notifications/NotificationController.h"
#include "ui/notifications/NotificationsListener.h"
#include "ui/notifications/PinnedNotificationController.h"
#include "ui/notifications/QuestNotificationListener.h"
#include "ui/screens/KeyButton.h"
#include "ui/screens/MessageHelpers.h"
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
#include "ui/voices/NpcMessageController.h"
#include "ui/voices/NpcMessageView.h"
#include "ui/voices/PopupMessageController.h"
#include "ui/voices/PopupNotificationController.h"

namespace ui {

// Templates find types by name, so a type that is left out of these lists still compiles but can't
// be found by a template. Before adding one, search the whole function: the lists follow themes
// only loosely, and related types can stand in different calls.
void RegisterTypes(engine::TypeRegistry& r) {
  // Called once, ahead of each Add and of the three parts at the end. New lists belong below it.
  r.Module("ui");
  // Holds base types such as BaseView and EmptyController next to complete screens and tools.
  // MessageBox is here, while ShowMessageBoxHelper is in a later list.
  r.Add<BaseView, BusyIndicatorView, EmptyController, AdvancedEmptyController, ControllersCollectionController,
        ButtonController, MessageBox, UiManager, KeyButton, GamePreferencesController, DebugOverlay, FrameRateMonitor,
        SecretButtonController, CheatHubController, CheatButtonController, SendItemToMailboxCheatSettingsView>();
  // NicknameSettingsController also has config variables, so it appears in RegisterConfigVars as
  // well.
  r.Add<AccountSettingsController, NicknameSettingsController, ButtonSettingsController, InputTextSettingsController,
        ToggleSettingsController, ToggleGroupSettingsController, SliderSettingsController,
        InputSensitivitySettingsController>();
  r.Add<ControlSchemeView, CustomizableElement, CustomizableElementEditModeController, CustomLayoutController,
        CustomLayoutEditorController, MouseHintView>();
  // Presets are listed apart from the style controllers that follow. The two lists don't pair up
  // one to one: CanvasGroupStyleController, for example, has no preset of the same name here.
  r.Add<ColorPresetAsset, TextStylePresetAsset, PanelStylePresetAsset, GradientPresetAsset, ToggleStylePresetAsset,
        ColorButtonStylePresetAsset, ValueMappedColorPaletteAsset>();
  r.Add<ButtonStyleController, CanvasGroupStyleController, GradientStyleController, GraphicArrayStyleController,
        GraphicStyleController, PanelStyleController, TextStyleController, ToggleStyleController>();
  // A mixed list. CountdownLocalizedTimerController is registered here and not with the other
  // countdown controllers further down, so don't add it there again.
  r.Add<Switcher, SwitcherBaseView, MultiSwitcher, CanvasGroupMultiSwitcher, ColorSwitcher, SwitchersCollection,
        ChangeVisibility, AssetImageController, ButtonView, QuestUiElementGuidelineController, GlowView, ToggleView,
        DoInstantlyView, ImageInformationController, ToggleController, PreferenceToggleController,
        ChangeValueController, UrlLinkInTextController, CountdownLocalizedTimerController>();
  // These are the types of the tab bar; its configuration data comes in separately, through a
  // repository in RegisterRepositories.
  r.Add<TabSelectorController, TabBarView, TabBarItemInfo, TabBarController, TabBarHeaderController,
        PageBarController>();
  r.Add<StackViewController, TransitionController, LoadingTransitionController>();
  // The interface IFingerHintController is registered too, along with the concrete controllers.
  r.Add<IFingerHintController, FingerHintAnchorComponent, FingerHintAnchorsManager, FingerHintCanvasView,
        FingerHintCanvasController, FingerHintView, FingerHintDragAndDropController, FingerHintShowAtPointController>();
  r.Add<LoadingHintsAsset, HintView, LoadingStateView, LoadingHintController>();
  // Progress bars and timers are listed with both their views and their controllers, so a new one
  // of either sort goes here.
  r.Add<HighlightingView, FitToWidth, ImageRotation, FillProgressBarView, RadialProgressBarView,
        RectMaskProgressBarView, RectProgressBarView, ProgressBarSegmentView, SegmentedProgressBarView,
        TextProgressBarView, DigitalClockTimerView, SecondsTimerView, SecondsTimerLocalizedView, ProgressBarController,
        CountdownTimerController, CountdownWithProgressController, InteractionProgressController,
        StopwatchController>();
  r.Add<TextAnimator, RandomTextAnimator, LoadingCodeAnimator, AlertGridAnimator, GradientAnimator, OldScreenAnimator,
        PixelGridAnimator, SteppedUvAnimator, RandomMovingAnimation, SelectableScalableAnimator>();
  // The propagation types for pointer and drag events are here; the one for scroll events is in
  // the next list.
  r.Add<OnClickEventTrigger, OnPointerDownEventTrigger, PointerButtonEventPropagation, PointerClickEventPropagation,
        PointerDownEventPropagation, PointerUpEventPropagation, DragEventPropagation, EndDragEventPropagation,
        DragObjectRotator>();
  r.Add<ScrollEventsPropagation, HorizontalEventsRouter, ScrollViewAutoScroll, ScrollViewAutoScrollTo,
        ScrollViewRectMaskPaddingController, CycleThroughAutoScroll>();
  r.Add<ContentSizeFitterExtended, ChangeSizeOfParent, OnRectTransformChangeExpose, MinMaxLayoutController,
        PositionTracker, ScaleTracker, SafeAreaFitter, FillScreenRect, FillGridBackgroundWithPlaceholders>();
  r.Add<GenericLevelView>();
  // FeedbackButtonHelper is the second type in these lists whose config variables are registered
  // below.
  r.Add<ViewInteractionTracker, ShowMessageBoxHelper, ShowMessageHelper, FeedbackButtonHelper, CopyToClipboardFromText,
        SliderAddValue>();
  r.Add<SharedControllers, DropdownListView, DropdownButtonsListController>();
  r.Add<WorldSpaceAnchor>();
  // Notification types are spread over this call and the next ones: PopupNotificationController is
  // here, NotificationController and PinnedNotificationController follow in the next call, and the
  // HUD and list controllers come after those.
  r.Add<NpcMessageView, NpcMessageController, PopupNotificationController, PopupMessageController>();
  r.Add<HintBoxController, NotificationController, PinnedNotificationController, UiElementComponent,
        UiElementsStateManager>();
  r.Add<HudNotificationsController, ListNotificationController, NotificationsListener, QuestNotificationListener>();
  r.Add<DistanceMeterView, DistanceMeterController>();
  // The three parts add to the same registry, after the shared types above. Code that calls
  // RegisterTypes must not call them as well, or their types would be registered twice.
  RegisterItemsTypes(r);
  RegisterShelterTypes(r);
  RegisterRaidTypes(r);
}

// Each call names the implementation first and then the interface it is registered with. Keep that
// order for a new repository.
void RegisterRepositories(core::RepositoryList& repositories) {
  repositories.Add<TabBarConfigurationDataRepository, ITabBarConfigurationDataRepository>();
  repositories.Add<SocialButtonsSettingsRepository, ISocialButtonsSettingsRepository>();
}

// Must run before code that reads these variables. It creates no screens: the two classes are
// called through static functions, so no controller has to exist yet.
void RegisterConfigVars(core::ConfigVarManager& vars) {
  FeedbackButtonHelper::RegisterConfigVars(vars);
  NicknameSettingsController::RegisterConfigVars(vars);
  // The parts register the variables of their own areas. As with the types, calling them again
  // from outside would repeat the registration.
  RegisterItemsConfigVars(vars);
  RegisterShelterConfigVars(vars);
  RegisterRaidConfigVars(vars);
}

// These systems are not in the lists of RegisterTypes, so a new system of this kind needs an entry
// here.
void RegisterSystems(engine::SystemRegistry& r) {
  r.Add<HighlightWaypointUpdateSystem, HighlightWaypointHandleSystem, TutorialInteractiveObjectLookingSystem,
        HighlightAttentionMarkerUpdateSystem, HighlightZoneMarkerUpdateSystem>();
}

}  // namespace ui
