#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/values/UniqueId.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "items/events/ItemSpawnOptions.h"

namespace battle {

// Makes its object a spawn point for items. The object needs a SceneObjectAuthoring, too.
class DroppedItemSpawnPointAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(DroppedItemSpawnPointAuthoring)
  enum class SpawnPointTypes : int32_t { SoloItem = 0, Container = 1, InvisibleContainer = 2 };
  enum class VisualSizes : int32_t { Small = 0, Medium = 1, Big = 2, Large = 3 };
  friend void Describe(engine::TypeBuilder<SpawnPointTypes>& t);
  friend void Describe(engine::TypeBuilder<VisualSizes>& t);

  bool IsLegacy() const { return _isLegacy; }
  // The name that designers know the point by. It tells the map, the area or the group, and the end of the id.
  std::string MakeName(std::string_view map) const;

  void Convert(engine::ConvertContext& context) override;

 private:
  bool _isLegacy = true;  // true for older maps, which lack the field
  std::string _areaName = "CommonArea";
  SpawnPointTypes _spawnPointType = SpawnPointTypes::SoloItem;
  VisualSizes _visualSize = VisualSizes::Small;  // for designers, as is the description
  std::string _textDescription;
  std::string _containerTemplateId;  // for both types with a container
  bool _overrideInteractionCollider = false;
  engine::Vec3 _overrideInteractionColliderCenter;
  engine::Vec3 _overrideInteractionColliderSize;
  bool _mainItemAutoRespawn = false;
};

// On the parent of spawn points that share their loot, see ItemSpawnPointGroupData. It needs a SceneObjectAuthoring,
// too.
class ItemSpawnPointGroupAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(ItemSpawnPointGroupAuthoring)
  const std::string& GroupName() const { return _groupName; }
  std::string MakeName(std::string_view map) const;

 private:
  std::string _groupName = "CommonGroup";
};

// Makes its object a dropped item. It belongs on templates for items that need an entity of their own.
class DroppedItemAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(DroppedItemAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  core::UniqueId _id;
  core::UniqueId _templateId;
  int32_t _personalForPlayerId = 0;
  items::ItemSpawnOptions _spawnOptions = items::ItemSpawnOptions::None;
};

class OverrideInteractionColliderAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(OverrideInteractionColliderAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  bool _override = false;
  engine::Vec3 _center;
  engine::Vec3 _size;
};

// An item that a designer has put into the scene by hand, to see how it looks there.
struct InEditorDroppedItemSpawn {
  core::UniqueId TemplateId;
};
class InEditorDroppedItemSpawnAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(InEditorDroppedItemSpawnAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  core::UniqueId _templateId;
};

}  // namespace battle
