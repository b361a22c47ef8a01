/*
 * Passes the classes of the in-raid interface to the type registry: guidance markers, compass and
 * map legend, HUD, damage and sound feedback, looting and the end of the game. A second function
 * gives five classes the chance to register config vars. Neither function keeps state or reads
 * what the other did, so this file sets no order between them. Only two classes,
 * CrosshairController and InGameHudView, take part in both.
 */
#include "engine/types/TypeRegistry.h"
#include "ui/Register.h"
#include "ui/guidance/HighlightAttentionMarkerManager.h"
#include "ui/guidance/HighlightRequesterController.h"
#include "ui/guidance/HighlightWaypointUpdateSystem.h"
#include "ui/guidance/HighlightZoneMarkerManager.h"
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
#include "ui/hud/InGameHudView.h"
#include "ui/hud/InGameMenuController.h"
#include "ui/hud/InGameUiController.h"
#include "ui/hud/InteractionProgressButtonController.h"
#include "ui/hud/InteractiveObjectActionsListController.h"
#include "ui/hud/InteractiveObjectActionsListView.h"
#include "ui/hud/InteractiveObjectPointerController.h"
#include "ui/hud/NoiseIndicator.h"
#include "ui/hud/SoundSourceView.h"
#include "ui/hud/SoundVisualization.h"
#include "ui/hud/StatusEffects.h"
#include "ui/navigation/FullMapSwitchController.h"
#include "ui/navigation/HorizontalCompassView.h"
#include "ui/navigation/MapLegend.h"
#include "ui/navigation/NavigationSystemController.h"

namespace ui {

void RegisterRaidTypes(engine::TypeRegistry& r) {
  r.Add<CoreTutorialHudController, WaypointDirectionHintsController, WaypointDrawer>();
  r.Add<AttentionMarkersArea, HighlightRequesterController, CompassBarElement, IndicatorElement, MinimapElement,
        RadiusToScale>();
  // The three MapLegend classes have no headers named after them; the include list has just
  // MapLegend.h for that name.
  r.Add<HorizontalCompassSegmentView, HorizontalCompassView, FullMapSwitchController, MapLegendEntryView, MapLegendView,
        MapLegendController, NavigationSystemController>();
  // CrosshairController and InGameHudView are named again in RegisterRaidConfigVars. Whoever
  // removes one of them has to edit both functions.
  r.Add<InGameUiController, InGameHudController, InGameHudView, CrosshairCollectionAsset, CrosshairController,
        ObstacleWarningControllerView, HudArmorBarController, HudStaminaController, HudWeaponGlowController,
        ShowSprintController, InteractionProgressButtonController, InGameMenuController, SessionTimerView,
        SessionTimerController, ExitTimerController, ConnectionStatusView, ConnectionIssuesController>();
  // DamageReactionSettingsContainerAsset, like CrosshairCollectionAsset above, goes through the
  // same Add as the views and controllers; the lists make no distinction between kinds of class.
  r.Add<HitRegistrationView, HitRegistrationController, DamageReactionSettingsContainerAsset, DamageDirectionView,
        DirectDamageDirectionsController, OnScreenDamageView, DamageOverlayController, DigitalEqualizerView,
        SoundSourceView, SoundVisualizationView, SoundVisualizationController, NoiseIndicatorView,
        NoiseIndicatorController>();
  // The two element views that match the body part and overload controllers are not in this file
  // but at the end of RegisterItemsTypes.
  r.Add<InteractiveObjectActionsListView, InteractiveObjectActionsListController, InteractiveObjectPointerController,
        CharacterStatusEffectController, BodyPartStatusEffectController, OverloadStatusEffectController,
        EndSessionStatisticElementController, EndGameEarnedExperienceView, EndGameEarnedExperienceController,
        EndGameTutorialController>();
  r.Add<CharacterTabsController, CharacterLootingController, CharacterDissectingController>();
}

// Each call names a member of the class, which needs the full class definition. A forward
// declaration cannot replace any of these five headers.
void RegisterRaidConfigVars(core::ConfigVarManager& vars) {
  CrosshairController::RegisterConfigVars(vars);
  InGameHudView::RegisterConfigVars(vars);
  // This class and the two below are in no Add list of this file. They take part only through
  // their config vars, so their includes have to stay although RegisterRaidTypes never names them.
  HighlightWaypointUpdateSystem::RegisterConfigVars(vars);
  QuestGuidelineManager::RegisterConfigVars(vars);
  TutorialInteractiveObjectLookingSystem::RegisterConfigVars(vars);
}

}  // namespace ui
