#include "items/model/ItemTemplatesRepository.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void ItemStatusData::Describe(engine::TypeBuilder<ItemStatusData>& t) {
  t.Field("Id", &ItemStatusData::Id);
}

}  // namespace items
