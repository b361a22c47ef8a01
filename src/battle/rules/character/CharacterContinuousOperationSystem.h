#pragma once

#include "battle/rules/character/CharacterAnimationSettingsData.h"
#include "core/wire/IConnectionId.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/events/ContinuousOperationEvents.h"

namespace core {
class EventManager;
}

namespace battle {

class BattleSession;
class IInteractionDataRepository;

// Shows on characters the operations on items that their players run, following the events of these operations: the
// character gets ready, works, and takes its hands back. Many operations wait until the character is ready.
class CharacterContinuousOperationSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterContinuousOperationSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  // From now on, operations that this side runs for its own player aren't shown.
  void EnableShelterMode() { _isShelterMode = true; }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  void HandleStarted(const items::ContinuousOperationStartedEventArgs& eventArgs);
  void HandleChanged(const items::ContinuousOperationChangedEventArgs& eventArgs);
  void HandleFinished(const items::ContinuousOperationFinishedEventArgs& eventArgs);
  std::optional<int32_t> FindPlayerId(const core::ConnectionIdPtr& connection) const;
  // Moves the character on to the next action of the operation.
  void UpdateAction(engine::Entity character);
  bool NeedsFreeHands(engine::Entity character) const;
  // Frees the character for other actions.
  void Deactivate(engine::Entity character);
  core::UniqueId FindTemplateOfOwnItem(engine::Entity character, const core::UniqueId& itemId) const;
  uint32_t CurrentTick() const;

  engine::EntityQuery _characters;
  core::EventManager* _eventManager = nullptr;
  const IInteractionDataRepository* _interactions = nullptr;
  const ICharacterAnimationSettingsDataRepository* _animationSettings = nullptr;
  bool _isShelterMode = false;
};

namespace ContinuousOperationUtils {

// For a player whose connection is gone: the character stops showing the player's operation at once.
void AbortContinuousOperation(engine::World& world, engine::Entity character);

}  // namespace ContinuousOperationUtils
}  // namespace battle
