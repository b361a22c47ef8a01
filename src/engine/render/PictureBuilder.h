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

// Whether surfaces blend with what lies behind them.
enum class Surfaces : uint8_t { Opaque, Transparent, All };

// Gathers what a camera sees into a picture. Renderers and features add their part when they are asked.
class PictureBuilder {
 public:
  PictureBuilder(const Camera& camera, CameraPicture& picture);

  void Build();

  // --- For renderers, while they are collected

  const CameraPicture& Picture() const { return _picture; }
  // With the renderer's materials. The bones' matrices lead from the mesh to the world.
  void AddMesh(const Mesh& mesh, const Mat4& matrix, std::span<const Mat4> bones = {});
  // Triangles made for this picture, in the world's space; `byDefault` is their material when the renderer has none.
  void AddTriangles(std::span<const MeshVertex> vertices, std::span<const uint32_t> indices, const Material& byDefault);

  // --- For features

  const Camera& GetCamera() const { return _camera; }
  // A pass over the items on these layers.
  PicturePass& AddPass(int order, std::string_view name, LayerMask layers, Surfaces surfaces);
  PicturePass& AddFullScreenPass(int order, std::string_view name, const Material& material);

 private:
  void SetUpView();
  void ChooseDetails();
  void CollectLights();
  void SetUpShadows(const Light& light);
  void CollectRenderers();
  void CollectFrameDraws();
  void CollectCanvases();
  bool IsInPicture(const Renderer& renderer, const Aabb& bounds, int layer) const;
  bool CastsIntoPicture(const Aabb& bounds) const;

  void AddItem(DrawItem item, const Material* material);
  ItemRange SortItems(LayerMask layers, Surfaces surfaces);

  const Camera& _camera;
  CameraPicture& _picture;
  const std::array<float, 32> _layerDistances;
  std::optional<Frustum> _frustum;
  LayerMask _featureLayers = LayerMask::Nothing();  // drawn by features, whether the camera shows them or not

  // What is being collected.
  const Renderer* _renderer = nullptr;
  Aabb _bounds;
  bool _isInPicture = false;
  bool _isCaster = false;
  DrawItem _item;
};

}  // namespace engine
