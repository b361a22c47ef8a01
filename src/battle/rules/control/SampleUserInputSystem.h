#pragma once

#include <optional>

#include "battle/rules/control/FiringAids.h"
#include "battle/rules/input/UserCommands.h"
#include "battle/rules/input/VirtualButton.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
struct GamePreferences;
}  // namespace core

namespace battle {

class InputManager;
struct CharacterCommands;
struct InputReadback;
struct RecoilTakeover;

// Makes the player's command for the tick that is played, and puts it into the engine::CommandRing of the character
// under his control: from there the network sends it, and the prediction plays it. Without services it does nothing.
class SampleUserInputSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(SampleUserInputSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  // Whether keys and fingers count in this frame, or the user interface has them. Without them the character stands
  // still and looks where it did.
  bool SampleInput = true;

  // The player has chosen an interaction on the screen, which may be aimed at another player. While one is sent, others
  // wait; of those that wait only the first is sent.
  void AddInteractiveObjectActionIndex(int32_t index) {
    if (!_chosenAction) _chosenAction = index;
  }
  void SetTargetPlayerId(int32_t playerId) { _targetPlayerId = playerId; }
  // The player ends what the character is doing.
  void SetActionFinished(bool value) { _actionFinished.SetState(value); }

  // Automatic shooting waits, only because the target is too far away to be shot from the hip.
  bool AutoShootBlockedByHipLimitedDistance() const { return _autoShoot && _autoShoot->BlockedByHipLimitedDistance(); }

  // At home characters only go around and use things.
  void EnableShelterMode() { _isShelterMode = true; }

  // What the player can do: these stay until something else switches the same actions. They need its services.
  void DisableGameplayInput() const;
  void DisableOpenInventoryInput() const;
  void EnableMoveInput() const;
  void DisableMoveInput() const;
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
  void SampleButtons(UserCommands& commands, uint32_t tick);
  void SampleActions(UserCommands& commands, uint32_t tick);
  bool ContinueAction(UserCommands& commands, uint32_t tick);
  bool StartAction(UserCommands& commands, uint32_t tick);
  void SampleMovement(UserCommands& commands, float walkSpeed) const;
  void SampleLook(UserCommands& commands, const CharacterCommands& before, const InputReadback& readback,
                  RecoilTakeover& taken) const;

  engine::EntityQuery _characters;
  InputManager* _input = nullptr;
  const core::GamePreferences* _preferences = nullptr;
  core::EventManager* _eventManager = nullptr;
  bool _isShelterMode = false;
  std::optional<RightFireButtonController> _rightFireButton;
  std::optional<AutoShootController> _autoShoot;
  std::optional<WeaponAutoReloadAndAutoSwapController> _autoReloadAndSwap;

  std::optional<int32_t> _chosenAction;
  std::optional<int32_t> _sentAction;
  int32_t _sentCount = 0;  // on how many ticks
  uint32_t _lastSentTick = 0;
  int32_t _targetPlayerId = -1;
  VirtualButton _actionFinished;
};

}  // namespace battle
