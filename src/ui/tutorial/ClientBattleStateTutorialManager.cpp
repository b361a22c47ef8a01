/*
 * Steers the tutorial battle on the client: which input is allowed, which zones block it, which
 * objective system runs and what the HUD announces. Events drive it. Completed stages unlock input
 * and zones step by step, quest updates lead to notifications, and hint boxes borrow the
 * notification for their overlay. The subscriptions start in the constructor, but the systems, the
 * quest and the HUD arrive with InitializeTutorial, so handlers check what is already there. Tick
 * refreshes the looking progress and the usable controls.
 */
#include "ui/tutorial/ClientBattleStateTutorialManager.h"

#include <algorithm>

#include "battle/client/services/AnalyticManager.h"
#include "battle/raid/tutorial/TutorialLookAtCubesObjectiveSystem.h"
#include "battle/raid/tutorial/TutorialMoveForwardObjectiveSystem.h"
#include "battle/raid/tutorial/TutorialObjects.h"
#include "battle/rules/control/DisableInputZones.h"
#include "battle/rules/control/SampleUserInputSystem.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ClientSessionQuestManager.h"
#include "battle/rules/session/QuestMessages.h"
#include "battle/rules/state/UserCommands.h"
#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "core/wire/OperationProcessor.h"
#include "engine/base/Error.h"
#include "engine/scene/Scenes.h"
#include "items/equipment/Equipment.h"
#include "meta/quests/Quest.h"
#include "meta/quests/QuestEvents.h"
#include "net/world/SystemGroups.h"
#include "ui/framework/QuestTexts.h"
#include "ui/guidance/TutorialInteractiveObjectLookingSystem.h"
#include "ui/hud/CoreTutorialHudController.h"
#include "ui/notifications/PinnedNotificationController.h"
#include "ui/screens/HintBoxManager.h"
#include "ui/screens/UiManager.h"

namespace ui {

using meta::TutorialStage;

namespace {

// Passed for the pinned notification of the current stage, where no stage supplies its own pause
// time.
constexpr float kDefaultPauseTime = -1;

// The map's ids of the zones in which the player has no input.
constexpr int32_t kSpawnZone = -1;
// Active from the end of the calibration until the pistol is picked up.
constexpr int32_t kTableZone = 0;
// Active from the pistol's pickup until the door is opened.
constexpr int32_t kDoorZone = 1;
// Activated once the bot is disconnected. The door stage has already deactivated the earlier zones
// by then.
constexpr int32_t kBotZone = 2;

}  // namespace

// Keeps references to all arguments, so they have to outlive this object. The destructor still
// uses the event manager.
ClientBattleStateTutorialManager::ClientBattleStateTutorialManager(battle::BattleSession& battleSession,
                                                                   core::EventManager& eventManager,
                                                                   UiManager& uiManager,
                                                                   core::OperationProcessor& operationSender,
                                                                   battle::AnalyticManager& analyticManager,
                                                                   const LocalizationHelper& localizationHelper)
    : _battleSession(battleSession),
      _eventManager(eventManager),
      _uiManager(uiManager),
      _operationSender(operationSender),
      _analyticManager(analyticManager),
      _localizationHelper(localizationHelper) {
  // Looking at the cubes and moving forward are noticed on the client, and both events send the
  // same confirmation message.
  _eventManager.Subscribe<battle::PlayerLookedAtCubesInTutorialEventArgs>(
      [this](const auto&) { ConfirmObjectiveProgress(); }, this);
  _eventManager.Subscribe<battle::PlayerMovedForwardEventArgs>([this](const auto&) { ConfirmObjectiveProgress(); },
                                                               this);
  _eventManager.Subscribe<meta::ObjectActionEventArgs>(
      [this](const auto& eventArgs) { OnObjectAction(eventArgs.ObjectAction, eventArgs.ObjectId); }, this);
  _eventManager.Subscribe<meta::TutorialStageCompletedEventArgs>(
      [this](const auto& eventArgs) { OnTutorialStageCompleted(eventArgs.TutorialStage); }, this);
  _eventManager.Subscribe<meta::QuestUpdatedEventArgs>(
      [this](const auto& eventArgs) { HandleTutorialQuestUpdatedEvent(eventArgs); }, this);
  _eventManager.Subscribe<ShowHintBoxEventArgs>([this](const auto& eventArgs) { HandleShowHintBoxEvent(eventArgs); },
                                                this);
}

ClientBattleStateTutorialManager::~ClientBattleStateTutorialManager() {
  // Comes first, so that no event can reach an object that is being taken apart.
  _eventManager.UnsubscribeByKey(this);
  if (const CoreTutorialHudController* hud = TutorialHudController()) hud->StopAnimations();
  // The world may be gone before this object, and the system is unset if InitializeTutorial never
  // ran.
  if (engine::World* world = _world.Get(); world && _lookAtCubesSystem) world->Destroy(*_lookAtCubesSystem);
}

// Collects the objects before switching them off. OnObjectAction finds its targets only in this
// list, so objects that appear in a scene later are not reached.
void ClientBattleStateTutorialManager::Start() {
  for (auto* object : engine::FindAllInScenes<battle::TutorialActivatedObject>()) {
    _tutorialActivatedObjects.emplace_back(object);
    object->Object().SetActive(false);
  }
}

// May be called again during the same battle. A later call takes over the quest, the world, the
// looking system and the player entity, but leaves input, zones and HUD as the player's progress
// has set them.
void ClientBattleStateTutorialManager::InitializeTutorial(
    const battle::ClientSessionQuestManager& questManager, CoreTutorialHudController& tutorialHud, engine::World& world,
    engine::Entity playerEntity, TutorialInteractiveObjectLookingSystem& tutorialInteractiveObjectLookingSystem) {
  const std::vector<meta::QuestPtr>& quests = questManager.GetPlayerQuests()->ActiveQuests;
  // The rest of the class follows a single quest, so both none and several are refused before
  // anything is changed.
  if (quests.size() != 1) throw engine::InvalidOperation("The player has to have one quest in the tutorial");
  _tutorialQuest = quests.front();
  _world = world;
  _tutorialInteractiveObjectLookingSystem = &tutorialInteractiveObjectLookingSystem;
  if (_initialized) return _lookAtCubesSystem->SetPlayerEntity(playerEntity);

  _tutorialHudController = &tutorialHud;
  // Has to be found before EnableTutorialMode, which uses it at once.
  _sampleUserInputSystem = world.Find<battle::SampleUserInputSystem>();
  EnableTutorialMode();
  // Also finds the zone system that is needed a few lines below to activate the spawn zone.
  SetupSystems(playerEntity);
  _cubeLookingQuery = world.NewQuery().All<battle::CubeLookingProcess>();
  tutorialHud.PrepareHudForTutorial();
  _disableInputZoneUpdateSystem->ActivateTriggerZone(kSpawnZone);
  // Set last, because OnTutorialStageCompleted takes it as proof that the systems exist.
  _initialized = true;
}

// The player starts out able to look around but not to walk, open the inventory or use gameplay
// input. Moving comes back with CalibrationFinished and firing with GetCloserToTarget.
void ClientBattleStateTutorialManager::EnableTutorialMode() {
  _sampleUserInputSystem->DisableGameplayInput();
  _sampleUserInputSystem->DisableOpenInventoryInput();
  _sampleUserInputSystem->DisableMoveInput();
  _sampleUserInputSystem->EnableSprintInput();
  _sampleUserInputSystem->EnableSwitchAimModeInput();
  _sampleUserInputSystem->EnableLookInput();
  // Remembered for the first hint box, which adjusts the input once and clears the flag.
  _inputLockedAtSpawn = true;
}

void ClientBattleStateTutorialManager::SetupSystems(engine::Entity playerEntity) {
  engine::World& world = *_world.Get();
  auto& group = world.GetOrCreate<net::AfterPredictionSystemGroup>();
  // GetOrCreate reuses a system that the world already has, so there is no second one reporting
  // the same objective.
  _lookAtCubesSystem = &world.GetOrCreate<battle::TutorialLookAtCubesObjectiveSystem>();
  _lookAtCubesSystem->InitializeFrom(_eventManager, playerEntity);
  group.Append(*_lookAtCubesSystem);
  _moveForwardSystem = &world.GetOrCreate<battle::TutorialMoveForwardObjectiveSystem>();
  _moveForwardSystem->InitializeFrom(_battleSession, _eventManager);
  group.Append(*_moveForwardSystem);
  // Stays off until the calibration is finished, or moving could be reported before its stage has
  // begun.
  _moveForwardSystem->SetEnabled(false);
  _disableInputZoneUpdateSystem = world.Find<battle::DisableInputZoneUpdateSystem>();
}

void ClientBattleStateTutorialManager::Tick() {
  CoreTutorialHudController* hud = TutorialHudController();
  if (!hud) return;
  // Turns the looking time into a percentage: 1.5 of a LookingTime of 2 gives 75. If several cubes
  // match, the last one visited sets the value.
  Each(_cubeLookingQuery, [&](engine::Entity cube) {
    const float timer = _world.Get()->Get<battle::CubeLookingProcess>(cube)->LookingTimer;
    hud->SetProgress(timer * 100 / _lookAtCubesSystem->LookingTime);
  });
  // Without a cube being looked at, the loop above sets nothing, and the progress is hidden here.
  hud->ShowProgress(!_cubeLookingQuery.IsEmpty());
  const items::Equipment* worn = _battleSession.GetPlayerEquipment(_battleSession.GetLocalPlayerId());
  // One item in any selectable slot is enough. A player without equipment counts as unarmed.
  const bool isArmed = worn && std::ranges::any_of(battle::kSelectableSlots, [worn](items::EquipmentSlotType slotType) {
                         return worn->GetItemFromSlot(slotType) != nullptr;
                       });
  hud->ShowUsableControls(_sampleUserInputSystem->IsMoveInputEnabled(), isArmed);
}

// --- Progress of the tutorial quest

void ClientBattleStateTutorialManager::ConfirmObjectiveProgress() const {
  _operationSender.Send(battle::ClientObjectiveProgressConfirmationMessage(), nullptr);
}

void ClientBattleStateTutorialManager::OnObjectAction(meta::ObjectActionEventArgs::Action action,
                                                      int32_t objectId) const {
  using Action = meta::ObjectActionEventArgs::Action;
  // The references can become empty when their objects are destroyed, so they are tested before
  // the id is read.
  const auto found = std::ranges::find_if(_tutorialActivatedObjects,
                                          [&](const auto& object) { return object && object->Id() == objectId; });
  // Events for objects outside the tutorial's list are ignored, and this comes before the action
  // is checked. An unexpected action therefore throws only for a listed object.
  if (found == _tutorialActivatedObjects.end()) return;
  if (action != Action::Activate && action != Action::Deactivate) throw engine::OutOfRange("action");
  found->Get()->Object().SetActive(action == Action::Activate);
}

// Called by the event and also directly by HandleShowHintBoxEvent for the welcome messages.
void ClientBattleStateTutorialManager::OnTutorialStageCompleted(TutorialStage tutorialStage) {
  // Reported even before initialization, whereas the effects below need the systems.
  _analyticManager.TutorialStageCompleted(tutorialStage);
  if (!_initialized) return;
  switch (tutorialStage) {
    case TutorialStage::CalibrationFinished:
      // Activates the zone in the same step that allows walking, so the table zone is in force as
      // soon as the player can move.
      _disableInputZoneUpdateSystem->ActivateTriggerZone(kTableZone);
      _sampleUserInputSystem->EnableMoveInput();
      _moveForwardSystem->SetEnabled(true);
      break;
    case TutorialStage::TableReached:
      _tutorialInteractiveObjectLookingSystem->DestroyPistolBlockingShape();
      break;
    case TutorialStage::PistolPickedUp:
      // Removes the table zone before the door zone takes its place.
      _disableInputZoneUpdateSystem->DeactivateTriggerZones();
      _disableInputZoneUpdateSystem->ActivateTriggerZone(kDoorZone);
      if (const CoreTutorialHudController* hud = TutorialHudController()) hud->HideTutorialCrosshair();
      break;
    case TutorialStage::DoorOpened:
      _disableInputZoneUpdateSystem->DeactivateTriggerZones();
      break;
    case TutorialStage::BotDisconnected:
      _disableInputZoneUpdateSystem->ActivateTriggerZone(kBotZone);
      break;
    case TutorialStage::MoveForwardFinished:
      // Its objective is done, so the system stops watching the movement.
      _moveForwardSystem->SetEnabled(false);
      break;
    case TutorialStage::GetCloserToTarget:
      _sampleUserInputSystem->EnableFireInput();
      break;
    // The remaining stages change nothing here. The two welcome messages, for example, end with
    // the analytics call.
    default:
      break;
  }
}

void ClientBattleStateTutorialManager::HandleTutorialQuestUpdatedEvent(const meta::QuestUpdatedEventArgs& eventArgs) {
  // The quest is unset until InitializeTutorial, and updates of other quests are not for the
  // tutorial.
  if (!_tutorialQuest || eventArgs.Id != _tutorialQuest->Id) return;
  const meta::QuestProgress progress = _tutorialQuest->GetCurrentProgress();
  // A quest without a current stage is completed, and nothing more is announced for it.
  if (!progress.GetCurrentStageIfNotCompleted()) return;
  // When the quest enters its second stage, this yields the first, which is announced and stored.
  // Further progress in the second stage yields the first again and is skipped. Stages without
  // objectives are passed over, as there would be nothing to show.
  const meta::AbstractQuestStage* completed =
      meta::QuestExtensions::GetPreviousStageWithObjectives(*_tutorialQuest, progress.CurrentStageIndex);
  // Announces a completed stage once, not again when the next stage makes progress.
  if (std::exchange(_announcedStage, completed) == completed || !completed) return;
  // Stays empty unless the completed stage asks for it. Otherwise the notification of the new
  // stage follows when that of the completed one calls back.
  std::function<void()> showNext;
  if (completed->NeedShowNextStageNotificationAutomaticallyForTutorial())
    showNext = [this] { PushCurrentStageNotification(); };
  PushQuestNotification(completed, true, std::move(showNext), false, completed->OverrideNotificationTimeForTutorial());
}

// --- Hints and notifications

void ClientBattleStateTutorialManager::HandleShowHintBoxEvent(const ShowHintBoxEventArgs& eventArgs) {
  const CoreTutorialHudController* hud = TutorialHudController();
  if (!hud) return;
  // Puts the notification on the overlay before the hint box is shown there.
  SwitchQuestNotificationParent(true);
  HintBoxController::Configuration configuration = eventArgs.Configuration;
  // Only the last box of a series gives the notification back, so it stays on the overlay between
  // boxes. The original callback is moved into the lambda before the lambda takes its place in the
  // configuration.
  if (eventArgs.IsLast)
    configuration.CloseCallback = [this, callback = std::move(configuration.CloseCallback)] {
      // The original callback runs first, then the notification returns to its place, and only
      // then does it get the text of the current stage.
      if (callback) callback();
      SwitchQuestNotificationParent(false);
      PushCurrentStageNotification();
    };
  HintBoxController& hintBox = hud->ShowHintBox(eventArgs.Message, configuration);
  hintBox.Object().SetActive(false);
  _uiManager.ShowModalWithFade(hintBox, configuration.BackgroundOpacity);
  // True only for the first box after the tutorial mode began. Doing this for later boxes would
  // take away the movement that CalibrationFinished has allowed.
  if (std::exchange(_inputLockedAtSpawn, false)) {
    _sampleUserInputSystem->EnableLookInput();
    _sampleUserInputSystem->DisableMoveInput();
  }
  // Hint boxes count as welcome messages only during the first stage, whose index is 0. The last
  // box of the series reports the second message, and any earlier box reports the first.
  if (_tutorialQuest->Root.GetActiveStageIndex() == 0)
    OnTutorialStageCompleted(eventArgs.IsLast ? TutorialStage::ShownWelcomeMessage2
                                              : TutorialStage::ShownWelcomeMessage1);
}

void ClientBattleStateTutorialManager::SwitchQuestNotificationParent(bool isOverlay) {
  PinnedNotificationController& notification = TutorialHudController()->GetNotificationController();
  // Remembers the parent once, before the first move. With two boxes in a row, reading it again
  // would store the overlay as the parent, and the notification would never return to the HUD.
  if (!_questNotificationParent) _questNotificationParent = notification.Object().Parent();
  if (isOverlay) {
    _uiManager.ShowModalWithoutRegistration(notification);
  } else {
    notification.Object().SetParent(_questNotificationParent.Get(), false);
  }
}

void ClientBattleStateTutorialManager::PushQuestNotification(const meta::AbstractQuestStage* stage, bool isComplete,
                                                             std::function<void()> callback, bool isPinned,
                                                             float overridePauseTime) const {
  const CoreTutorialHudController* hud = TutorialHudController();
  // Only the first objective of a stage is announced. Without a HUD or a stage there is none.
  const meta::QuestObjective* objective = hud && stage ? stage->GetObjective(0) : nullptr;
  if (objective) {
    // Works on a copy, because the progress values are written into the text and the quest's own
    // data has to keep its placeholders.
    engine::LocalizedString description;
    core::LocalizationUtils::CopyFrom(description, objective->Data->LocalizedDescription);
    QuestUtils::LocalizeObjective(description, objective, _localizationHelper, objective->Progress(),
                                  objective->TargetProgress());
    hud->PushQuestNotification(stage->Data.StageLocalizedDescription, description, isComplete, std::move(callback),
                               isPinned, overridePauseTime);
  } else if (callback) {
    // With nothing to show, the callback runs at once. A completed stage without a notification
    // would otherwise hold back that of the next stage.
    callback();
  }
}

// Once the quest is completed the stage is null, and the call has no effect because the callback
// is empty too.
void ClientBattleStateTutorialManager::PushCurrentStageNotification() const {
  PushQuestNotification(_tutorialQuest->GetCurrentProgress().GetCurrentStageIfNotCompleted(), false, {}, true,
                        kDefaultPauseTime);
}

}  // namespace ui
