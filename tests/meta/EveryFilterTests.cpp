/*
 * Reads the registered filter types from JSON that holds nothing but a type id, then asks each
 * filter about one item of every template in the test design data.
 */
#include <gtest/gtest.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/types/TypeRegistry.h"
#include "items/model/IItemsFilter.h"
#include "metatest/TestAccountContext.h"

namespace meta {

// Each filter can be read from design data with its defaults, and accepts objects of any kind.
TEST(EveryFilter, CanBeReadAndAsked) {
  TestAccount account;
  std::vector<items::ItemPtr> things;
  for (const auto& itemTemplate : TestDesignData::Get().Templates.GetAllData())
    things.push_back(account.Items.Create(itemTemplate->Id()));
  const core::TypeResolver types;
  const core::JsonAbstractionSerializer json(types, core::JsonAbstractionSerializer::Form::DesignData);
  int count = 0;
  for (const engine::TypeInfo* type : types.Types().DerivedFrom(engine::TypeOf<items::IItemsFilter>())) {
    const uint16_t id = types.ResolveIdByType(*type);
    // A type without an id can't be named by $type, and one that can't be created can't be read.
    if (id == engine::TypeRegistry::kNoId || !type->CanCreate()) continue;
    SCOPED_TRACE(type->Name());
    ASSERT_NO_THROW({
      const auto filter =
          json.DeserializeObject<std::shared_ptr<const items::IItemsFilter>>("{\"$type\": " + std::to_string(id) + "}");
      for (const items::ItemPtr& thing : things) filter->IsCompatible(*thing);
    });
    ++count;
  }
  // Without this the test would also pass if no filter were registered and the loop did nothing.
  EXPECT_GT(count, 20);
}

}  // namespace meta
