#include "ScreenFixture.h"
#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Canvas.h"
#include "meta/guidance/GuidanceEvents.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/screens/UiEvents.h"
#include "ui/screens/UiManager.h"

namespace ui {

class UiManagerTest : public ScreenTest {
 protected:
  UiManagerTest() {
    InjectScreen(*scope, manager.Object());
    events.Subscribe<AllPopupMessageClosedEventArgs>([this](const auto&) { calls += "all closed "; }, this);
  }

  void Run(double seconds) {
    for (double time = 0; time < seconds; time += 0.05) {
      app.Step(0.05);
      events.Update();
    }
  }
  static MessageBox* Front() { return engine::FindInScenes<MessageBox>(); }

  UiManager& manager = Show<UiManager>("UI/UIBaseSystems");
  std::string calls;
};

TEST_F(UiManagerTest, TheLatestMessageBoxIsInFront) {
  battle::MessageBoxConfiguration first, second;
  first.Message = {"UI_Main", "CONNECT"};
  manager.ShowMessageBox(first, [this] { calls += "first "; });
  Run(0.5);
  MessageBox* box = Front();
  ASSERT_TRUE(box);
  EXPECT_FALSE(box->CancelButton().IsVisible());
  manager.ShowMessageBox(second, {}, true, [this] { calls += "cancelled "; });
  MessageBox* other = Front();
  ASSERT_NE(other, box) << "the first one waits behind it";
  other->CancelButton().Click();
  other->CancelButton().Click();
  Run(1);
  EXPECT_EQ(calls, "cancelled ");
  ASSERT_EQ(Front(), box);
  EXPECT_FALSE(manager.BaseCanvas().ReceivesInput());
  box->ConfirmButton().Click();
  Run(1);
  EXPECT_EQ(calls, "cancelled first all closed ");
  EXPECT_FALSE(Front());
  EXPECT_TRUE(manager.BaseCanvas().ReceivesInput());
}

TEST_F(UiManagerTest, LinksAreOpenedByThoseWhoListen) {
  battle::MessageBoxConfiguration configuration;
  configuration.OpenUrlOnConfirmClick = true;
  configuration.OpenUrlOnConfirm = "https://duskhaul.example/news";
  events.Subscribe<meta::OpenUrlButtonScriptingEventArgsArgs>([this](const auto& e) { calls += e.Url; }, this);
  manager.ShowMessageBox(configuration, {});
  Front()->ConfirmButton().Click();
  Run(0.5);
  EXPECT_EQ(calls, configuration.OpenUrlOnConfirm);
}

TEST_F(UiManagerTest, TemplatesShowMessagesWithoutCode) {
  app.Assets().AddFile("Panel", R"({"format": 1, "objects": [{"name": "Panel", "rect": {}, "components": [
      {"type": "ShowMessageBoxHelper", "id": "ask",
       "_messageConfiguration": {"Message": {"table": "UI_Main", "key": "CONNECT"}, "ShowCancelButton": true}},
      {"type": "Button", "onClick": [{"ref": "ask", "call": "ShowMessage"}]}]}]})");
  auto& button = Show<engine::Button>("Panel");
  button.Click();
  EXPECT_FALSE(Front()) << "there is nobody above who could show it";
  button.Object().SetParent(&manager.BaseCanvas().Object());
  button.Click();
  ASSERT_TRUE(Front());
  EXPECT_TRUE(Front()->CancelButton().IsVisible());
}

TEST_F(UiManagerTest, EverybodyHasToAllowInputAgain) {
  const auto isEnabled = [this] { return manager.BaseCanvas().ReceivesInput(); };
  manager.SetInputEnabled(false);
  events.Publish([] {
    meta::SetInputEnabledEventArgs disable;
    disable.Enabled = false;
    return disable;
  }());
  events.Update();
  manager.SetInputEnabled(true);
  EXPECT_FALSE(isEnabled());
  manager.SetInputEnabled(true);
  EXPECT_TRUE(isEnabled());
  manager.SetInputEnabled(true);
  manager.SetInputEnabled(false);
  EXPECT_FALSE(isEnabled()) << "nobody can allow it in advance";
}

}  // namespace ui
