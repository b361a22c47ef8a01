/*
 * Turns the authored settings of a map object into components on its entity. Both sides get the
 * identity and the hold duration; only the client gets the highlight, and only the other side gets
 * the lists that track players. The activation and interaction systems find objects by these
 * components, so a change here changes which of them handle the object.
 */
#include "battle/rules/world/ActiveObjectAuthoring.h"

#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/HighlightedObject.h"
#include "battle/rules/world/Interactions.h"
#include "engine/bridge/Conversion.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void ActiveObjectOnSceneAuthoring::ActivateRequirements::Describe(engine::TypeBuilder<ActivateRequirements>& t) {
  t.Field("ItemTemplateId", &ActivateRequirements::ItemTemplateId);
}
void ActiveObjectOnSceneAuthoring::Describe(engine::TypeBuilder<ActiveObjectOnSceneAuthoring>& t) {
  t.Base<Component>();
  t.Field("_templateId", &ActiveObjectOnSceneAuthoring::_templateId);
  t.Field("_objectId", &ActiveObjectOnSceneAuthoring::_objectId);
  t.Field("_isActiveOnStartAndForEveryone", &ActiveObjectOnSceneAuthoring::_isActiveOnStartAndForEveryone);
  t.Field("_continuousInteraction", &ActiveObjectOnSceneAuthoring::_continuousInteraction);
  t.Field("_continuousInteractionDuration", &ActiveObjectOnSceneAuthoring::_continuousInteractionDuration);
  t.Field("_isActiveWithItemCarrying", &ActiveObjectOnSceneAuthoring::_isActiveWithItemCarrying);
  t.Field("_highlightable", &ActiveObjectOnSceneAuthoring::_highlightable);
  t.Field("_supportTargetHighlight", &ActiveObjectOnSceneAuthoring::_supportTargetHighlight);
  t.Field("_activateRequirements", &ActiveObjectOnSceneAuthoring::_activateRequirements);
}

void ActiveObjectOnSceneAuthoring::Convert(engine::ConvertContext& context) {
  // An item template that is filled in has no effect while _isActiveWithItemCarrying is off.
  context.Add(ActiveObjectOnScene{.TemplateId = _templateId,
                                  .Id = _objectId,
                                  .ActivateItemTemplateId = _isActiveWithItemCarrying
                                                                ? _activateRequirements.ItemTemplateId
                                                                : core::UniqueId::Empty});
  if (_highlightable && context.IsClient()) {
    using Type = HighlightedObject::HighlightType;
    // An object for single players starts without an outline, but the component has to exist from
    // the start: the client's message handler only changes the type of a highlight that it finds.
    context.Add(HighlightedObject::Create(_isActiveOnStartAndForEveryone ? Type::Available : Type::None,
                                          EffectHighlightType::Default, _supportTargetHighlight, false, true));
  }
  if (_isActiveOnStartAndForEveryone) {
    context.Add<ActiveOnStartAndForEveryoneTag>();
  } else if (!context.IsClient()) {
    // The list starts empty, so no player has the object yet. ObjectOnSceneActivationServerSystem
    // selects objects by this list and would not find one without it.
    context.Add<engine::DynamicList<AvailableFor>>();
  }
  if (!_continuousInteraction) return;
  context.Add(ContinuouslyInteractive{_continuousInteractionDuration});
  // StartInteraction adds to this list without checking that it exists, so an object that can be
  // held needs it from conversion on.
  if (!context.IsClient()) context.Add<engine::DynamicList<ContinuouslyInteractionState>>();
}

}  // namespace battle
