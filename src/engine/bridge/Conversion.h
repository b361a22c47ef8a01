#pragma once

#include <cstdint>
#include <span>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/entity/System.h"
#include "engine/entity/World.h"
#include "engine/scene/Ref.h"

// Makes entities of scene objects. What an object is in the simulation, its components say in Component::Convert:
//
//   void SpawnPoint::Convert(engine::ConvertContext& context) {
//     context.Add(PlayerSpawnPoint{context.EntityOf(_area.Get())});
//   }
namespace engine {

class ConversionRun;
class SceneObject;
class Template;

// What becomes of the scene object once it is converted.
enum class AfterConversion : uint8_t { Keep, Drop };

// What a component's Convert works on: the entity of its object.
class ConvertContext {
 public:
  engine::World& World() const { return _world; }
  bool IsClient() const { return _world.IsClient(); }
  SceneObject& Object() const { return _object; }
  Entity Target() const { return _entity; }  // the object's

  template <class T>
  T& Add(T component = {}) {
    return *_world.Add(_entity, std::move(component));
  }
  // Of any object that is converted in the same run, later ones included. The null entity for others and for none.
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

// The world's part of it: carries out what was asked for, once a frame, ahead of all other initialization.
//
// Every object of a tree, inactive ones included, gets an entity with its place, its Parent and a line in the root's
// LinkedEntities; then all components are converted, depth first, in the order of the file. An exception costs the rest
// of that object's components.
class Conversion final : public System {
 public:
  ENGINE_TYPE(Conversion)
  static void Place(SystemPlace& p) { p.In("InitializationGroup").First(); }

  // Has the object and all below it converted in the world's next initialization group, in the order of asking. Objects
  // that are gone by then are passed over; one that stands below another converted one isn't converted twice.
  static void Ask(SceneObject& object, World& world, AfterConversion after = AfterConversion::Keep);

  // Converts these objects at once, each alone, without what is below it.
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

// An entity with IsTemplate, to be copied by World::Instantiate: at once, and the same one each time. Components may
// ask for it while they are converted. Instead of the template any copy of it will do.
Entity ConvertTemplate(const Template& source, World& world);
Entity ConvertTemplate(SceneObject& source, World& world);

}  // namespace engine
