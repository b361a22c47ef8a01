#pragma once

#include <array>
#include <optional>
#include <span>
#include <string_view>

#include "engine/render/Frustum.h"
#include "engine/render/Picture.h"

namespace engine {

class Camera;
class Light;
class Renderer;
class SceneObject;

// Selects surfaces: transparent ones are blended with the background. Shapes are the surfaces of meshes, not those of
// particles, trails and lines.
enum class Surfaces : uint8_t { Opaque, Transparent, Shapes };

// Collects everything that a camera sees into a picture. Renderers and features add their parts when they are called.
class PictureBuilder {
 public:
  PictureBuilder(const Camera& camera, CameraPicture& picture);

  void Build();

  // --- For renderers, during Renderer::Collect

  const CameraPicture& Picture() const { return _picture; }
  // Uses the renderer's materials. The mesh is deformed by the last `boneCount` matrices that were added for its bones;
  // they convert from the mesh to world space.
  void AddMesh(const Mesh& mesh, const Mat4& matrix, size_t boneCount = 0);
  void AddBone(const Mat4& matrix) { _picture.bones.push_back(matrix); }
  // Adds triangles in world space for this picture. `byDefault` is their material if the renderer has none.
  void AddTriangles(std::span<const MeshVertex> vertices, std::span<const uint32_t> indices, const Material& byDefault);

  // --- For features, during RenderFeature::AddPasses

  const Camera& GetCamera() const { return _camera; }
  // Adds a pass for the items on these layers.
  PicturePass& AddPass(int order, std::string_view name, LayerMask layers, Surfaces surfaces);
  PicturePass& AddFullScreenPass(int order, std::string_view name, const Material& material);

 private:
  void SetUpView();
  void ChooseDetails();
  void CollectLights();
  void SetUpShadows(const Light& light);
  void LookAtGroups();
  void CollectRenderers();
  void CollectFrameDraws();
  void CollectCanvases();
  // `isInside`: known to be between the frustum's planes.
  bool IsInPicture(const Renderer& renderer, const Aabb& bounds, int layer, bool isInside) const;
  bool CastsIntoPicture(const Aabb& bounds) const;
  bool IsInShadowMap(const Aabb& bounds) const;

  void AddItem(DrawItem item, const Material* material);
  ItemRange SortItems(LayerMask layers, Surfaces surfaces);

  const Camera& _camera;
  CameraPicture& _picture;
  const std::array<float, 32> _layerDistances;
  std::optional<Frustum> _frustum;
  LayerMask _featureLayers = LayerMask::Nothing();  // drawn by features, even if the camera doesn't show these layers

  // The renderer that is being collected.
  const Renderer* _renderer = nullptr;
  Aabb _bounds;
  bool _isInPicture = false;
  bool _isCaster = false;
  DrawItem _item;
};

}  // namespace engine
