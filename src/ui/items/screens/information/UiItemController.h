#pragma once

#include <memory>
#include <string>

#include "engine/assets/Asset.h"
#include "engine/scene/Template.h"
#include "engine/tasks/Task.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class Material;
class Renderer;
}  // namespace engine
namespace items {
class Item;
}

namespace ui {

class BusyIndicatorView;
class DragObjectRotator;
class ItemPositionSettings;
struct RotationPreset;

// One item as a model, which fills a panel and can be turned. The template has a stage for it, like that of
// CharacterVisualController. It is seen once all its parts are there.
//
//   _preview.Get()->InitializeFrom(&weapon);   // again after each change of its modules
class UiItemController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(UiItemController)

  // Null for none.
  void InitializeFrom(const items::Item* item);
  void Shutdown() { ReleaseModel(); }

  void OnUpdate() override;
  void OnDestroy() override { ReleaseModel(); }

 private:
  void Load(const items::Item& item, const RotationPreset& preset);
  void ShowModules() const;
  bool IsLoaded() const;  // with all modules
  // Waits for all parts, then gives the model its size and place.
  engine::Task<> Fit(const RotationPreset& preset);
  void CenterModel(const RotationPreset& preset);
  void ScaleToFit(const RotationPreset& preset);
  void ScaleBackground(engine::Vec3 size);
  void CreateShadow(const RotationPreset& preset);
  void SetBusy(bool busy) const;
  void ReleaseModel();

  engine::Ref<BusyIndicatorView> _loadingIndicator;
  engine::Ref<engine::Transform> _itemPoint;    // what the player turns
  engine::Ref<engine::Transform> _shadowPoint;  // turns with it, below something flat
  engine::AssetRef<engine::Material> _shadowMaterial;
  engine::Ref<engine::Transform> _itemScaleRoot;
  engine::Ref<engine::Transform> _maxPoint;  // a corner of the place that the model may fill, from its middle
  engine::Ref<engine::Transform> _lightTransform;
  engine::Ref<engine::Renderer> _background;  // tiles, which grow with the model; may be missing
  engine::Ref<DragObjectRotator> _dragObjectRotator;
  engine::AssetRef<ItemPositionSettings> _itemPositionSettings;
  bool _scale = true;
  float _scaleMultiplier = 0.5f;
  float _scaleTime = 0.5f;  // seconds
  engine::Vec2 _initialMaterialTiling = engine::Vec2::One();
  float _tileHeight = 0.33f;  // metres
  bool _disableShadows = false;
  bool _disableMaterialScale = false;
  std::string _uiLayerName = "UI";
  std::string _shadowLayerName = "Transparent No Overlap";

  std::weak_ptr<const items::Item> _item;
  engine::InstanceLoad _loading;
  engine::Ref<engine::SceneObject> _model;
  engine::Ref<engine::SceneObject> _itemShadow;
  engine::Task<> _fitting;
};

}  // namespace ui
