/*
 * Checks the condition template that the blackboard names, then announces one new condition twice
 * with the same arguments: as an event for listeners in this process and as a notification for
 * every player. OnInitialize looks up the event publisher and the blackboard properties once, and
 * OnUpdate reads their current values when it runs. The work is done in a single update, which
 * ends in Error without a usable template and otherwise in Success.
 */
#include "battle/rules/environment/InitiateEnvironmentalConditionsNode.h"

#include "battle/rules/environment/EnvironmentalConditionEvents.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "core/events/NotificationData.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/EnvironmentalConditionComponent.h"
#include "items/model/ItemTemplatesRepository.h"
#include "net/time/GameTime.h"

namespace battle {

using core::NodeState;

void InitiateEnvironmentalConditionsNodeData::Describe(
    engine::TypeBuilder<InitiateEnvironmentalConditionsNodeData>& t) {
  t.Field("IdParam", &InitiateEnvironmentalConditionsNodeData::IdParam);
  t.Field("ConditionTemplateParam", &InitiateEnvironmentalConditionsNodeData::ConditionTemplateParam);
  t.Field("DegradationDurationParam", &InitiateEnvironmentalConditionsNodeData::DegradationDurationParam);
  t.Field("PositionParam", &InitiateEnvironmentalConditionsNodeData::PositionParam);
  t.Field("RotationParam", &InitiateEnvironmentalConditionsNodeData::RotationParam);
}

void InitiateEnvironmentalConditionsNode::Describe(engine::TypeBuilder<InitiateEnvironmentalConditionsNode>& t) {
  DescribeNode(t);
}

bool InitiateEnvironmentalConditionsNode::OnInitialize() {
  // Without the base class's set-up or the event publisher the node can't start at all. A missing
  // property doesn't fail it here; OnUpdate checks the pointers instead.
  if (!AbstractSendNotificationNode::OnInitialize() || !Resolve(_eventPublisher)) return false;
  const auto& id = Data().IdParam._data;
  // The id is an output, so it needs a property that can be written to, and is looked up only if
  // the parameter refers to the blackboard.
  if (id.UseValueFromBlackboard) _id = Blackboard().TryGet<core::UniqueIdProperty>(id.PropertyId);
  Resolve(_conditionTemplate, Data().ConditionTemplateParam);
  Resolve(_degradationDuration, Data().DegradationDurationParam);
  Resolve(_position, Data().PositionParam);
  Resolve(_rotation, Data().RotationParam);
  return true;
}

NodeState InitiateEnvironmentalConditionsNode::OnUpdate() {
  const auto* templates =
      BattleSession()->GetLoadableRepositoryManager().GetRepository<items::IItemTemplatesRepository>();
  const items::Item* conditionTemplate =
      _conditionTemplate ? templates->TryGetData(_conditionTemplate->Value) : nullptr;
  // This comes before anything is published, so a failed start changes nothing for the players.
  if (!conditionTemplate || !conditionTemplate->GetComponent<items::EnvironmentalConditionComponent>())
    return NodeState::Error;

  const auto eventArgs = std::make_shared<EnvironmentalConditionStartEventArgs>();
  // Each run makes a new id, so running the node twice starts two separate conditions, even from
  // the same template.
  eventArgs->Id = core::UniqueId::New();
  eventArgs->ConditionTemplateId = _conditionTemplate->Value;
  eventArgs->StartTick = net::GlobalGameTimeProvider(BattleSession()->EntityManager()).GetGameTime().Tick;
  // Values without a property keep the defaults of the event arguments.
  if (_degradationDuration) eventArgs->DegradationDuration = _degradationDuration->Value;
  if (_position) eventArgs->Position = _position->Value;
  if (_rotation) eventArgs->Rotation = _rotation->Value;
  // Set before the event goes out, so that its listeners already find the new id on the
  // blackboard.
  if (_id) _id->Value = eventArgs->Id;

  _eventPublisher->Publish(*eventArgs);
  const auto notification = std::make_shared<core::ScriptingGameEventNotification>();
  notification->ScriptingEvent = eventArgs;
  NotificationManager().AddNotificationForEverybody(meta::Notification::Create(notification, false));
  return NodeState::Success;
}

}  // namespace battle
