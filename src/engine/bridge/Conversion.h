#pragma once

#include <cstdint>
#include <span>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/entity/System.h"
#include "engine/entity/World.h"
#include "engine/scene/Ref.h"

// Converts scene objects to entities. Components describe their part of the entity in Component::Convert:
//
//   void SpawnPoint::Convert(engine::ConvertContext& context) {
//     context.Add(PlayerSpawnPoint{context.EntityOf(_area.Get())});
//   }
namespace engine {

class ConversionRun;
class SceneObject;
class Template;

// What happens to the scene object after its conversion.
enum class AfterConversion : uint8_t { Keep, Drop };

// The argument of a component's Convert: gives access to the entity of the component's object.
class ConvertContext {
 public:
  engine::World& World() const { return _world; }
  bool IsClient() const { return _world.IsClient(); }
  SceneObject& Object() const { return _object; }
  Entity Target() const { return _entity; }  // the object's entity

  template <class T>
  T& Add(T component = {}) {
    return *_world.Add(_entity, std::move(component));
  }
  // The entity of any object in the same conversion, even a later one. The null entity for other objects and for null.
  Entity EntityOf(const SceneObject* other) const;

 private:
  friend class ConversionRun;
  ConvertContext(const ConversionRun& run, engine::World& world, SceneObject& object, Entity entity)
      : _run(run), _world(world), _object(object), _entity(entity) {}

  const ConversionRun& _run;
  engine::World& _world;
  SceneObject& _object;
  Entity _entity;
};

// Converts the requested objects for a world, once a frame, before all other initialization.
//
// Every object of a tree, even an inactive one, gets an entity with its pose, its Parent and an entry in the root's
// LinkedEntities. Then all components are converted, depth first, in the order of the file. After an exception, the
// remaining components of that object are skipped.
class Conversion final : public System {
 public:
  ENGINE_TYPE(Conversion)
  static void Place(SystemPlace& p) { p.In("InitializationGroup").First(); }

  // Requests the conversion of the object, with all objects below, for the world's next initialization group. Keeps the
  // order of requests. Skips destroyed objects; doesn't convert an object below another converted one twice.
  static void Ask(SceneObject& object, World& world, AfterConversion after = AfterConversion::Keep);

  // Converts these objects at once, without the objects below them.
  static void ConvertEach(std::span<SceneObject* const> objects, World& world);

 private:
  friend Entity ConvertTemplate(SceneObject& source, World& world);
  struct Wish {
    Ref<SceneObject> object;
    AfterConversion after;
  };

  static Conversion& Of(World& world);
  void OnUpdate() override;

  std::vector<Wish> _wishes;
  std::unordered_map<int32_t, Entity> _templates;  // by Template::Id
};

// Converts a template to an entity with IsTemplate, for World::Instantiate. Works at once, and returns the same entity
// for each call, even during the conversion of components. `source` may be a template or any copy of one.
Entity ConvertTemplate(const Template& source, World& world);
Entity ConvertTemplate(SceneObject& source, World& world);

}  // namespace engine
