/*
 * Saves and restores the owner of a shop container and registers the component, whose shop
 * template id comes from its data record.
 */
#include "items/components/ShopTemplateComponent.h"

#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

static constexpr std::string_view kOwnerId = "ShopTemplateComponent";
static constexpr std::string_view kNpcBioId = "npc_bio_id";

// An empty id is left out, so a shop without an owner adds nothing to the data.
void ShopTemplateComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  if (!_npcBioId.IsEmpty()) data.TryAdd(kOwnerId, kNpcBioId, _npcBioId.ToString());
}

void ShopTemplateComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  // Replaces the current owner even when the key is absent.
  _npcBioId = data.RetrieveId(kOwnerId, kNpcBioId);
}

void ShopTemplateComponentData::Describe(engine::TypeBuilder<ShopTemplateComponentData>& t) {
  t.Field("ShopTemplateId", &ShopTemplateComponentData::ShopTemplateId);
}

void ShopTemplateComponent::Describe(engine::TypeBuilder<ShopTemplateComponent>& t) {
  t.TypeId("ShopTemplateComponent").Base<AbstractItemComponent>();
  t.Field("_data", &ShopTemplateComponent::_data);
}

}  // namespace items
