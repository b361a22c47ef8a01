#include "ItemsUiFixture.h"
#include "engine/ui/Label.h"
#include "items/components/AttributeComponents.h"
#include "items/components/BodyComponents.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/DurabilityComponent.h"
#include "ui/items/screens/ItemAttributesInformationController.h"

namespace ui {

namespace {

// "title sign value" of each row, from the top down.
std::vector<std::string> RowsOf(const ItemAttributesInformationController& attributes) {
  std::vector<std::string> rows;
  for (const ItemAttributeView* row : attributes.Object().FindAllBelow<ItemAttributeView>()) {
    if (!row->IsVisible()) continue;
    std::string text;
    for (const engine::Label* label : row->Object().FindAllBelow<engine::Label>())
      if (label->Object().IsActiveSelf()) text += (text.empty() ? "" : " ") + label->Text();
    rows.push_back(text);
  }
  return rows;
}

}  // namespace

TEST_F(ItemsUiTest, ItemsTellWhatTheyAreMeasuredBy) {
  auto& attributes = ShowOnScreen<ItemAttributesInformationController>("UI/Items/ItemAttributes");
  const items::ItemPtr armor = items::Item::CreateDefault();
  armor->AddComponent(std::make_unique<items::ArmorComponent>(items::ArmorComponentData{}));
  armor->AddComponent(
      std::make_unique<items::DurabilityComponent>(items::DurabilityComponentData{.MaxDurability = 50}));
  auto& durability = *armor->GetComponent<items::DurabilityComponent>();
  durability.SetMaxDurability(40);
  durability.SetDurability(34.2f);
  auto info = std::make_unique<items::InfoComponent>();
  info->SetAttributes({{.Value = "last", .AfterMainAttributes = true}, {.Value = "first"}});
  armor->AddComponent(std::move(info));
  attributes.InitializeFrom(*armor);
  const auto rows = RowsOf(attributes);
  ASSERT_EQ(rows.size(), 3u);
  EXPECT_TRUE(rows[0].ends_with("first"));
  EXPECT_EQ(rows[1], "Armor points 35/40 (50)");
  EXPECT_TRUE(rows[2].ends_with("last"));

  attributes.InitializeFrom(*items::Item::CreateDefault());
  EXPECT_FALSE(attributes.HasAttributes());
  EXPECT_TRUE(RowsOf(attributes).empty());
}

}  // namespace ui
