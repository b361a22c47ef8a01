/*
 * Binds two kinds of records, item templates and item statuses, to the JSON files that hold them.
 * Both repository classes only name their file and leave the rest to the shared base class, except
 * that the one for templates also overrides the check of a row.
 */
#pragma once

#include "core/data/MultiObjectDataRepository.h"
#include "items/model/Item.h"

namespace items {

using IItemTemplatesRepository = core::IMultiObjectDataRepository<Item, core::UniqueId>;

// The templates for making items. A template is an item whose components have no owner.
class ItemTemplatesRepository final : public core::MultiObjectDataRepository<Item, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "item_templates.json"; }

 protected:
  void CheckRow(const Item& row) const override;
};

struct ItemStatusData {
  ENGINE_RECORD(ItemStatusData)
  int32_t Id = 0;
  int32_t GetId() const { return Id; }
};

using IItemStatusDataRepository = core::IMultiObjectDataRepository<ItemStatusData, int32_t>;

class ItemStatusDataRepository final : public core::MultiObjectDataRepository<ItemStatusData, int32_t> {
 public:
  std::string_view FilePath() const override { return "item_statuses.json"; }
};

}  // namespace items
