/*
 * Loads ragdoll templates by name, converts them and hands the result to the characters that wait
 * for it. A new character files a request, and the first request for a name creates a loader
 * entity. Character and loader both carry RagdollTemplateLoading until the outcome is in
 * _templates. Component changes go through Commands() and show up only in later updates, so a
 * character needs several updates to pass all steps.
 */
#include "battle/rules/ragdoll/CharacterRagdollInitSystem.h"

#include "battle/rules/ragdoll/RagdollComponents.h"
#include "battle/rules/ragdoll/RagdollUtils.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/bridge/Conversion.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/log/Log.h"
#include "engine/physics/Bodies.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;

static const engine::Logger kLog = engine::Logger::Get("CharacterRagdollInitSystem");

void CharacterRagdollInitSystem::Describe(engine::TypeBuilder<CharacterRagdollInitSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterRagdollInitSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Client, engine::WorldKind::Server).NeedsServices();
}

void CharacterRagdollInitSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_itemTemplatesRepository);
}

void CharacterRagdollInitSystem::OnCreate() {
  // Waiting characters carry RagdollTemplateLoading too, so RagdollTemplateTag is what singles out
  // the loader entities here, as CharacterBase singles out the characters below.
  _loadedTemplates = NewQuery().All<RagdollTemplateLoading, HybridCompanionLink, RagdollTemplateTag>();
  _failedTemplates = NewQuery().All<RagdollTemplateLoading, HybridCompanionFailedTag, RagdollTemplateTag>();
  _newCharacters = NewQuery().All<CharacterSettings, CharacterBase>().None<RagdollTemplateLink>();
  _requests = NewQuery().All<RagdollTemplateRequest>();
  _waitingCharacters = NewQuery().All<RagdollTemplateLoading, CharacterBase, RagdollTemplateLink>();
}

void CharacterRagdollInitSystem::OnUpdate() {
  if (!RagdollUtils::IsRagdollEnabled()) return;
  // Converting comes first and assigning last, so a template that is converted in this update
  // reaches its waiting characters in the same update.
  TemplateConvertUpdate();
  TemplateRequestUpdate();
  TemplateLoadUpdate();
  TemplateAssignUpdate();
}

void CharacterRagdollInitSystem::TemplateConvertUpdate() {
  Each(_loadedTemplates, [this](Entity entity) {
    // The removal is only recorded, so the name can still be read from the component on the next
    // line.
    Commands().Remove<RagdollTemplateLoading>(entity);
    const auto [converted, isNew] = _templates.try_emplace(GetWorld().Get<RagdollTemplateLoading>(entity)->RagdollName);
    if (isNew) converted->second = Convert(entity);
  });
  Each(_failedTemplates, [this](Entity entity) {
    Commands().Remove<RagdollTemplateLoading>(entity);
    // Stores a null entity under the name. The waiting characters find an entry and stop waiting,
    // though they get no ragdoll.
    _templates.try_emplace(GetWorld().Get<RagdollTemplateLoading>(entity)->RagdollName);
  });
}

Entity CharacterRagdollInitSystem::Convert(Entity loaded) {
  engine::World& world = GetWorld();
  engine::SceneObject* object = FindCompanion(world, loaded);
  if (!object) return {};
  const Entity root = engine::ConvertTemplate(*object, world);
  const auto* members = world.Get<engine::LinkedEntities>(root);
  if (!members) {
    kLog.Error("Can't find required LinkedEntities component after ragdoll conversion");
  } else if (!world.Has<RagdollSettings>(root)) {
    kLog.Error("Can't find required RagdollSettings component after ragdoll conversion");
  } else {
    // The template itself must not be simulated. The spawn system adds InPhysics again to the
    // bones and joints of each copy.
    for (const engine::LinkedEntity& member : *members) Commands().Remove<engine::InPhysics>(member.value);
  }
  return root;
}

void CharacterRagdollInitSystem::TemplateRequestUpdate() {
  const engine::World& world = GetWorld();
  Each(_newCharacters, [&](Entity character) {
    // Added even when no ragdoll follows, since _newCharacters picks characters without this link
    // and would otherwise return this one in every update.
    Commands().Add(character, RagdollTemplateLink());
    if (!world.Get<CharacterSettings>(character)->Value.IsRagdollEnabled()) return;
    const items::Item* item = _itemTemplatesRepository->TryGetData(world.Get<CharacterBase>(character)->TemplateId);
    const auto* platform = item ? item->GetComponent<items::CharacterComponent>() : nullptr;
    if (platform) Commands().Add(Commands().Create(), RagdollTemplateRequest{character, platform->RagdollName()});
  });
}

void CharacterRagdollInitSystem::TemplateLoadUpdate() {
  Each(_requests, [this](Entity entity) {
    const RagdollTemplateRequest& request = *GetWorld().Get<RagdollTemplateRequest>(entity);
    // True only for the first request of a name. If two characters want the same ragdoll, one
    // loader is created and both wait for it. Names are never taken out, so a failed template
    // isn't loaded again.
    if (_requestedNames.insert(request.RagdollName).second) {
      const Entity loaded = Commands().Create();
      Commands().Add(loaded, RagdollTemplateTag());
      Commands().Add(loaded, RagdollTemplateLoading{request.RagdollName});
      Commands().Add(loaded,
                     HybridCompanionAssetTemplate{TransformationCopyType::SceneObjectToEntity, request.RagdollName});
    }
    Commands().Add(request.Owner, RagdollTemplateLoading{request.RagdollName});
    Commands().Destroy(entity);
  });
}

void CharacterRagdollInitSystem::TemplateAssignUpdate() {
  engine::World& world = GetWorld();
  Each(_waitingCharacters, [&](Entity character) {
    const auto found = _templates.find(world.Get<RagdollTemplateLoading>(character)->RagdollName);
    // No entry means that the template is still loading, so the character keeps its component and
    // is looked up again in the next update.
    if (found == _templates.end()) return;
    world.Get<RagdollTemplateLink>(character)->Template = found->second;
    Commands().Add(character, RagdollTemplateLoadedTag());
    Commands().Remove<RagdollTemplateLoading>(character);
  });
}

}  // namespace battle
