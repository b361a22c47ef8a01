#pragma once

#include "battle/rules/scripting/NotificationNodes.h"

namespace meta {
class SoundEventNotification;
}

namespace battle {

struct PlaySoundEventNodeData {
  ENGINE_RECORD(PlaySoundEventNodeData)
  int32_t SoundEventId = 0;
  core::BlackboardPropertyParam<core::BooleanProperty> ActiveParam;  // true: play; false: stop
  core::BlackboardPropertyParam<core::FloatProperty> VolumeParam;    // 1 without a variable
  core::BlackboardPropertyParam<core::FloatProperty> DelayParam;     // seconds
  core::BlackboardPropertyParam<core::Vector3Property> PositionParam;
  AbstractSendNotificationNode::ReceiverType ReceiverType = AbstractSendNotificationNode::ReceiverType::Nobody;
};

// Plays a sound of the map (SoundEventNotifications.h) for players, all at the same time.
class PlaySoundEventNode final
    : public core::ScriptNode<PlaySoundEventNode, PlaySoundEventNodeData, AbstractSendNotificationNode> {
 public:
  ENGINE_TYPE(PlaySoundEventNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  uint32_t GetDelayInTicks(float tickDuration) const;

  std::shared_ptr<meta::SoundEventNotification> _soundEventNotification;  // reused for each send
  const core::BooleanProperty* _activeProperty = nullptr;
  const core::FloatProperty* _volumeProperty = nullptr;
  const core::FloatProperty* _delayProperty = nullptr;
  const core::Vector3Property* _positionProperty = nullptr;
};

}  // namespace battle
