#pragma once

#include <optional>

#include "battle/rules/control/AimAssist.h"
#include "battle/rules/control/FiringAids.h"
#include "battle/rules/control/WaitingRequest.h"
#include "battle/rules/input/VirtualButton.h"
#include "battle/rules/state/UserCommands.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
struct GamePreferences;
}  // namespace core

namespace battle {

class ICameraManager;
class InputManager;
struct CharacterCommands;
struct InputReadback;
struct RecoilTakeover;

// Makes the player's command for the current tick, and puts it into the engine::CommandRing of the player's character:
// from there the network sends it, and the prediction plays it. Does nothing without services.
class SampleUserInputSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(SampleUserInputSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  // Whether the input actions control the character in this frame. With false the user interface has the input, and the
  // character stands still and keeps its view.
  bool SampleInput = true;

  // Sends an interaction that the player has chosen on the screen, which may be aimed at another player. While one is
  // sent, or a shot isn't over yet, the next one waits; further ones are dropped.
  void AddInteractiveObjectActionIndex(int32_t index) {
    if (!_chosenAction) _chosenAction = index;
  }
  void SetTargetPlayerId(int32_t playerId) { _targetPlayerId = playerId; }
  // Call it when the player ends the character's current action.
  void SetActionFinished(bool value) { _actionFinished.SetState(value); }

  // Whether automatic shooting waits only because the target is too far away to be shot from the hip.
  bool AutoShootBlockedByHipLimitedDistance() const { return _autoShoot && _autoShoot->BlockedByHipLimitedDistance(); }

  // Whether weapons may help the player to aim: not in the tutorial, and not when he looks around with a mouse.
  bool IsAimAssistEnabled() const;
  void EnableTutorialMode() { _isTutorial = true; }

  // In the shelter, characters only walk around and use objects.
  void EnableShelterMode() { _isShelterMode = true; }

  // Enable or disable the player's actions until another call changes the same ones. They need the system's services.
  void DisableGameplayInput() const;
  void DisableOpenInventoryInput() const;
  void EnableMoveInput() const;
  void DisableMoveInput() const;
  bool IsMoveInputEnabled() const;
  void EnableLookInput() const;
  void DisableLookInput() const;
  void EnableSprintInput() const;
  void EnableSwitchAimModeInput() const;
  void EnableFireInput() const;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  void RunFiringAids(engine::Entity character, const InputReadback& readback);
  void SampleButtons(UserCommands& commands, uint32_t tick, Weapon::Action weaponAction);
  void SampleActions(UserCommands& commands, uint32_t tick, Weapon::Action weaponAction);
  bool ContinueAction(UserCommands& commands, uint32_t tick);
  bool StartAction(UserCommands& commands, uint32_t tick, Weapon::Action weaponAction);
  void SampleMovement(UserCommands& commands, float walkSpeed) const;
  void SampleLook(engine::Entity character, UserCommands& commands, const InputReadback& readback,
                  RecoilTakeover& taken);
  void AssistAim(engine::Entity character, engine::Vec2& look);

  engine::EntityQuery _characters;
  InputManager* _input = nullptr;
  const core::GamePreferences* _preferences = nullptr;
  core::EventManager* _eventManager = nullptr;
  const ICameraManager* _cameras = nullptr;  // null in programs without cameras
  bool _isShelterMode = false;
  bool _isTutorial = false;
  bool _looksWithMouse = true;  // else with the stick of a gamepad; means nothing on touch screens
  std::optional<RightFireButtonController> _rightFireButton;
  std::optional<AutoShootController> _autoShoot;
  std::optional<AimAssistController> _aimAssist;
  std::optional<WeaponAutoReloadAndAutoSwapController> _autoReloadAndSwap;
  WaitingRequest _waitingRequest;

  std::optional<int32_t> _chosenAction;
  std::optional<int32_t> _sentAction;
  int32_t _sentTargetPlayerId = -1;
  int32_t _sentCount = 0;  // for how many ticks the interaction was sent
  uint32_t _lastSentTick = 0;
  int32_t _targetPlayerId = -1;
  VirtualButton _actionFinished;
};

}  // namespace battle
