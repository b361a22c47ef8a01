/*
 * Sets up what the game's screens need to run in a headless app: registered types, config
 * variables at their defaults, a silent sound system and a scope of services. The constructor does
 * this in a fixed order, after the members have been built and before a derived fixture adds its
 * own services. Show then loads a template and hands back a component from it.
 */
#pragma once

#include <gtest/gtest.h>

#include "battle/client/Register.h"
#include "battle/client/settings/GraphicsQuality.h"
#include "battle/raid/Register.h"
#include "battle/rules/Register.h"
#include "battle/rules/control/AimAssist.h"
#include "battle/rules/input/InputManager.h"
#include "battle/stage/Register.h"
#include "battle/stage/sound/ServerSoundSystem.h"
#include "cheats/CheatingManager.h"
#include "core/Register.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/prefs/GamePreferences.h"
#include "engine/scene/Template.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "engine/ui/Register.h"
#include "ui/Register.h"
#include "ui/framework/data/WidgetPooledFactory.h"

namespace ui {

// Runs the game's own screens without a window.
class ScreenTest : public testing::Test {
 protected:
  ScreenTest() {
    engine::RegisterUiTypes(engine::TypeRegistry::Shared());
    battle::RegisterStageTypes(engine::TypeRegistry::Shared());
    battle::RegisterClientTypes(engine::TypeRegistry::Shared());
    battle::RegisterRulesTypes(engine::TypeRegistry::Shared());
    battle::RegisterTypes(engine::TypeRegistry::Shared());
    RegisterTypes(engine::TypeRegistry::Shared());
    core::RegisterConfigVars(configVars);
    battle::AimAssistController::RegisterConfigVars(configVars);
    battle::InputManager::RegisterConfigVars(configVars);
    cheats::CheatingManager::RegisterConfigVars(configVars);
    ui::RegisterConfigVars(configVars);
    // Comes after all registrations, so that each variable registered above has its default value.
    configVars.ResetAllToDefault();
    battle::SoundSystem::Initialize(std::make_unique<battle::ServerSoundSystem>());  // makes no sound
    engine::ScopeBuilder b;
    b.Instance(events);
    b.Instance(preferences);
    b.Instance(graphics);
    b.Instance(layoutPresets).As<core::ILayoutPresetRepository>();
    b.Single<battle::ObjectsPool>();
    b.Make<battle::InputManager>(
        [](engine::Scope&) { return std::make_unique<battle::InputManager>([] { return false; }); });
    // The factory gets the scope that makes it.
    b.Make<WidgetPooledFactory>([](engine::Scope& s) { return std::make_unique<WidgetPooledFactory>(s); });
    scope = b.Build();
  }
  // Runs before the members are destroyed, so the sound system ends while the app still exists.
  ~ScreenTest() override { battle::SoundSystem::Shutdown(); }

  // The template must contain a T at or below its root, as the result is dereferenced unchecked.
  template <class T>
  T& Show(std::string_view address) {
    return *engine::Instantiate(app.LoadTemplate(address))->template FindBelow<T>();
  }

  core::ConfigVarManager configVars;
  core::EventManager events;  // outlives the screens, which unsubscribe at their end
  engine::HeadlessApp app;
  core::GamePreferences preferences;
  // Built from the preferences, so it must stay declared after them.
  battle::GraphicsQuality graphics{preferences.GraphicsQualitySettings};
  core::LayoutPresetRepository layoutPresets;  // empty
  // Declared last and so destroyed first, while the objects given to it still exist.
  std::unique_ptr<engine::Scope> scope;
};

}  // namespace ui
