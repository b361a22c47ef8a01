/*
 * Gives each command point its buffer and describes the points as systems. A point's update plays
 * the buffer that Commands returns, so whatever was recorded there since the last playback takes
 * effect when its group runs.
 */
#include "engine/entity/CommandPoint.h"

#include "engine/types/TypeBuilder.h"

namespace engine {

CommandBuffer& CommandPoint::Commands() {
  // Made at the first call and then kept, so references to it stay valid as long as the point
  // lives.
  if (!_commands) _commands = std::make_unique<CommandBuffer>(GetWorld());
  return *_commands;
}

void CommandPoint::Describe(TypeBuilder<CommandPoint>& t) {
  t.Base<System>();
}
void BeginInitializationPoint::Describe(TypeBuilder<BeginInitializationPoint>& t) {
  t.Base<CommandPoint>();
}
void EndInitializationPoint::Describe(TypeBuilder<EndInitializationPoint>& t) {
  t.Base<CommandPoint>();
}
void BeginSimulationPoint::Describe(TypeBuilder<BeginSimulationPoint>& t) {
  t.Base<CommandPoint>();
}
void EndSimulationPoint::Describe(TypeBuilder<EndSimulationPoint>& t) {
  t.Base<CommandPoint>();
}
void EndFixedStepPoint::Describe(TypeBuilder<EndFixedStepPoint>& t) {
  t.Base<CommandPoint>();
}
void BeginPresentationPoint::Describe(TypeBuilder<BeginPresentationPoint>& t) {
  t.Base<CommandPoint>();
}

}  // namespace engine
