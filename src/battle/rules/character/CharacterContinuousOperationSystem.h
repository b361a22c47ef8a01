#pragma once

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

// Keeps the ContinuousOperationState of characters, following the events of the operations on items that their players
// run. The characters show them in their own update, and many operations wait until the character is ready.
class CharacterContinuousOperationSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterContinuousOperationSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  // From now on, operations that this side runs for its own player aren't shown.
  void EnableShelterMode() { _isShelterMode = true; }

 private:
  void OnDestroy() override;

  void HandleStarted(const items::ContinuousOperationStartedEventArgs& eventArgs);
  void HandleChanged(const items::ContinuousOperationChangedEventArgs& eventArgs);
  void HandleFinished(const items::ContinuousOperationFinishedEventArgs& eventArgs);
  std::optional<int32_t> FindPlayerId(const core::ConnectionIdPtr& connection) const;
  core::UniqueId FindTemplateOfOwnItem(engine::Entity character, const core::UniqueId& itemId) const;
  uint32_t CurrentTick() const;

  core::EventManager* _eventManager = nullptr;
  const IInteractionDataRepository* _interactions = nullptr;
  bool _isShelterMode = false;
};

namespace ContinuousOperationUtils {

// For a player whose connection is gone: the character stops showing the player's operation at once.
void AbortContinuousOperation(engine::World& world, engine::Entity character);

}  // namespace ContinuousOperationUtils
}  // namespace battle
