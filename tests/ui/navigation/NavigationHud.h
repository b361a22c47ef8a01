/*
 * Sets up the compass and the map of the raid screen without a raid, for tests that need them.
 * NavigationHud creates a camera, a scope and the screen, and passes itself to the navigation
 * controller as the source of the player's position, direction and attributes. Tests turn the
 * camera, change the attributes or add marks, and then let the app step. The fixture's services
 * must outlive it, since its scope is built on theirs.
 */
#pragma once

#include "battle/client/loading/SceneManager.h"
#include "battle/raid/hud/IHudDataProvider.h"
#include "battle/stage/camera/CameraManager.h"
#include "core/events/EventManager.h"
#include "engine/render/Camera.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "items/attributes/IAttributeHost.h"
#include "items/attributes/IAttributesDataProvider.h"
#include "meta/maps/MapSettingsData.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/guidance/HighlightRequesterController.h"
#include "ui/guidance/HighlightSelectedMarkerManager.h"
#include "ui/navigation/NavigationSystemController.h"
#include "ui/navigation/NavigationSystemSceneConfigurationLoader.h"

namespace ui {

// Attributes of a character that only say whether it has a map.
struct MapAttribute final : items::IReadOnlyAttributeHost, items::IAttributesDataProvider {
  std::optional<float> TryGetFloatValue(items::AttributeId) const override { return {}; }
  std::optional<float> TryGetFloatBaseValue(items::AttributeId) const override { return {}; }
  std::optional<bool> TryGetBooleanValue(items::AttributeId id) const override {
    // Other attributes stay without a value. A test that changes hasMap must also publish the
    // event for changed attributes to make the screen look again.
    return id == items::AttributeId::MiniMapAbility ? hasMap : std::nullopt;
  }
  void GatherAllAttributeModificationSources(items::AttributeModificationsSourceGroup&) const override {}

  const IReadOnlyAttributeHost& GetAttributeHost() const override { return *this; }
  float GetCarryingWeightLimit() const override { return 0; }
  float GetCarryingWeight() const override { return 0; }
  int32_t GetOverweightLevel() const override { return 0; }

  std::optional<bool> hasMap = true;
};

// Compass and map of a character in the middle of a scene that has no map.
struct NavigationHud final : battle::INavigationDataProvider {
  NavigationHud(engine::HeadlessApp& app, engine::Scope& services)
      : app(app), markers(services.Get<core::EventManager>()) {
    // The camera has to exist before the controller is initialized below, because
    // GetOwnerTransform dereferences it.
    engine::SceneObject& eye = engine::CreateObject("Eye");
    eye.SetTag("MainCamera");
    camera = &eye.AddComponent<engine::Camera>();
    engine::ScopeBuilder b(&services);
    b.Instance(markers);
    b.Instance(configuration);
    b.Single<battle::CameraManager>().As<battle::ICameraManager>();
    scope = b.Build();
    // The area for the indicators lies outside the navigation template, so the screen provides one
    // and sets the reference to it.
    app.Assets().AddFile("RaidScreen", R"({"format": 1, "objects": [{"rect": {}, "components": [{"type": "Canvas"}],
      "children": [{"rect": {}, "id": "marks"},
        {"template": "UI/Hud/Navigation", "set": {"system.indicatorsArea": {"ref": "marks"}}}]}]})");
    screen = engine::Instantiate(app.LoadTemplate("RaidScreen"));
    InjectScreen(*scope, *screen);
    screen->FindBelow<NavigationSystemController>()->InitializeFrom(*this);
  }
  // Shuts the controller down while the members it reached through this object still exist.
  ~NavigationHud() override { screen->FindBelow<NavigationSystemController>()->Shutdown(); }

  // Places a mark in the scene and then connects it to the marker manager. The scene owns the
  // mark, so a test may destroy it. The template must have the requester on its root object.
  HighlightRequesterController& AddMark(engine::Vec3 position, std::string_view address = "Gameplay/NavigationMarker") {
    engine::SceneObject& mark = *engine::Instantiate(app.LoadTemplate(address));
    mark.GetTransform().SetPosition(position);
    auto& requester = *mark.Find<HighlightRequesterController>();
    requester.InitializeDependencies(markers, nullptr);
    return requester;
  }

  // The owner stays at the origin but looks where the camera looks, so turning the camera turns
  // the compass.
  engine::Vec3 GetOwnerPosition() const override { return {}; }
  const engine::Transform* GetOwnerTransform() const override { return &camera->GetTransform(); }
  const items::IAttributesDataProvider& GetPlayerAttributesDataProvider() const override { return attributes; }

  engine::HeadlessApp& app;
  MapAttribute attributes;
  // The scope below is given references to the markers and the configuration, and the
  // configuration to the maps and scenes. This order lets each of them outlive its users.
  HighlightSelectedMarkerManager markers;
  meta::MapSettingsDataRepository maps;
  battle::SceneManager scenes;
  NavigationSystemSceneConfigurationLoader configuration{maps, scenes};
  std::unique_ptr<engine::Scope> scope;
  engine::Camera* camera = nullptr;
  engine::SceneObject* screen = nullptr;
};

}  // namespace ui
