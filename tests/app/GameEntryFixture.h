#pragma once

#include <string>
#include <string_view>

#include <gtest/gtest.h>

#include "RunningProgram.h"
#include "app/server/ServerGameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/testing/LogCapture.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/hud/EndGame.h"
#include "ui/lobby/LobbyUiController.h"

namespace app {

class GameEntryTest : public testing::Test, protected RunningProgram {
 protected:
  ~GameEntryTest() override {
    EXPECT_LE(mostMapsInMemory, 1) << "a phone has no memory for two maps";
    entry.reset();
  }

  // Goes from the lobby into the shelter, and confirms all messages on the way.
  bool StepUntilHome() {
    return StepUntil([this] {
      if (const auto* messageBox = engine::FindInScenes<ui::MessageBox>()) messageBox->ConfirmButton().Click();
      if (const auto* lobby = engine::FindInScenes<ui::LobbyUiController>()) lobby->ManageShelterButton().Click();
      if (const auto* results = engine::FindInScenes<ui::EndGameEarnedExperienceView>()) {
        auto& button = *results->Object().FindBelow<ui::ButtonController>();
        if (button.Object().IsActiveInHierarchy()) button.Click();
      }
      return HasLogged("is at home");
    });
  }
  // Holds the key for some frames, and waits as long afterwards.
  void Press(const char* key) {
    for (const bool isDown : {true, false}) {
      host.Key(key, isDown);
      for (int i = 0; i < 5; ++i) host.Step(0.05);
    }
  }
  // The text of the message in front; empty without a message.
  static std::string Message() {
    const auto* box = engine::FindInScenes<ui::MessageBox>();
    return box ? box->Object().FindBelow<engine::Label>()->Text() : std::string();
  }
  // Waits for a message that begins with this text, and presses one of its two buttons.
  void Answer(std::string_view message, bool confirm = true) {
    ASSERT_TRUE(StepUntil([&] { return Message().starts_with(message); })) << message << log.Text();
    const auto* box = engine::FindInScenes<ui::MessageBox>();
    (confirm ? box->ConfirmButton() : box->CancelButton()).Click();
    ASSERT_TRUE(StepUntil([&] { return !Message().starts_with(message); }));
  }
  ServerGameLoop* Server() const { return dynamic_cast<ServerGameLoop*>(entry->GameLoops().back().get()); }
  bool HasLogged(std::string_view text) const { return log.Text().find(text) != std::string::npos; }
  static std::string WorldNames() {
    std::string names;
    for (const engine::World* world : engine::Worlds::All()) names += world->Name() + " ";
    return names;
  }

  engine::LogCapture log;
};

}  // namespace app
