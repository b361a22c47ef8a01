#pragma once

#include <string>

#include "battle/stage/scene/HybridCompanion.h"
#include "engine/scene/Component.h"

// Components for maps that request a companion for the entity of their object.
namespace battle {

class HybridCompanionAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(HybridCompanionAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  TransformationCopyType TransformCopyTo = TransformationCopyType::EntityToSceneObject;
};

class HybridCompanionTemplateAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(HybridCompanionTemplateAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  TransformationCopyType _transformCopyType = TransformationCopyType::EntityToSceneObject;
  engine::AssetRef<engine::Template> _template;
};

class HybridCompanionAssetTemplateAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(HybridCompanionAssetTemplateAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  TransformationCopyType _transformCopyType = TransformationCopyType::EntityToSceneObject;
  std::string _assetAddress;
};

// Uses an object of the scene itself as the companion, or a copy of it.
class HybridCompanionSceneObjectAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(HybridCompanionSceneObjectAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  engine::Ref<engine::SceneObject> _companion;
  TransformationCopyType _transformCopyTo = TransformationCopyType::EntityToSceneObject;
  bool _createCompanionDuplicate = false;
  bool _addLocalRenderBounds = false;
};

// For entities whose companion is linked by other code: the companion follows the entity.
class HybridCopyTransformToInjectedAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(HybridCopyTransformToInjectedAuthoring)
  void Convert(engine::ConvertContext& context) override;
};

}  // namespace battle
