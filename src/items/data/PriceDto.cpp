/*
 * Describes a price as a list of template and count pairs, with a numeric key for each field.
 */
#include "items/data/PriceDto.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void ItemAsResource::Describe(engine::TypeBuilder<ItemAsResource>& t) {
  t.Field("ItemTemplateId", &ItemAsResource::ItemTemplateId).Key(0);
  t.Field("Count", &ItemAsResource::Count).Key(1);
}

void PriceDto::Describe(engine::TypeBuilder<PriceDto>& t) {
  t.Field("Items", &PriceDto::Items).Key(0);
}

}  // namespace items
