#pragma once

#include <string>

#include "battle/stage/scene/HybridCompanion.h"
#include "engine/scene/Component.h"

// How objects of a map say which companions their entities have.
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

// An object of the scene itself, or a copy of it.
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

// For entities that get their object from elsewhere: it goes where they are.
class HybridCopyTransformToInjectedAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(HybridCopyTransformToInjectedAuthoring)
  void Convert(engine::ConvertContext& context) override;
};

}  // namespace battle
