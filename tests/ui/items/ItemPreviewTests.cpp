/*
 * Checks that the item preview shows the figure of the last requested item and a busy indicator
 * while it waits. Figures arrive in later passes, so requests can overtake each other: the test
 * replaces a pending item, repeats the same item and asks for a figure that cannot be loaded.
 */
#include "ItemsUiFixture.h"
#include "engine/testing/LogCapture.h"
#include "items/model/BaseComponent.h"
#include "ui/framework/animation/BusyIndicatorView.h"
#include "ui/items/screens/information/UiItemController.h"

namespace ui {

struct ItemPreviewTest : ItemsUiTest {
  // Makes an item of a new template with this figure.
  items::ItemPtr MakeItem(const std::string& visualName) {
    items::BaseComponentData base;
    base.VisualName = visualName;
    // The item gets only a raw pointer to its template, so the vector owns the templates for the
    // whole test. Growth moves the owning pointers, not the templates.
    const items::ItemPtr& itemTemplate = templates.emplace_back(
        items::Item::CreateDefault(core::UniqueId::New(), std::make_unique<items::BaseComponent>(std::move(base))));
    return std::make_shared<items::Item>(core::UniqueId::New(), itemTemplate.get());
  }

  std::vector<items::ItemPtr> templates;
  UiItemController& preview = ShowOnScreen<UiItemController>("UI/Items/ItemPreview");
};

TEST_F(ItemPreviewTest, ShowsTheLastItemOnly) {
  const items::ItemPtr rifle = MakeItem("Items/PatrolRifle"), pack = MakeItem("Items/Backpack");
  const auto* busy = preview.Object().FindBelow<BusyIndicatorView>();
  preview.InitializeFrom(rifle.get());
  EXPECT_TRUE(busy->IsVisible());
  // No pass lies between the two requests, so the rifle is still awaited when it is replaced.
  preview.InitializeFrom(pack.get());
  Pass(0.1);
  for (int i = 0; i < 20; ++i) Pass(0.05);
  EXPECT_FALSE(preview.Object().FindChild("PatrolRifle"));
  const engine::SceneObject* shown = preview.Object().FindChild("Backpack");
  ASSERT_TRUE(shown);
  EXPECT_FALSE(busy->IsVisible());
  EXPECT_GT(shown->GetTransform().Scale().x, 1) << "a small item is enlarged";

  preview.InitializeFrom(pack.get());
  EXPECT_EQ(preview.Object().FindChild("Backpack"), shown) << "the same item keeps its figure";
  preview.InitializeFrom(pack.get());  // repeated while the figure is being resized
  const engine::LogCapture log;
  // The caller's pointer to this item ends with the statement, before the next pass.
  preview.InitializeFrom(MakeItem("Items/Missing").get());
  Pass(0.1);
  EXPECT_FALSE(busy->IsVisible()) << "a missing figure ends the waiting";
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "A task failed"), 0) << log.Text();
}

}  // namespace ui
