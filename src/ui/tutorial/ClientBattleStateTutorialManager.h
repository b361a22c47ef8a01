#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/entity/Worlds.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/EntryPoints.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/guidance/TutorialStage.h"

namespace battle {
class AnalyticManager;
class BattleSession;
class ClientSessionQuestManager;
class DisableInputZoneUpdateSystem;
class SampleUserInputSystem;
class TutorialActivatedObject;
class TutorialLookAtCubesObjectiveSystem;
class TutorialMoveForwardObjectiveSystem;
}  // namespace battle
namespace core {
class EventManager;
class OperationProcessor;
}  // namespace core
namespace meta {
class AbstractQuestStage;
class Quest;
class QuestUpdatedEventArgs;
}  // namespace meta

namespace ui {

class CoreTutorialHudController;
class LocalizationHelper;
class ShowHintBoxEventArgs;
class TutorialInteractiveObjectLookingSystem;
class UiManager;

// Leads a new player through the first raid. A quest contains the steps: after each of its stages, this class enables
// more of the player's actions, and shows the next step. Confirms steps to the server that only clients can check.
//
// Before InitializeTutorial, only shows and hides objects for the quest.
class ClientBattleStateTutorialManager final : public engine::IStartable, public engine::ITickable {
 public:
  ClientBattleStateTutorialManager(battle::BattleSession& battleSession, core::EventManager& eventManager,
                                   UiManager& uiManager, core::OperationProcessor& operationSender,
                                   battle::AnalyticManager& analyticManager,
                                   const LocalizationHelper& localizationHelper);
  ~ClientBattleStateTutorialManager() override;

  // Hides the objects that the quest will show later.
  void Start() override;
  // Call it whenever the player has got a character. The player's only quest has to be the tutorial's.
  void InitializeTutorial(const battle::ClientSessionQuestManager& questManager, CoreTutorialHudController& tutorialHud,
                          engine::World& world, engine::Entity playerEntity,
                          TutorialInteractiveObjectLookingSystem& tutorialInteractiveObjectLookingSystem);
  void Tick() override;

  CoreTutorialHudController* TutorialHudController() const { return _tutorialHudController.Get(); }

  void OnTutorialStageCompleted(meta::TutorialStage tutorialStage);
  void OnObjectAction(meta::ObjectActionEventArgs::Action action, int32_t objectId) const;

 private:
  void EnableTutorialMode();
  void SetupSystems(engine::Entity playerEntity);

  void ConfirmObjectiveProgress() const;
  void HandleTutorialQuestUpdatedEvent(const meta::QuestUpdatedEventArgs& eventArgs);
  void HandleShowHintBoxEvent(const ShowHintBoxEventArgs& eventArgs);

  // With true, the note about the current step is shown in front of hints, too.
  void SwitchQuestNotificationParent(bool isOverlay);
  void PushQuestNotification(const meta::AbstractQuestStage* stage, bool isComplete, std::function<void()> callback,
                             bool isPinned, float overridePauseTime) const;
  void PushCurrentStageNotification() const;

  battle::BattleSession& _battleSession;
  core::EventManager& _eventManager;
  UiManager& _uiManager;
  core::OperationProcessor& _operationSender;
  battle::AnalyticManager& _analyticManager;
  const LocalizationHelper& _localizationHelper;
  std::vector<engine::Ref<battle::TutorialActivatedObject>> _tutorialActivatedObjects;

  // --- Set by InitializeTutorial

  engine::WorldRef _world;
  engine::Ref<CoreTutorialHudController> _tutorialHudController;
  battle::SampleUserInputSystem* _sampleUserInputSystem = nullptr;
  battle::DisableInputZoneUpdateSystem* _disableInputZoneUpdateSystem = nullptr;
  TutorialInteractiveObjectLookingSystem* _tutorialInteractiveObjectLookingSystem = nullptr;
  battle::TutorialLookAtCubesObjectiveSystem* _lookAtCubesSystem = nullptr;
  battle::TutorialMoveForwardObjectiveSystem* _moveForwardSystem = nullptr;
  engine::EntityQuery _cubeLookingQuery;
  std::shared_ptr<const meta::Quest> _tutorialQuest;
  const meta::AbstractQuestStage* _announcedStage = nullptr;  // the stage whose completion was shown last
  engine::Ref<engine::SceneObject> _questNotificationParent;
  bool _inputLockedAtSpawn = false;
  bool _initialized = false;
};

}  // namespace ui
