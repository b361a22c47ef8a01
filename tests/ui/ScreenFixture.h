#pragma once

#include <gtest/gtest.h>

#include "core/events/EventManager.h"
#include "engine/scene/Template.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeRegistry.h"
#include "engine/ui/Register.h"
#include "ui/Register.h"

namespace ui {

// The game's own screens without a window.
class ScreenTest : public testing::Test {
 protected:
  ScreenTest() {
    engine::RegisterUiTypes(engine::TypeRegistry::Shared());
    RegisterTypes(engine::TypeRegistry::Shared());
  }

  template <class T>
  T& Show(std::string_view address) {
    return *engine::Instantiate(app.LoadTemplate(address))->template FindBelow<T>();
  }

  engine::HeadlessApp app;
  core::EventManager events;
};

}  // namespace ui
