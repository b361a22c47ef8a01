#include "battle/rules/world/ActiveObjectAuthoring.h"

#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/Interactions.h"
#include "engine/bridge/Conversion.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void ActiveObjectOnSceneAuthoring::Describe(engine::TypeBuilder<ActiveObjectOnSceneAuthoring>& t) {
  t.Base<Component>();
  t.Field("_templateId", &ActiveObjectOnSceneAuthoring::_templateId);
  t.Field("_objectId", &ActiveObjectOnSceneAuthoring::_objectId);
  t.Field("_isActiveOnStartAndForEveryone", &ActiveObjectOnSceneAuthoring::_isActiveOnStartAndForEveryone);
  t.Field("_continuousInteraction", &ActiveObjectOnSceneAuthoring::_continuousInteraction);
  t.Field("_continuousInteractionDuration", &ActiveObjectOnSceneAuthoring::_continuousInteractionDuration);
  t.Field("_isActiveWithItemCarrying", &ActiveObjectOnSceneAuthoring::_isActiveWithItemCarrying);
  t.Field("_activateItemTemplateId", &ActiveObjectOnSceneAuthoring::_activateItemTemplateId);
}

void ActiveObjectOnSceneAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(ActiveObjectOnScene{
      .TemplateId = _templateId,
      .Id = _objectId,
      .ActivateItemTemplateId = _isActiveWithItemCarrying ? _activateItemTemplateId : core::UniqueId::Empty});
  if (_isActiveOnStartAndForEveryone) {
    context.Add<ActiveOnStartAndForEveryoneTag>();
  } else if (!context.IsClient()) {
    context.Add<engine::DynamicList<AvailableFor>>();
  }
  if (!_continuousInteraction) return;
  context.Add(ContinuouslyInteractive{_continuousInteractionDuration});
  if (!context.IsClient()) context.Add<engine::DynamicList<ContinuouslyInteractionState>>();
}

}  // namespace battle
