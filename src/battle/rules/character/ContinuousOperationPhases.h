#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"

namespace engine {
class World;
}

// How a character shows the ContinuousOperationState of its player: it puts away what it holds, gets ready, works,
// lowers its hands, and takes back what it held. For characters that this world predicts or simulates, in each tick.
namespace battle::ContinuousOperationPhases {

// False when the player has no operation that the character could begin to show now.
bool TryBegin(engine::World& world, engine::Entity character);
// Whether the character did something else, such as a throw, when the operation started: it begins after that.
bool IsToCome(const engine::World& world, engine::Entity character);
// The hands are empty now. False when that wasn't for an operation.
bool GoOnWithFreeHands(engine::World& world, engine::Entity character);
// Call it while the character gets ready, works or lowers its hands. `isTimeUp` tells that the time of this phase is
// over, `isStopped` that the player wants to end the work.
void GoOn(engine::World& world, engine::Entity character, bool isTimeUp, bool isStopped);
// The character is free again. Does nothing when no operation is shown.
void End(engine::World& world, engine::Entity character);
// Frees a character that does nothing, but whose operation has disappeared without a word.
void EndIfLost(engine::World& world, engine::Entity character);

}  // namespace battle::ContinuousOperationPhases
