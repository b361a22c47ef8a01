/*
 * Adds up the horizontal distance that the local player's living character moves and publishes one
 * event whenever a whole metre is full. OnCreate builds the query and InitializeFrom hands over
 * the session and the publisher. OnUpdate uses both pointers without a null check, so
 * InitializeFrom must run before the first update that finds a character.
 */
#include "battle/raid/tutorial/TutorialMoveForwardObjectiveSystem.h"

#include "battle/rules/locomotion/CharacterMovement.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "core/events/EventBus.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/PlayerComponents.h"

namespace battle {

void PlayerMovedForwardEventArgs::Describe(engine::TypeBuilder<PlayerMovedForwardEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void TutorialMoveForwardObjectiveSystem::Describe(engine::TypeBuilder<TutorialMoveForwardObjectiveSystem>& t) {
  t.Base<engine::System>();
}
void TutorialMoveForwardObjectiveSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client).ByHand();
}

void TutorialMoveForwardObjectiveSystem::InitializeFrom(const BattleSession& battleSession,
                                                        core::IEventPublisher& eventPublisher) {
  _battleSession = &battleSession;
  _eventPublisher = &eventPublisher;
}

void TutorialMoveForwardObjectiveSystem::OnCreate() {
  _characters = NewQuery().All<net::PlayerId, MovementRequest, MoveResult, CharacterBase>().None<IsDeadState>();
}

void TutorialMoveForwardObjectiveSystem::OnUpdate() {
  const engine::World& world = GetWorld();
  Each(_characters, [&](engine::Entity character) {
    if (world.Get<net::PlayerId>(character)->Value != _battleSession->GetLocalPlayerId()) return;
    const engine::Vec3 way =
        world.Get<MoveResult>(character)->Position - world.Get<MovementRequest>(character)->StartPosition;
    // Height is left out, so a fall adds nothing. The remainder is kept: 0.7 and then 0.4 make
    // 1.1, which sends one event and leaves 0.1. A step of 2.5 from zero sends one event now and
    // another on the next tick.
    _distancePassed += engine::Length(engine::Vec2{way.x, way.z});
    if (_distancePassed < 1) return;
    _distancePassed -= 1;
    _eventPublisher->Publish(PlayerMovedForwardEventArgs());
  });
}

}  // namespace battle
