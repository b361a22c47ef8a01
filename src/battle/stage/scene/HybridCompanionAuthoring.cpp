/*
 * Turns settings stored on map objects into companion requests on the entities converted from
 * them. Describe registers the fields by name, and Convert copies them into a request component
 * that HybridCompanionSystem handles later, in its own update. Two cases differ: a scene object
 * used without duplication is linked during the conversion itself, and the injected variant adds a
 * CopyToObject and no request.
 */
#include "battle/stage/scene/HybridCompanionAuthoring.h"

#include "battle/stage/scene/SceneObjectExtensions.h"
#include "engine/base/Error.h"
#include "engine/bridge/Conversion.h"
#include "engine/bridge/TransformCopy.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void HybridCompanionAuthoring::Describe(engine::TypeBuilder<HybridCompanionAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("TransformCopyTo", &HybridCompanionAuthoring::TransformCopyTo);
}
void HybridCompanionAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(HybridCompanion{TransformCopyTo});
}

void HybridCompanionTemplateAuthoring::Describe(engine::TypeBuilder<HybridCompanionTemplateAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_transformCopyType", &HybridCompanionTemplateAuthoring::_transformCopyType);
  t.Field("_template", &HybridCompanionTemplateAuthoring::_template);
}
void HybridCompanionTemplateAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(HybridCompanionTemplate{_transformCopyType, _template});
}

void HybridCompanionAssetTemplateAuthoring::Describe(engine::TypeBuilder<HybridCompanionAssetTemplateAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_transformCopyType", &HybridCompanionAssetTemplateAuthoring::_transformCopyType);
  t.Field("_assetAddress", &HybridCompanionAssetTemplateAuthoring::_assetAddress);
}
void HybridCompanionAssetTemplateAuthoring::Convert(engine::ConvertContext& context) {
  constexpr size_t kLongestAddress = 125;
  // An address of 125 characters passes and one of 126 throws, so a longer one stops the
  // conversion here instead of reaching the request component.
  if (_assetAddress.size() > kLongestAddress)
    throw engine::OutOfRange("_assetAddress",
                             "The asset address must be shorter than 126 characters: " + context.Object().Name());
  context.Add(HybridCompanionAssetTemplate{_transformCopyType, _assetAddress});
}

void HybridCompanionSceneObjectAuthoring::Describe(engine::TypeBuilder<HybridCompanionSceneObjectAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_companion", &HybridCompanionSceneObjectAuthoring::_companion);
  t.Field("_transformCopyTo", &HybridCompanionSceneObjectAuthoring::_transformCopyTo);
  t.Field("_createCompanionDuplicate", &HybridCompanionSceneObjectAuthoring::_createCompanionDuplicate);
  t.Field("_addLocalRenderBounds", &HybridCompanionSceneObjectAuthoring::_addLocalRenderBounds);
}
void HybridCompanionSceneObjectAuthoring::Convert(engine::ConvertContext& context) {
  engine::SceneObject* companion = _companion.Get();
  // Checked before the branch, because linking and measuring the bounds both dereference the
  // companion.
  if (!companion) throw engine::ArgumentNull("_companion");
  if (_createCompanionDuplicate) {
    // The copy is made later by HybridCompanionSystem. The last value records that the authored
    // object is itself inactive, and becomes DisableClone, so the copy starts inactive too.
    context.Add(HybridCompanionDuplicateSceneObject{_transformCopyTo, companion, !context.Object().IsActiveSelf()});
  } else {
    // No request is added here, so HybridCompanionSystem neither tracks this companion nor
    // destroys it with the entity.
    LinkCompanion(context.Target(), *companion, _transformCopyTo, context.World());
  }
  // The bounds are measured on the authored object in both modes, even when the entity will show a
  // copy of it.
  if (_addLocalRenderBounds)
    context.Add(LocalRenderBounds{SceneObjectExtensions::CalculateRenderLocalBounds(*companion)});
}

void HybridCopyTransformToInjectedAuthoring::Describe(engine::TypeBuilder<HybridCopyTransformToInjectedAuthoring>& t) {
  t.Base<engine::Component>();
}
void HybridCopyTransformToInjectedAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(engine::CopyToObject());
}

}  // namespace battle
