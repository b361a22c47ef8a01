/*
 * Checks how visuals are put together from an item and the items in its slots, and how the photo
 * studio turns items into icons. The items are made in code and the scene objects come from small
 * JSON assets, so the tests need no packaged content. Time moves only when a test steps the app.
 * Icon tests also update the studio after each step, because it makes its icons over several
 * frames. Answers reach a View, which records what a listener was told.
 */
#include <gtest/gtest.h>

#include "battle/client/Register.h"
#include "battle/client/photostudio/PhotoStudioManager.h"
#include "battle/stage/visuals/ItemVisualController.h"
#include "core/config/ConfigVarManager.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"
#include "engine/ui/Canvas.h"
#include "items/components/ContainerComponents.h"
#include "items/components/DescriptiveComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/model/BaseComponent.h"

namespace battle {

namespace {

using items::ItemPtr;

// An item with a template of its own.
ItemPtr MakeItem(const std::string& visualName, items::ItemSize size = {1, 1}, size_t slots = 0,
                 bool hiddenInParent = false) {
  // The item is made from a raw pointer to its template, so this vector keeps the templates alive
  // until the program ends. When it grows, only the pointers move, not the templates they own.
  static std::vector<ItemPtr> templates;
  items::BaseComponentData base;
  base.VisualName = visualName;
  base.Size = size;
  const ItemPtr& itemTemplate = templates.emplace_back(
      items::Item::CreateDefault(core::UniqueId::New(), std::make_unique<items::BaseComponent>(std::move(base))));
  items::SlotItemsContainerComponentData container;
  container.ContainerSlots.resize(slots);
  // Items made with no slots get no container component, so tests must call Container() only on
  // items made with at least one slot.
  if (slots) itemTemplate->AddComponent(std::make_unique<items::SlotItemsContainerComponent>(std::move(container)));
  itemTemplate->AddComponent(
      std::make_unique<items::VisualComponent>(items::VisualComponentData{.HiddenInParent = hiddenInParent}));
  return std::make_shared<items::Item>(core::UniqueId::New(), itemTemplate.get());
}

// A box with a place to attach another visual.
constexpr const char* kVisual = R"({"format": 1, "objects": [{"name": "Part",
  "components": [{"type": "TransformAttachment", "_possibleAttachPointIds": [{"Id": 1}]},
                 {"type": "ItemVisualController",
                  "_attachPoints": [{"_id": {"Id": 1}, "_transform": {"ref": "point"}}]},
                 {"type": "MeshRenderer", "mesh": {"asset": "Builtin/Box"}}],
  "children": [{"name": "Point", "id": "point", "transform": {"position": [0, 1, 0]}}]}]})";

// The id "lights" is referenced twice: one object is the root of the lighting and also carries the
// PhotoStudioLighting component.
constexpr const char* kStudio = R"({"format": 1, "objects": [{"name": "Studio",
  "components": [{"type": "PhotoStudioRoot", "_lightingRoot": {"ref": "lights"}, "_lighting": {"ref": "lights"}}],
  "children": [
    {"name": "Camera", "components": [{"type": "Camera"}, {"type": "PhotoStudioCamera"}]},
    {"name": "Pin", "transform": {"position": [0, 0, 2]}, "components": [{"type": "PhotoStudioModelPin"}]},
    {"name": "Lights", "id": "lights", "components": [{"type": "PhotoStudioLighting"}]}]}]})";

struct View final : IIconListener {
  engine::AssetRef<engine::Sprite> Icon;
  // Counts calls, including those with a null sprite, so a test can tell a failed icon (1, no
  // sprite) from a request that was never answered (0).
  int Received = 0;
  bool IsBusy = false;

  void SetItemIcon(const engine::AssetRef<engine::Sprite>& sprite) override {
    Icon = sprite;
    ++Received;
  }
  void SetBusyIndicatorVisible(bool visible) override { IsBusy = visible; }
};

class ItemVisualTest : public testing::Test {
 protected:
  ItemVisualTest() {
    RegisterClientTypes(engine::TypeRegistry::Shared());
    RegisterClientConfigVars(vars);
    // All three names share one JSON text. Items named "Hidden", "Shapeless" or "Nowhere"
    // deliberately have no asset here.
    for (const char* name : {"Weapon", "Mount", "Sight"}) app.Assets().AddFile(name, kVisual);
  }

  core::ConfigVarManager vars;
  engine::HeadlessApp app;
};

// The base constructor registers the types and config vars, then the studio member is built from
// its initializer, and only then does this constructor run. The canvas is therefore linked to a
// finished studio.
struct IconTest : ItemVisualTest {
  IconTest() {
    auto& canvas = engine::CreateObject<engine::RectTransform>("Canvas").AddComponent<engine::Canvas>();
    app.Step();
    studio.LinkBaseCanvas(canvas);
  }
  // The app steps first, so the studio sees loads that finished in the same frame. The defaults
  // make 5 frames of 0.02 seconds; Pass(9, 1) covers 9 seconds in as many frames.
  void Pass(int frames = 5, double seconds = 0.02) {
    for (int i = 0; i < frames; ++i) {
      app.Step(seconds);
      studio.Update();
    }
  }

  // The comma expression adds the asset and then yields its name. It has to happen inside the
  // initializer, since the studio is built before the constructor's body could add the file.
  PhotoStudioManager studio{
      *Instantiate(app.LoadTemplate((app.Assets().AddFile("Studio", kStudio), "Studio")))->Find<PhotoStudioRoot>()};
};

}  // namespace

TEST_F(ItemVisualTest, ShowsModulesOfModules) {
  const engine::LogCapture log;
  const ItemPtr weapon = MakeItem("Weapon", {3, 1}, 3), mount = MakeItem("Mount", {1, 1}, 1), sight = MakeItem("Sight");
  const ItemPtr hidden = MakeItem("Hidden", {1, 1}, 0, true), shapeless = MakeItem("Shapeless");
  weapon->Container()->AddItem(*mount);
  weapon->Container()->AddItem(*hidden);
  weapon->Container()->AddItem(*shapeless);
  // Taken away only after the item lies in its slot, so that the update meets an item whose
  // BaseComponent is gone. The single error counted below comes from it.
  shapeless->TryRemoveComponent<items::BaseComponent>();
  mount->Container()->AddItem(*sight);

  engine::SceneObject& root = *Instantiate(app.LoadTemplate("Weapon"));
  auto& visual = *root.Find<ItemVisualController>();
  int changes = 0;
  visual.OnAssetsLoaded.Add(&visual, [&] { ++changes; });
  // Hidden before the first update, while no module is loaded yet; modules that arrive later must
  // take over this state.
  visual.SetRenderersVisible(false, false);
  visual.UpdateFrom(*items::GetSlots(*weapon), false, false);
  EXPECT_FALSE(visual.CheckAssetsLoaded());
  // The limit of 20 frames turns a load that never ends into a failed assertion instead of an
  // endless loop.
  for (int i = 0; i < 20 && !visual.CheckAssetsLoaded(); ++i) app.Step();
  ASSERT_TRUE(visual.AssetsLoaded());
  EXPECT_GT(changes, 1);

  // Attachments follow the slots: mount, hidden, shapeless. The last keeps its entry although it
  // has no usable visual.
  ASSERT_EQ(visual.Attachments().size(), 3u);
  EXPECT_TRUE(visual.Attachments()[1].Hidden);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't find BaseComponent"), 1) << log.Text();
  ItemVisualController& mountVisual = *visual.Attachments()[0].Visual.Get();
  // A Ref turns false when its object is destroyed, which is how the removal is noticed further
  // down.
  const engine::Ref<ItemVisualController> sightVisual = mountVisual.Attachments()[0].Visual;
  // The attach point lies 1 above the origin of each box: the mount sits at 1 and the sight on it
  // at 1 + 1 = 2.
  EXPECT_EQ(sightVisual->GetTransform().Position(), engine::Vec3(0, 2, 0))
      << "a module sits on top of the module that holds it";
  EXPECT_FALSE(sightVisual->Find<engine::Renderer>()->IsEnabled())
      << "a module that loads while the weapon is hidden stays hidden";

  mount->Container()->RemoveItem(*sight);
  // The second update must touch only what changed: the sight's visual goes, while the mount keeps
  // the very same object.
  visual.UpdateFrom(*items::GetSlots(*weapon), false, false);
  app.Step();
  EXPECT_FALSE(sightVisual);
  EXPECT_EQ(visual.Attachments()[0].Visual.Get(), &mountVisual);
}

TEST_F(IconTest, EqualItemsShareAnIcon) {
  const ItemPtr item = MakeItem("Sight", {2, 1});
  View first, second, other, late;
  studio.SetItemIcon(item.get(), first, true);
  studio.SetItemIcon(item.get(), second, true);
  studio.SetItemIcon(item.get(), other, true);
  // Passing null withdraws the request made just before: the busy indicator goes off at once, and
  // no icon is delivered later.
  studio.SetItemIcon(nullptr, other, true);
  EXPECT_TRUE(first.IsBusy && second.IsBusy && !other.IsBusy);
  Pass();
  ASSERT_TRUE(first.Icon);
  EXPECT_EQ(first.Icon, second.Icon);
  EXPECT_EQ(other.Received, 0);
  EXPECT_FALSE(first.IsBusy || second.IsBusy);
  EXPECT_EQ(first.Icon->PixelRect(), (engine::Rect{0, 0, 496, 238})) << "small icons are drawn larger";
  // There is no Pass after this request, so the finished icon has to be handed over within the
  // call.
  studio.SetItemIcon(item.get(), late, true);
  EXPECT_EQ(late.Icon, first.Icon);

  const engine::LogCapture log;
  View missing;
  // No asset has this name. The listener still gets one call, with a null sprite, and its busy
  // indicator is cleared.
  studio.SetItemIcon(MakeItem("Nowhere").get(), missing, true);
  Pass();
  EXPECT_EQ(missing.Received, 1);
  EXPECT_FALSE(missing.Icon || missing.IsBusy);
}

TEST_F(IconTest, ItemsThatChangeMeanwhileGetANewIcon) {
  const ItemPtr weapon = MakeItem("Weapon", {3, 1}, 1), sight = MakeItem("Sight");
  View before, after, late;
  studio.SetItemIcon(weapon.get(), before, true);
  // The contents change while the first request is still waiting. A later request must get the
  // icon of the new contents, so the icon can't be tied to the item's identity alone.
  weapon->Container()->AddItem(*sight);
  studio.SetItemIcon(weapon.get(), after, true);
  Pass(10);
  studio.SetItemIcon(weapon.get(), late, true);
  ASSERT_TRUE(late.Icon);
  EXPECT_EQ(late.Icon, after.Icon);
}

TEST_F(IconTest, StuckIconsDontBlockNewOnes) {
  const engine::LogCapture log;
  app.Assets().Hold("Sight");
  std::vector<ItemPtr> weapons, sights;
  // The studio keeps references to these views, so the vector has its full size from the start;
  // growing it would move them.
  std::vector<View> late(4);  // as many icons as the studio makes at a time
  for (View& view : late) {
    weapons.push_back(MakeItem("Weapon", {3, 1}, 1));
    sights.push_back(MakeItem("Sight"));
    weapons.back()->Container()->AddItem(*sights.back());
    studio.SetItemIcon(weapons.back().get(), view, true);
  }
  View other;
  studio.SetItemIcon(MakeItem("Mount").get(), other, true);
  // After 9 seconds the four held icons still occupy the studio and the fifth request waits. After
  // 18 they have been given up, so the limit lies between the two.
  Pass(9, 1);
  EXPECT_TRUE(late[0].IsBusy);
  EXPECT_EQ(other.Received, 0);
  Pass(9, 1);
  EXPECT_TRUE(other.Icon);
  for (const View& view : late) EXPECT_FALSE(view.Icon || view.IsBusy);

  // With the asset released, the same weapon and view can be used again; the earlier failure must
  // not be remembered as the result.
  app.FinishLoad("Sight");
  studio.SetItemIcon(weapons[0].get(), late[0], true);
  Pass();
  EXPECT_TRUE(late[0].Icon) << "the studio tries a failed icon again";
}

}  // namespace battle
