/*
 * Works out once per client update how each character's current action limits the view, and stores
 * the result for that tick. Character state goes in, and an InputReadback goes into the
 * character's command ring. The ladder is looked at before the continuous operation, and both
 * write the same fields through RestrictYaw, so the operation's yaw wins when both apply.
 */
#include "battle/rules/input/InputReadback.h"

#include "battle/rules/character/ContinuousOperationState.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/world/InteractionData.h"
#include "engine/entity/World.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

void ReadbackDataForInputSystem::Describe(engine::TypeBuilder<ReadbackDataForInputSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
// Placed between prediction and the camera update, so that the readback of a tick is stored before
// the camera group runs.
void ReadbackDataForInputSystem::Place(engine::SystemPlace& p) {
  p.After("AfterPredictionSystemGroup").On(engine::WorldKind::Client).NeedsServices().Requires<net::GlobalGameTime>();
  p.Before("CameraUpdateSystemGroup");
}

void ReadbackDataForInputSystem::InjectFrom(engine::Scope& scope) {
  _gameplayConstants = &scope.Get<items::IGameplayConstantsDataRepository>().GetData();
  _interactions = &scope.Get<IInteractionDataRepository>();
}

void ReadbackDataForInputSystem::OnCreate() {
  _characters =
      NewQuery()
          .All<CharacterState, CharacterPredictedState, LadderLocomotionData, engine::CommandRing<InputReadback>>();
}

void ReadbackDataForInputSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_characters, [&](engine::Entity character) {
    InputReadback readback{.CurrentControlModeType = world.Get<CharacterState>(character)->ControlModeType};
    const CharacterState& state = *world.Get<CharacterState>(character);
    if (state.Action == CharacterBase::Action::ClimbLadder)
      RestrictYaw(readback, world.Get<LadderLocomotionData>(character)->LadderYaw, items::InteractionId::ClimbLadder,
                  state.ActionStartTick == tick);
    // The query doesn't ask for ContinuousOperationState, so a character may come without it;
    // hence the null check below.
    const auto* operation = world.Get<ContinuousOperationState>(character);
    if (!world.Get<CharacterPredictedState>(character)->IsRotationAllowed && operation && operation->IsActive)
      RestrictYaw(readback, operation->LockedYaw, operation->InteractionId, operation->StartTick == tick);
    world.Get<engine::CommandRing<InputReadback>>(character)->Put(tick, readback);
  });
}

// Whoever works on something looks at it.
void ReadbackDataForInputSystem::RestrictYaw(InputReadback& readback, float yaw, items::InteractionId interactionId,
                                             bool isStart) const {
  // The limit is chosen in two steps: the interaction's own angle if it has data with one,
  // otherwise the standard from the gameplay constants.
  const auto* interaction = _interactions->TryGetData(static_cast<int32_t>(interactionId));
  const float standard = _gameplayConstants->InteractionSettings.CameraAngleRestrictionDuringInteraction;
  const float angle = interaction ? interaction->CameraAngleRestrictionDuringInteraction.value_or(standard) : standard;
  readback.CustomYaw = yaw;
  // From 180 up there is nothing to clamp: the readback carries the yaw, but its clamping angle
  // and operation stay as they were.
  if (angle >= 180) return;
  readback.YawClampingAngle = angle;
  // An action that starts in tick 500 gives Override in tick 500 and ClampToCustomAngle from 501
  // on.
  readback.YawOperation =
      isStart ? InputReadback::CustomYawOperation::Override : InputReadback::CustomYawOperation::ClampToCustomAngle;
}

}  // namespace battle
