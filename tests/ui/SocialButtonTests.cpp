/*
 * Checks that each visible social network gets a button and that a click asks to open that
 * network's own address. The settings come from JSON, a local UI manager records each question
 * instead of showing a box, and the controller gets both through an injected scope.
 */
#include "ScreenFixture.h"
#include "battle/client/services/IUiManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "metatest/TestAccountContext.h"
#include "ui/controllers/ButtonController.h"
#include "ui/lobby/SocialButtonsController.h"

namespace ui {

TEST_F(ScreenTest, SocialButtonsAskForTheirOwnPage) {
  struct Messages final : battle::IUiManager {
    void ShowMessageBox(const battle::MessageBoxConfiguration& configuration, std::function<void()>, bool,
                        std::function<void()>) override {
      const auto name = configuration.Message.Variables().Find("social_network_name");
      asked += std::get<std::string>(name->Value()) + "=" + configuration.OpenUrlOnConfirm + " ";
    }
    std::string asked;
  } messages;
  SocialButtonsSettingsRepository repository;
  repository.InitializeFrom(core::JsonAbstractionSerializer(meta::TestDesignData::Get().TypeResolver,
                                                            core::JsonAbstractionSerializer::Form::DesignData));
  // Hidden leaves out IsVisible and gets no button. The ids run 3, 1, 2, so the expected buttons,
  // Pigeon and then Owl, follow the order of this list and not of the ids.
  ASSERT_TRUE(repository.Load(R"([{"Id": 3, "Alias": "Pigeon", "Uri": "https://pigeon", "IsVisible": true},
      {"Id": 1, "Alias": "Hidden", "Uri": "https://hidden"},
      {"Id": 2, "Alias": "Owl", "Uri": "https://owl", "IsVisible": true}])"));
  engine::ScopeBuilder b;
  b.Instance(messages).As<battle::IUiManager>();
  b.Instance(repository).As<ISocialButtonsSettingsRepository>();
  const auto services = b.Build();

  auto& controller = Show<SocialButtonsController>("UI/SocialButtons");
  InjectScreen(*services, controller.Object());
  controller.SetVisible(true);
  const auto buttons = controller.Object().FindAllBelow<ButtonController>();
  ASSERT_EQ(buttons.size(), 2u);
  // Owl is clicked twice to show that a question can be repeated, even though the recorder never
  // calls the callbacks it receives.
  for (const size_t i : {1, 1, 0}) buttons[i]->Click();
  EXPECT_EQ(messages.asked, "Owl=https://owl Owl=https://owl Pigeon=https://pigeon ");
  controller.Shutdown();
  EXPECT_TRUE(controller.Object().FindAllBelow<ButtonController>(engine::Search::Active).empty());
}

}  // namespace ui
