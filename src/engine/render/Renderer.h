#pragma once

#include <memory>
#include <vector>

#include "engine/anim/Seen.h"
#include "engine/math/Types.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace engine {

class PictureBuilder;
class RendererGroup;

enum class ShadowMode : uint8_t { Off, On, Only };
void Describe(TypeBuilder<ShadowMode>& t);

// The newest frame in which a camera saw something.
class LastSeen {
 public:
  void Mark();
  // Whether that was the previous frame, or is the current one. Always true without graphics: servers animate
  // everything.
  bool IsRecent() const;

 private:
  uint64_t _frame = 0;
};

// Base class of components that are visible in the scene: see Renderers.h and Particles.h. They only have data and
// their bounds, also on servers; the process's IRenderer does the drawing.
class Renderer : public Component, public ISeen {
 public:
  ENGINE_TYPE(Renderer)

  ShadowMode Shadows() const { return _shadows; }
  void SetShadows(ShadowMode shadows) { _shadows = shadows; }

  // The bounds of the visible parts: in the local space of the object, and in world space.
  virtual Aabb LocalBounds() const = 0;
  virtual Aabb WorldBounds() const;

  // One material for each part of the mesh; the last one is also used for all further parts. Without any: plain grey.
  const std::vector<AssetRef<Material>>& SharedMaterials() const { return _materials; }
  void SetSharedMaterials(std::vector<AssetRef<Material>> materials) { _materials = std::move(materials); }
  void SetSharedMaterial(AssetRef<Material> material) { _materials.assign(1, std::move(material)); }
  // The material for changes of this renderer only: the first call copies the shared material. Adds missing materials.
  Material& GetMaterial(size_t place = 0);

  // Whether a camera saw the renderer, or its shadow, in the previous frame.
  bool IsVisible() const override { return _lastSeen.IsRecent(); }

  void OnEnable() override;
  void OnDisable() override;

 protected:
  friend class PictureBuilder;

  // Adds the visible parts to a picture.
  virtual void Collect(PictureBuilder& to) const = 0;

  // For renderers that stay within the group's sphere: finds the group, each time that it may have changed.
  void JoinGroup();

 private:
  friend class DetailGroup;
  friend class RenderLists;
  friend class RendererGroup;

  ShadowMode _shadows = ShadowMode::On;
  std::vector<AssetRef<Material>> _materials;
  std::vector<std::shared_ptr<Material>> _ownMaterials;  // by index; null for shared materials
  size_t _place = 0;                                     // the index in RenderLists
  bool _isHiddenByDetail = false;
  mutable LastSeen _lastSeen;
  RendererGroup* _group = nullptr;  // only valid while the renderer is enabled
};

// The bounds of a transformed box.
Aabb TransformBounds(const Mat4& matrix, const Aabb& bounds);

}  // namespace engine
