#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace engine {
class Camera;
}

namespace battle {

class PhotoStudioLighting;

class PhotoStudioCamera final : public engine::Component {
 public:
  ENGINE_TYPE(PhotoStudioCamera)
  engine::Camera* Camera() const;
  void OnFieldsSet() override;

 private:
  engine::Ref<engine::Camera> _camera;
};

// Marks the place for the photographed model.
class PhotoStudioModelPin final : public engine::Component {
 public:
  ENGINE_TYPE(PhotoStudioModelPin)
};

// The hidden place where items are photographed. Stays when scenes change.
class PhotoStudioRoot final : public engine::Component {
 public:
  ENGINE_TYPE(PhotoStudioRoot)

  // The sizes of the cells for items on screens, and of the gaps between them, in units of the base canvas.
  float CellSize() const { return _defaultCellSize; }
  float CellSpacing() const { return _defaultSpacing; }
  // A full-screen effect to switch off for photographs; may be empty.
  const std::string& RenderFeatureToDisable() const { return _renderFeatureToDisable; }
  battle::PhotoStudioCamera* PhotoStudioCamera() const { return _camera.Get(); }
  engine::Transform* ModelPin() const;
  engine::Transform* LightingRoot() const { return _lightingRoot.Get(); }
  PhotoStudioLighting* Lighting() const;

  void OnFieldsSet() override;
  void OnStart() override;

 private:
  float _defaultCellSize = 140;
  float _defaultSpacing = 12;
  std::string _renderFeatureToDisable;
  engine::Ref<battle::PhotoStudioCamera> _camera;
  engine::Ref<PhotoStudioModelPin> _modelPin;
  engine::Ref<engine::Transform> _lightingRoot;
  engine::Ref<PhotoStudioLighting> _lighting;
};

// For editing: keeps the lights around the model while these are arranged.
class PhotoStudioEditorModelRoot final : public engine::Component {
 public:
  ENGINE_TYPE(PhotoStudioEditorModelRoot)
  void OnLateUpdate() override;

 private:
  engine::Ref<engine::Transform> _lightingRoot;
};

}  // namespace battle
