/*
 * Collects requests to convert scene objects and carries them out together in the system's update,
 * or converts at once for ConvertEach and ConvertTemplate. Each path uses its own ConversionRun:
 * it first adds objects, which creates their entities, and then converts the components, so that
 * these can find each other's entities.
 */
#include "engine/bridge/Conversion.h"

#include <algorithm>
#include <utility>

#include "engine/base/Error.h"
#include "engine/bridge/ConversionRun.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void Conversion::Describe(TypeBuilder<Conversion>& t) {
  t.Base<System>();
}

Conversion& Conversion::Of(World& world) {
  auto* found = world.Find<Conversion>();
  if (!found) throw InvalidOperation("the world " + world.Name() + " was made without Conversion");
  return *found;
}

void Conversion::Ask(SceneObject& object, World& world, AfterConversion after) {
  Of(world)._wishes.push_back({&object, after});
}

void Conversion::OnUpdate() {
  // Takes the list away first: a component that calls Ask while it is converted adds to the new
  // list, for the next update, and doesn't disturb the loops here.
  std::vector<Wish> wishes = std::exchange(_wishes, {});
  std::erase_if(wishes, [](const Wish& wish) { return !wish.object; });
  // An object below another requested one gets its entity through that tree. Added first on its
  // own, it would stay without a parent, since a run doesn't change known objects.
  const auto standsBelowAnother = [&](const SceneObject& object) {
    return std::any_of(wishes.begin(), wishes.end(), [&](const Wish& other) {
      return other.object.Get() != &object && object.IsBelow(*other.object);
    });
  };
  ConversionRun run(GetWorld());
  for (const Wish& wish : wishes)
    if (!standsBelowAnother(*wish.object)) run.AddTree(*wish.object);
  run.ConvertComponents();
  // Drops objects only after all components are converted, because components may still read other
  // objects of the run.
  for (const Wish& wish : wishes)
    if (wish.after == AfterConversion::Drop) engine::Destroy(wish.object.Get());
}

void Conversion::ConvertEach(std::span<SceneObject* const> objects, World& world) {
  ConversionRun run(world);
  for (SceneObject* object : objects) run.AddAlone(*object);
  run.ConvertComponents();
}

Entity ConvertTemplate(const Template& source, World& world) {
  return ConvertTemplate(source.Root(), world);
}

Entity ConvertTemplate(SceneObject& source, World& world) {
  // An entry whose entity no longer exists is replaced by a new conversion.
  Entity& known = Conversion::Of(world)._templates[source.TemplateId()];
  if (world.Exists(known)) return known;
  ConversionRun run(world);
  const Entity entity = known = run.AddTree(source);
  // Marks the template before its components are converted: they may ask for a template that they are part of.
  world.Add(entity, IsTemplate());
  if (const auto* members = world.Get<LinkedEntities>(entity))
    for (const LinkedEntity& member : *members) world.Add(member.value, IsTemplate());
  run.ConvertComponents();
  return entity;
}

}  // namespace engine
