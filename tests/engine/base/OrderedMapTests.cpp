/*
 * Checks that a map keeps the order in which keys were added, and that searching finds the right
 * entry at sizes on both sides of the change from walking to an index.
 */
#include <string>

#include <gtest/gtest.h>

#include "engine/base/OrderedMap.h"

namespace engine {

// Small maps search by walking, larger maps by an index: both must keep the order through every change.
TEST(OrderedMap, KeepsInsertionOrderWhileKeysComeAndGo) {
  for (int count : {3, 200}) {
    OrderedMap<int, std::string> map;
    for (int i = 0; i < count; ++i) EXPECT_TRUE(map.Add(i * 7, std::to_string(i)));
    EXPECT_FALSE(map.Add(7, "again"));
    // Setting a key that exists changes its value in place. Key 7, erased and set again, moves to
    // the end.
    map.Set(0, "first");
    EXPECT_TRUE(map.Erase(7));
    EXPECT_FALSE(map.Erase(7));
    map.Set(7, "last");

    std::vector<int> keys;
    for (const auto& [key, value] : map) {
      keys.push_back(key);
      EXPECT_EQ(map.Find(key), &value);
    }
    ASSERT_EQ(keys.size(), static_cast<size_t>(count));
    EXPECT_EQ(keys[0], 0);
    EXPECT_EQ(keys[1], 14);
    EXPECT_EQ(keys.back(), 7);
    EXPECT_EQ(map.At(0), "first");
    EXPECT_EQ(map.Find(1), nullptr);
  }
}

TEST(OrderedMap, FindsTextsOfEveryKindThatLookAlike) {
  // The keys have equal length and differ in the first character alone, so comparing lengths or
  // endings can't tell them apart.
  for (int count : {8, 9}) {
    OrderedMap<std::string, int> map;
    for (int i = 0; i < count; ++i) map.Set(std::to_string(i) + "_same_end", i);
    EXPECT_EQ(*map.Find(std::string_view("7_same_end")), 7);
    EXPECT_EQ(*map.Find("0_same_end"), 0);
    EXPECT_FALSE(map.Has("x_same_end"));
    EXPECT_FALSE(map.Has(""));
  }
}

}  // namespace engine
