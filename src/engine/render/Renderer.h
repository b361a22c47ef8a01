#pragma once

#include <memory>
#include <vector>

#include "engine/anim/Seen.h"
#include "engine/math/Types.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace engine {

class PictureBuilder;

enum class ShadowMode : uint8_t { Off, On, Only };
void Describe(TypeBuilder<ShadowMode>& t);

// Base class of the components that show something in the scene: Renderers.h and Particles.h have them. They are plain
// data with right bounds, also on servers; the renderer of the process reads them.
class Renderer : public Component, public ISeen {
 public:
  ENGINE_TYPE(Renderer)

  ShadowMode Shadows() const { return _shadows; }
  void SetShadows(ShadowMode shadows) { _shadows = shadows; }

  // Around what it shows: in the space of its object, and in the world.
  virtual Aabb LocalBounds() const = 0;
  virtual Aabb WorldBounds() const;

  // One for each part of the mesh; the last one also serves the parts beyond. Without any: plain grey.
  const std::vector<AssetRef<Material>>& SharedMaterials() const { return _materials; }
  void SetSharedMaterials(std::vector<AssetRef<Material>> materials) { _materials = std::move(materials); }
  void SetSharedMaterial(AssetRef<Material> material) { _materials.assign(1, std::move(material)); }
  // To change the look of this one renderer: the first call copies the shared material. Makes the missing ones up.
  Material& GetMaterial(size_t place = 0);

  // Whether it was in a camera's picture in the frame before. Always true where nothing is drawn: servers animate all.
  bool IsVisible() const override;

  void OnEnable() override;
  void OnDisable() override;

 protected:
  friend class PictureBuilder;

  // Adds what this picture shows of it.
  virtual void Collect(PictureBuilder& to) const = 0;

 private:
  friend class DetailGroup;
  friend class RenderLists;

  ShadowMode _shadows = ShadowMode::On;
  std::vector<AssetRef<Material>> _materials;
  std::vector<std::shared_ptr<Material>> _ownMaterials;  // by place, null for shared ones
  size_t _place = 0;                                     // in RenderLists
  bool _isHiddenByDetail = false;
  mutable uint64_t _seenInFrame = 0;
};

// A box around the box, wherever the matrix puts it.
Aabb TransformBounds(const Mat4& matrix, const Aabb& bounds);

}  // namespace engine
