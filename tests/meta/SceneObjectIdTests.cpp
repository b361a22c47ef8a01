/*
 * Checks what a scene object id keeps when it is stored, and when variables that hold it share it.
 * JSON drops the item id and keeps the filter; MessagePack does the reverse. Set makes two
 * properties share one id object, while Clone gives the copy its own.
 */
#include <gtest/gtest.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "items/filters/FilterGroups.h"
#include "meta/guidance/SceneObjectIdProperty.h"

namespace meta {
namespace {

using core::CompareResult;
using core::UniqueId;

TEST(SceneObjectIds, JsonAndMessagePackKeepDifferentParts) {
  items::RegisterTypes(engine::TypeRegistry::Shared());
  const core::TypeResolver types;
  const core::JsonAbstractionSerializer json(types);
  SceneObjectId id{.ObjectType = SceneObjectType::Item, .ItemId = UniqueId::New(), .BotSpawnPointId = UniqueId::New()};
  id.ItemFilter = std::make_shared<items::TrueFilter>();

  const auto fromJson = json.DeserializeObject<SceneObjectId>(json.SerializeObject(id));
  EXPECT_TRUE(fromJson.ItemId.IsEmpty()) << "design data has no item ids, which last for a single raid";
  EXPECT_EQ(fromJson.BotSpawnPointId, id.BotSpawnPointId);
  EXPECT_TRUE(fromJson.ItemFilter);
  const auto fromMsgPack = engine::FromMsgPack<SceneObjectId>(engine::ToMsgPack(id));
  EXPECT_EQ(fromMsgPack.ItemId, id.ItemId);
  EXPECT_FALSE(fromMsgPack.ItemFilter);
}

TEST(SceneObjectIds, CopiedVariablesShareAnId) {
  const SceneObjectIdProperty none;
  SceneObjectIdProperty first(std::make_shared<SceneObjectId>()), second;
  // Two properties without a value are not equal to each other.
  EXPECT_EQ(none.Compare(&second), CompareResult::NotEqual);
  second.Set(&first);
  // Taken before the changes below, so the clone keeps the old values.
  const auto clone = first.Clone();
  first.Value->BotSpawnPointId = UniqueId::New();
  EXPECT_EQ(clone->Compare(&second), CompareResult::Equal) << "spawn points aren't compared";
  // Reaches second through the shared object but not the clone, and the location does count in
  // comparisons.
  first.Value->LocationId = 3;
  EXPECT_EQ(first.Compare(&second), CompareResult::Equal);
  EXPECT_EQ(clone->Compare(&second), CompareResult::NotEqual);
}

}  // namespace
}  // namespace meta
