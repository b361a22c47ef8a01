/*
 * Declares the data, the views and the controller of the social network buttons. The controller
 * owns the data for its whole life, while the views are bound to it only between OnAfterOpen and
 * OnBeforeClose. Each button view watches its own row, and the choice comes back to the controller
 * as an id in SelectedButton.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/framework/lists/GenericListView.h"
#include "ui/lobby/SocialButtonSetting.h"

namespace battle {
class IUiManager;
}

namespace ui {

class ButtonController;

struct SocialButtonViewData final : ISelectableView {
  Property<std::string> IconAtlasName;  // set it before the sprite's name
  Property<std::string> IconName;
  // Selection serves only to report the click, so a selected button looks like the others.
  void SetSelected(bool) override {}
};

struct SocialButtonsViewData {
  Property<std::optional<int32_t>> SelectedButton;
  // Rows are keyed by the setting's Id, the same value that OpenSocial uses to look the setting up
  // again.
  ListViewData<int32_t, SocialButtonSetting, SocialButtonViewData> SocialButtons{&SocialButtonSetting::GetId};
};

class SocialButtonView final : public BoundView<SocialButtonViewData> {
 public:
  ENGINE_TYPE(SocialButtonView)

 private:
  void Initialize(SocialButtonViewData& data) override;
  void Cleanup(SocialButtonViewData& data) override;
  void ShowIcon() const;

  engine::Ref<ButtonController> _button;
  // Held from Initialize to Cleanup, as its callback uses the view.
  engine::Subscription _iconChanges;
};

class SocialButtonsListView final : public BoundView<SocialButtonsViewData> {
 public:
  ENGINE_TYPE(SocialButtonsListView)

 private:
  void Initialize(SocialButtonsViewData& data) override { _buttonsList.Bind(data.SocialButtons.Map().AsIndexed()); }
  void Cleanup(SocialButtonsViewData&) override { _buttonsList.Clear(); }

  GenericListView _buttonsList;
};

// Buttons that lead to the game's pages in social networks. They ask for a confirmation, since they leave the game.
class SocialButtonsController final : public GenericController<SocialButtonsListView> {
 public:
  ENGINE_TYPE(SocialButtonsController)

  void InjectFrom(engine::Scope& scope) override;
  // Called by the screen with the buttons when it ends.
  void Shutdown();

 private:
  void OnAfterOpen() override { View().Bind(_widgetData); }
  void OnBeforeClose() override { View().Clear(); }
  void OpenSocial(std::optional<int32_t> id);

  battle::MessageBoxConfiguration _messageConfiguration;  // contains {social_network_name}
  // Closing clears the view but not this data, so a reopened view binds to the same rows until
  // Shutdown empties them.
  SocialButtonsViewData _widgetData;
  // Declared after _widgetData and therefore destroyed before the property it listens to.
  engine::Subscription _selection;
  // Shared with the message's variables, so setting it changes the text of the next message box.
  std::shared_ptr<engine::StringVariable> _socialName = std::make_shared<engine::StringVariable>();
  battle::IUiManager* _uiManager = nullptr;
  const ISocialButtonsSettingsRepository* _socialButtonsSettingsRepository = nullptr;
};

}  // namespace ui
