/*
 * Dresses a small figure from JSON assets and checks what its visual controller attaches, hides,
 * moves and colours. Each test puts items into equipment slots, hands the equipment to UpdateFrom
 * and, where models are involved, steps the app until they have loaded. Changes to the equipment
 * have no effect on the figure until UpdateFrom is called. Some results show directly after that
 * call, such as removed clothes, moved places and effects, while new models need the steps.
 */
#include <map>

#include <gtest/gtest.h>

#include "battle/stage/Register.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/IHighlightAnchor.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "items/components/DescriptiveComponents.h"
#include "items/equipment/Equipment.h"
#include "items/model/BaseComponent.h"

namespace battle {

namespace {

using items::EquipmentSlotType;
using items::ItemPtr;

// A figure with three bones, wearing clothes on its chest and its head.
constexpr const char* kFigure = R"({"format": 1, "objects": [{"name": "Figure", "components": [
  {"type": "EquipmentVisualController",
   "_supportedSlots": [{"SlotType": "Backpack"}, {"SlotType": "AssaultVest"}, {"SlotType": "Helmet"}],
   "_materialOverrideSlots": [{"Slot": "Helmet", "MaterialOverrideSlot": "BodyPartHeadCamouflage"}],
   "_slotItemReplaceFxList": [{"SlotTypeId": 6, "AttachPoint": {"ref": "head"}, "Template": {"asset": "Puff"}}],
   "_optimizedSlotsVisualList": [{"SlotTypeId": 5, "HiddenPropertyName": "_HidesBack"}],
   "_optimizedVisualRendererList": [{"ref": "body"}],
   "_movingPlaces": [{"SlotType": "Backpack", "Place": {"ref": "sling"}, "WithoutItem": {"ref": "back"}, "WithItem": {"ref": "side"}}],
   "_attachPoints": [{"_id": {"Id": 0}, "_transform": {"ref": "hips"}}, {"_id": {"Id": 2}, "_transform": {"ref": "head"}}]}],
  "children": [{"name": "Body", "components": [{"type": "MeshRenderer", "id": "body", "materials": [{"asset": "Cloth"}]}]},
    {"name": "Back", "id": "back", "children": [{"name": "Sling", "id": "sling"}]}, {"name": "Side", "id": "side"},
    {"name": "Hips", "id": "hips", "transform": {"position": [0, 1, 0]}, "children": [
    {"name": "Spine", "transform": {"position": [0, 0.5, 0], "rotation": [0, 90, 0]}, "children": [
      {"name": "Head", "id": "head", "transform": {"position": [0, 0.5, 0]}}]}]}]}]})";

// The shirt brings its own Hips and Spine, named like the figure's bones so that they can be
// matched. Tail has no counterpart there and is allowed only because _keepBones lists it.
constexpr const char* kShirt = R"({"format": 1, "objects": [{"name": "Shirt", "components": [
  {"type": "SkinnedAttachment", "_skeletonRoot": {"ref": "bones"}, "_keepBones": [{"ref": "tail"}]}],
  "children": [{"name": "Hips", "id": "bones", "transform": {"position": [0, 1, 0]}, "children": [
    {"name": "Tail", "id": "tail"}, {"name": "Spine", "transform": {"position": [0, 0.5, 0]}}]}]}]})";

// The hat hangs on a single point, id 2, which is the figure's head. Its override controller names
// the renderer whose material camouflage can replace.
constexpr const char* kHat = R"({"format": 1, "objects": [{"name": "Hat", "components": [
  {"type": "TransformAttachment", "_possibleAttachPointIds": [{"Id": 2}]},
  {"type": "MeshRenderer", "id": "renderer", "materials": [{"asset": "Cloth"}]},
  {"type": "MaterialOverrideController", "_renderers": [{"ref": "renderer"}], "_overrideMaterial": {"asset": "Paint"}}]}]})";

// Has the model highlighted at its tail.
class TailAnchor final : public engine::Component, public IHighlightAnchor {
 public:
  ENGINE_TYPE(TailAnchor)
  engine::SceneObject* HighlightAnchor() const override { return Object().FindChild("Tail"); }
};
void TailAnchor::Describe(engine::TypeBuilder<TailAnchor>& t) {
  t.Base<engine::Component>().Implements<IHighlightAnchor>();
}

class EquipmentVisualTest : public testing::Test {
 protected:
  EquipmentVisualTest() {
    RegisterStageTypes(engine::TypeRegistry::Shared());
    // The Coat asset names this component by type, so it has to be registered before that asset is
    // loaded.
    engine::TypeRegistry::Shared().Add<TailAnchor>();
    for (const char* material : {"Cloth", "Paint"}) app.Assets().AddFile(material, R"({"format": 1, "shader": "Lit"})");
    app.Assets().AddFile("Stripes",
                         R"({"format": 1, "type": "MaterialAnimationAsset", "_floatShaderAnimatedProperties": [
        {"ShaderParamName": "_Stripes", "StartValue": 3, "EndValue": 3}]})");
    app.Assets().AddFile("Puff", R"({"format": 1, "objects": [{"name": "Puff", "components": [
        {"type": "PoolableObjectConfiguration", "_poolSize": 1}]}]})");
    app.Assets().AddFile("Figure", kFigure);
    app.Assets().AddFile("Shirt", kShirt);
    app.Assets().AddFile("Hat", kHat);
    figure = Instantiate(app.LoadTemplate("Figure"));
    outfit = figure->Find<EquipmentVisualController>();
  }

  static items::EquipmentSettingsData MakeSettings() {
    items::EquipmentSettingsData settings;
    // The order gives the slot numbers that the tests use: 0 is the backpack, 1 the vest, 2 the
    // helmet and 3 the head camouflage.
    for (const auto type : {EquipmentSlotType::Backpack, EquipmentSlotType::AssaultVest, EquipmentSlotType::Helmet,
                            EquipmentSlotType::BodyPartHeadCamouflage})
      settings.ItemSlots.emplace_back(static_cast<int32_t>(type));
    return settings;
  }

  // Items with the same visual have the same template.
  void PutOn(int32_t slot, const std::string& visualName) {
    // The reference points into the map, so a template made below is stored there and found by the
    // next call with the same name.
    ItemPtr& itemTemplate = templates[visualName];
    if (!itemTemplate) {
      items::BaseComponentData base;
      base.VisualName = visualName;
      itemTemplate =
          items::Item::CreateDefault(core::UniqueId::New(), std::make_unique<items::BaseComponent>(std::move(base)));
      // Camouflage has no model of its own here; the component names the material animation to
      // apply.
      if (visualName == "Stripes")
        itemTemplate->AddComponent(
            std::make_unique<items::MaterialOverrideComponent>(items::MaterialOverrideComponentData{visualName}));
    }
    // The slot is emptied first, so the same call serves to put on and to replace an item.
    equipment.RemoveItemFromSlot(slot);
    // Each item gets a new id even when it looks like an old one. The item receives a plain
    // pointer to its template, which the map owns, and kept holds the item itself until the test
    // ends.
    kept.push_back(std::make_shared<items::Item>(core::UniqueId::New(), itemTemplate.get()));
    // A failed ASSERT returns only from this helper; the calling test goes on.
    ASSERT_TRUE(equipment.EquipItem(*kept.back(), slot));
  }

  const engine::SceneObject* Worn(EquipmentSlotType slot) const { return outfit->GetAttachedVisualFromSlot(slot); }
  // Ten steps give the requested models time to load and attach.
  void Pass() {
    for (int i = 0; i < 10; ++i) app.Step();
  }

  engine::HeadlessApp app;
  std::map<std::string, ItemPtr> templates;
  std::vector<ItemPtr> kept;
  items::EquipmentSettingsData settings = MakeSettings();
  // Built from settings, so it must stay declared after that field.
  items::Equipment equipment{core::UniqueId::New(), settings};
  engine::SceneObject* figure = nullptr;
  EquipmentVisualController* outfit = nullptr;
};

}  // namespace

TEST_F(EquipmentVisualTest, ClothesFollowTheBonesOfTheirWearer) {
  const engine::LogCapture log;
  PutOn(1, "Shirt");
  PutOn(2, "Hat");
  outfit->UpdateFrom(equipment, false);
  Pass();
  const engine::SceneObject& spine = *figure->FindChild("Spine");
  const engine::SceneObject* wornSpine = nullptr;
  // Each worn bone becomes a child of the figure's bone of the same name, so the shirt's Spine is
  // looked for directly below the figure's.
  for (size_t i = 0; i < spine.ChildCount(); ++i)
    if (spine.Child(i).Name() == "Spine") wornSpine = &spine.Child(i);
  ASSERT_TRUE(wornSpine);
  EXPECT_EQ(wornSpine->Position(), spine.Position());
  // The bones add up to 1 + 0.5 + 0.5 = 2. The spine's turn about the y axis doesn't change the
  // height.
  EXPECT_EQ(Worn(EquipmentSlotType::Helmet)->Position(), engine::Vec3(0, 2, 0));
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 0)
      << log.Text() << "the shirt may keep its tail, a bone that the figure lacks";

  // The reference tests false once its object is destroyed, which a plain pointer couldn't show.
  // The slot is empty directly after the update; the bones are checked after some steps.
  const engine::Ref<engine::SceneObject> bone = const_cast<engine::SceneObject*>(wornSpine);
  equipment.RemoveItemFromSlot(1);
  outfit->UpdateFrom(equipment, false);
  EXPECT_FALSE(Worn(EquipmentSlotType::AssaultVest));
  Pass();
  EXPECT_FALSE(bone) << "clothes leave no bones behind on the figure";
}

TEST_F(EquipmentVisualTest, ClothesAreHighlightedAtTheirAnchor) {
  app.Assets().AddFile("Coat", R"({"format": 1, "objects": [{"name": "Coat", "components": [
      {"type": "TransformAttachment", "_possibleAttachPointIds": [{"Id": 2}]}, {"type": "TailAnchor"}],
      "children": [{"name": "Tail"}]}]})");
  PutOn(1, "Coat");
  PutOn(2, "Hat");
  outfit->UpdateFrom(equipment, false);
  Pass();
  const auto highlighted = [&](EquipmentSlotType slot) {
    return outfit->GetAttachedVisualHighlightAnchorFromSlot(slot).Name();
  };
  // The coat names its tail as anchor, the hat has none and stands for itself, and an empty slot
  // falls back to the whole figure.
  EXPECT_EQ(highlighted(EquipmentSlotType::AssaultVest), "Tail");
  EXPECT_EQ(highlighted(EquipmentSlotType::Helmet), "Hat");
  EXPECT_EQ(highlighted(EquipmentSlotType::Backpack), "Figure");
}

TEST_F(EquipmentVisualTest, FigureIsHiddenUntilClothesAreLoaded) {
  const engine::LogCapture log;
  int dressed = 0;
  outfit->SetWhenEmptyHideTillFullyLoaded(true);
  PutOn(0, "Shirt");
  // No asset has this name, so its load can't succeed. The callback must come all the same.
  PutOn(1, "Missing");
  PutOn(2, "Hat");
  outfit->UpdateFrom(equipment, nullptr, [&] {
    ++dressed;
    // When the callback runs, the clothes that did load must already be visible.
    EXPECT_TRUE(Worn(EquipmentSlotType::Backpack)->IsActiveSelf());
    EXPECT_TRUE(Worn(EquipmentSlotType::Helmet)->IsActiveSelf());
  });
  // Stops at the first callback, or after ten steps so that a callback that never comes fails the
  // test instead of hanging it.
  for (int i = 0; i < 10 && dressed == 0; ++i) {
    // Until then a model may be absent or attached but inactive; it only may not be seen.
    for (const auto slot : {EquipmentSlotType::Backpack, EquipmentSlotType::Helmet})
      EXPECT_FALSE(Worn(slot) && Worn(slot)->IsActiveSelf());
    app.Step();
  }
  EXPECT_EQ(dressed, 1) << "missing clothes don't delay the figure";

  const engine::SceneObject* hat = Worn(EquipmentSlotType::Helmet);
  PutOn(2, "Hat");
  outfit->UpdateFrom(equipment, nullptr, [&] { ++dressed; });
  // Nothing has to load, so the callback runs within UpdateFrom, without a step.
  EXPECT_EQ(dressed, 2) << "there are no clothes to wait for";
  EXPECT_EQ(Worn(EquipmentSlotType::Helmet), hat) << "a new hat of the same kind keeps the visual";
}

TEST_F(EquipmentVisualTest, ALateModelIsNotShown) {
  // No step lies between the two updates, so the shirt is still loading when the hat replaces it.
  PutOn(2, "Shirt");
  outfit->UpdateFrom(equipment, false);
  PutOn(2, "Hat");
  outfit->UpdateFrom(equipment, false);
  Pass();
  EXPECT_EQ(Worn(EquipmentSlotType::Helmet)->Name(), "Hat");
  // A single attachment below the figure shows that the shirt wasn't left behind somewhere outside
  // the slot.
  EXPECT_EQ(figure->FindAllBelow<BaseAttachment>().size(), 1u);
}

TEST_F(EquipmentVisualTest, CamouflageColoursClothes) {
  static const int32_t kStripes = engine::PropertyId("_Stripes");
  // Looks the material up on each call, because colouring may exchange it.
  const auto stripes = [this] {
    return Worn(EquipmentSlotType::Helmet)->Find<engine::Renderer>()->SharedMaterials()[0]->GetFloat(kStripes);
  };
  PutOn(2, "Hat");
  PutOn(3, "Stripes");
  outfit->UpdateFrom(equipment, false);
  Pass();
  // The animation starts and ends at 3, so the value doesn't depend on how many steps have passed.
  // The figure's settings tie slot 3 to the helmet, which is why the hat changes.
  EXPECT_EQ(stripes(), 3);
  equipment.RemoveItemFromSlot(3);
  outfit->UpdateFrom(equipment, false);
  // Without camouflage the hat shows a material on which _Stripes was never set, and it does so
  // without a further step.
  EXPECT_EQ(stripes(), 0);
}

TEST_F(EquipmentVisualTest, ChangedHatPlaysAnEffect) {
  ObjectsPool pool;
  outfit->InitializeFrom(pool);
  PutOn(2, "Hat");
  outfit->UpdateFrom(equipment, false);
  EXPECT_FALSE(figure->FindChild("Puff")) << "a new figure plays no effect";
  PutOn(2, "Shirt");
  // The flag is true this time, and the effect appears at once, before the shirt has loaded.
  outfit->UpdateFrom(equipment, true);
  const engine::SceneObject* puff = figure->FindChild("Puff");
  ASSERT_TRUE(puff);
  EXPECT_EQ(puff->Parent()->Name(), "Head");
  Pass();
  // The pool is local and would go before the fixture's figure, which was given it. The figure is
  // destroyed first so that it can't use a dead pool.
  DestroyNow(figure);
}

TEST_F(EquipmentVisualTest, PlacesMakeWayForAWornItem) {
  // No steps are taken, so the sling has to move as soon as the slot changes, without waiting for
  // the model.
  const auto placeOfSling = [&] {
    outfit->UpdateFrom(equipment, false);
    return figure->FindChild("Sling")->Parent()->Name();
  };
  EXPECT_EQ(placeOfSling(), "Back");
  PutOn(0, "Shirt");
  EXPECT_EQ(placeOfSling(), "Side");
  equipment.RemoveItemFromSlot(0);
  EXPECT_EQ(placeOfSling(), "Back");
}

TEST_F(EquipmentVisualTest, BodyHidesMissingParts) {
  const engine::Renderer& body = *figure->FindChild("Body")->Find<engine::Renderer>();
  // Kept only to compare addresses: the same address means that the body didn't get a material of
  // its own.
  const engine::Material* shared = body.SharedMaterials()[0].Get();
  PutOn(0, "Shirt");
  outfit->UpdateFrom(equipment, false);
  EXPECT_EQ(body.SharedMaterials()[0].Get(), shared) << "bodies without missing parts share their material";
  equipment.RemoveItemFromSlot(0);
  outfit->UpdateFrom(equipment, false);
  // With the backpack gone, the property that the figure lists for that slot is set to 1 on the
  // body's material.
  EXPECT_EQ(body.SharedMaterials()[0]->GetFloat(engine::PropertyId("_HidesBack")), 1);
}

}  // namespace battle
