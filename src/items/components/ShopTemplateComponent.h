#pragma once

#include "core/values/UniqueId.h"
#include "items/model/AbstractItemComponent.h"

namespace items {

struct ShopTemplateComponentData {
  ENGINE_RECORD(ShopTemplateComponentData)
  core::UniqueId ShopTemplateId;
};

// Makes a container in a raid a shop: its content is for sale, and only shop operations can move it.
class ShopTemplateComponent final : public DataComponent<ShopTemplateComponent, ShopTemplateComponentData> {
 public:
  ENGINE_TYPE(ShopTemplateComponent)
  using DataComponent::DataComponent;

  const core::UniqueId& ShopTemplateId() const { return _data->ShopTemplateId; }
  // The character who owns the shop; empty until the shop is opened for the first time.
  const core::UniqueId& NpcBioId() const { return _npcBioId; }
  void SetNpcBioId(const core::UniqueId& npcBioId) { _npcBioId = npcBioId; }

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 private:
  core::UniqueId _npcBioId;
};

}  // namespace items
