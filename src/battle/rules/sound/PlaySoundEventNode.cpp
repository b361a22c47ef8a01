/*
 * Sends players a notification to start or stop a sound, with its volume, place and start tick.
 * Initialization looks up the optional variables and creates the one notification that every
 * update fills and sends again. Updates read the variables afresh, so a script can change them
 * between two runs of the node.
 */
#include "battle/rules/sound/PlaySoundEventNode.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/session/BattleSession.h"
#include "engine/base/Numeric.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"
#include "meta/notifications/SoundEventNotification.h"
#include "net/time/GameTime.h"

namespace battle {

using core::NodeState;

void PlaySoundEventNodeData::Describe(engine::TypeBuilder<PlaySoundEventNodeData>& t) {
  t.Field("SoundEventId", &PlaySoundEventNodeData::SoundEventId);
  t.Field("ActiveParam", &PlaySoundEventNodeData::ActiveParam);
  t.Field("VolumeParam", &PlaySoundEventNodeData::VolumeParam);
  t.Field("DelayParam", &PlaySoundEventNodeData::DelayParam);
  t.Field("PositionParam", &PlaySoundEventNodeData::PositionParam);
  t.Field("ReceiverType", &PlaySoundEventNodeData::ReceiverType);
}

void PlaySoundEventNode::Describe(engine::TypeBuilder<PlaySoundEventNode>& t) {
  DescribeNode(t);
}

bool PlaySoundEventNode::OnInitialize() {
  // The base goes first: when it fails, no notification is created, and OnUpdate, which
  // dereferences it, must not run.
  if (!AbstractSendNotificationNode::OnInitialize()) return false;
  Resolve(_activeProperty, Data().ActiveParam);
  Resolve(_volumeProperty, Data().VolumeParam);
  Resolve(_delayProperty, Data().DelayParam);
  Resolve(_positionProperty, Data().PositionParam);
  _soundEventNotification = std::make_shared<meta::SoundEventNotification>();
  _soundEventNotification->SoundEventId = Data().SoundEventId;
  return true;
}

NodeState PlaySoundEventNode::OnUpdate() {
  using namespace core::BlackboardPropertyExtensions;
  const auto* gameTime = BattleSession()->EntityManager().Single<net::GlobalGameTime>();
  if (!gameTime) return NodeState::Error;
  meta::SoundEventNotification& notification = *_soundEventNotification;
  // All fields but the id are written on each update, since the reused object still holds the
  // values of the last send. Without a variable, Active is false, which means stop.
  notification.Active = GetBooleanValueOrDefault(_activeProperty, false);
  notification.Volume = GetFloatValueOrDefault(_volumeProperty, 1);
  notification.Position = _positionProperty ? _positionProperty->Value : core::Vector3Data();
  notification.TickStarted = gameTime->Time.Tick + GetDelayInTicks(gameTime->Time.TickDuration);
  switch (Data().ReceiverType) {
    case ReceiverType::AllHumanPlayers:
      return SendToAllHumanPlayers(_soundEventNotification, false);
    case ReceiverType::HumanScriptOwner:
      return SendToScriptOwner(_soundEventNotification, false);
    default:
      return NodeState::Failure;
  }
}

// Rounds up to whole ticks, so that the sound doesn't start early: 0.25 s at 0.1 s a tick gives
// 2.5, so 3 ticks, and at tick 1000 the sound starts at 1003. A negative delay counts as 0; cast
// directly, it would become a huge unsigned number.
uint32_t PlaySoundEventNode::GetDelayInTicks(float tickDuration) const {
  if (!_delayProperty) return 0;
  return static_cast<uint32_t>(std::max(0, engine::TruncToInt32(std::ceil(_delayProperty->Value / tickDuration))));
}

}  // namespace battle
