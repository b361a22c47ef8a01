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

// Shows one item as a model, which fills a panel, and which the player can turn. The template has a stage for the
// model, like the template of CharacterVisualController. The model appears once all its parts are loaded.
//
//   _preview->InitializeFrom(&weapon);   // again after each change of its modules
class UiItemController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(UiItemController)

  // Null shows no item.
  void InitializeFrom(const items::Item* item);
  void Shutdown() { ReleaseModel(); }

  void OnUpdate() override;
  void OnDestroy() override { ReleaseModel(); }

 private:
  void Load(const items::Item& item, const RotationPreset& preset);
  void ShowModules() const;
  bool IsLoaded() const;  // true once the model with all modules is loaded
  // Waits for all parts, then gives the model its size and place.
  engine::Task<> Fit(const RotationPreset& preset);
  void CenterModel(const RotationPreset& preset);
  void ScaleToFit(const RotationPreset& preset);
  void ScaleBackground(engine::Vec3 size);
  void CreateShadow(const RotationPreset& preset);
  void SetBusy(bool busy) const;
  void ReleaseModel();

  engine::Ref<BusyIndicatorView> _loadingIndicator;
  engine::Ref<engine::Transform> _itemPoint;    // the object that the player turns
  engine::Ref<engine::Transform> _shadowPoint;  // the shadow, which turns with the item; lies below a flat object
  engine::AssetRef<engine::Material> _shadowMaterial;
  engine::Ref<engine::Transform> _itemScaleRoot;
  engine::Ref<engine::Transform> _maxPoint;  // the distance from the middle to a corner of the model's space
  engine::Ref<engine::Transform> _lightTransform;
  engine::Ref<engine::Renderer> _background;  // tiles that grow with the model; may be null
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
