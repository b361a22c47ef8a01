#pragma once

#include <cstdint>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/math/Types.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Component.h"
#include "engine/scene/TemplateReader.h"

// Colliders of scene objects, and their physical properties. A collider alone is only a shape, for code to read. With a
// PhysicsShape on the same object, the object becomes a body when it is converted.
namespace engine {

class SceneCollider : public Component {
 public:
  ENGINE_TYPE(SceneCollider)

  // Makes a collider for an entity with the object's pose, in the size that the object has in the world. `scale`
  // enlarges it around its own centre.
  Collider ConvertCollider(const CollisionFilter& filter, const PhysicsMaterial& material = {}, float scale = 1) const {
    return Make(filter, material, scale);
  }

 private:
  virtual Collider Make(const CollisionFilter& filter, const PhysicsMaterial& material, float scale) const = 0;
};

class BoxCollider final : public SceneCollider {
 public:
  ENGINE_TYPE(BoxCollider)
  Vec3 Center() const { return _center; }
  Vec3 Size() const { return _size; }

 private:
  Collider Make(const CollisionFilter& filter, const PhysicsMaterial& material, float scale) const override;

  Vec3 _center;
  Vec3 _size = Vec3::One();
};

// Scales with the longest side of the object's scale.
class SphereCollider final : public SceneCollider {
 public:
  ENGINE_TYPE(SphereCollider)
  Vec3 Center() const { return _center; }
  float Radius() const { return _radius; }

 private:
  Collider Make(const CollisionFilter& filter, const PhysicsMaterial& material, float scale) const override;

  Vec3 _center;
  float _radius = 0.5f;
};

class CapsuleCollider final : public SceneCollider {
 public:
  ENGINE_TYPE(CapsuleCollider)
  Vec3 Center() const { return _center; }
  float Radius() const { return _radius; }
  float Height() const { return _height; }     // includes both round ends
  int32_t Direction() const { return _axis; }  // 0: along the x axis, 1: y, 2: z

 private:
  Collider Make(const CollisionFilter& filter, const PhysicsMaterial& material, float scale) const override;

  Vec3 _center;
  float _radius = 0.5f;
  float _height = 2;
  int32_t _axis = 1;
};

// The triangles of a mesh file, which are also available without a graphics card.
class CollisionMesh final : public Asset {
 public:
  ENGINE_TYPE(CollisionMesh)
  const std::vector<Vec3>& Vertices() const { return _vertices; }
  const std::vector<uint32_t>& Indices() const { return _indices; }

 protected:
  void Read(AssetFile& file) override;

 private:
  std::vector<Vec3> _vertices;
  std::vector<uint32_t> _indices;
};

class MeshCollider final : public SceneCollider {
 public:
  ENGINE_TYPE(MeshCollider)
  const CollisionMesh* Mesh() const { return _mesh.Get(); }  // null when no mesh is set

 private:
  Collider Make(const CollisionFilter& filter, const PhysicsMaterial& material, float scale) const override;

  AssetRef<CollisionMesh> _mesh;
};

// The material of a body, the 32 categories to which it can belong, and the categories with which it collides.
struct ShapeSettings {
  ENGINE_RECORD(ShapeSettings)
  PhysicsMaterial material;
  CollisionFilter filter;
};

// Shape settings that several objects share.
class ShapeSettingsAsset final : public SettingsAsset {
 public:
  ENGINE_TYPE(ShapeSettingsAsset)
  const ShapeSettings& Settings() const { return _settings; }

 private:
  ShapeSettings _settings;
};

// Makes its object a static body with all colliders of the object.
class PhysicsShape final : public Component {
 public:
  ENGINE_TYPE(PhysicsShape)

  // The settings of the shared asset, if there is one, otherwise its own.
  const ShapeSettings& Settings() const { return _shared ? _shared->Settings() : _own; }
  const ShapeSettingsAsset* Shared() const { return _shared.Get(); }
  // All colliders of the object as a single one; empty when the object has none.
  Collider MakeCollider() const;

  void Convert(ConvertContext& context) override;

 private:
  ShapeSettings _own;
  AssetRef<ShapeSettingsAsset> _shared;
};

}  // namespace engine
