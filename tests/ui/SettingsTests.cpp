/*
 * Runs the settings screen and the HUD's layout editor as a player would: tabs, rows and buttons
 * are clicked, messages are confirmed, and the outcome is read from labels, from published events
 * and from the saved preferences. SettingsTest loads the texts, default preferences and layout
 * presets and injects its services into the screen before a test opens it. LayoutEditorTest adds a
 * HUD, which the editor shows as a copy and changes on saving. Nearly all steps need some frames
 * to pass before their effect can be checked.
 */
#include "ScreenFixture.h"
#include "battle/client/Register.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/modes/GameModeEvents.h"
#include "core/prefs/AccountPreferences.h"
#include "core/prefs/GameConfiguration.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "core/serial/TypeResolver.h"
#include "engine/base/Text.h"
#include "engine/files/Files.h"
#include "engine/serial/Json.h"
#include "engine/testing/Phone.h"
#include "engine/testing/TemporaryFolder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "meta/account/Account.h"
#include "meta/api/AccountApi.h"
#include "metatest/TestAccountContext.h"
#include "net/account/AccountManager.h"
#include "tests/net/ScriptedSender.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/ChangeValueController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/controllers/tabs/TabSelectorController.h"
#include "ui/framework/animation/EffectAnimators.h"
#include "ui/layout/CustomLayoutController.h"
#include "ui/layout/CustomLayoutEditorController.h"
#include "ui/screens/UiElements.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/GamePreferencesController.h"
#include "ui/settings/SettingsButtons.h"
#include "ui/settings/SettingsSliders.h"
#include "ui/settings/SettingsToggles.h"

namespace ui {

namespace {

// Tests the settings screen with the game's own settings.
class SettingsTest : public ScreenTest {
 protected:
  // The screens have already been instantiated by the member initializers when this body runs.
  // They get their services in the last line, once texts, preferences, account and presets are
  // ready.
  explicit SettingsTest(bool hasTouchScreen = false) {
    configVars.Get("input.force_touch_scheme")->SetValue(hasTouchScreen ? "true" : "false");
    battle::RegisterClientTypes(engine::TypeRegistry::Shared());
    // Loading goes on while the app steps, so the loop drives it to its end. Rows are found by
    // their translated names, which need these texts.
    const engine::Task<> texts = battle::LocalizationConstantsAsset::Initialize();
    while (!texts.IsFinished()) app.Step();
    const auto configuration = engine::Load<core::GameConfiguration>(core::GameConfiguration::kAddress);
    while (!configuration.Result()) app.Step();
    // Assigned in place, since the scope and the graphics settings were built with this very
    // object.
    preferences = configuration.Result()->DefaultPreferences();
    account.SetAccountId(core::UniqueId::New());
    account.SetNickname("Ann");
    accountManager.InitializeFrom(account, nullptr);
    // The new scope has the fixture's scope as its parent and adds the account manager to it.
    engine::ScopeBuilder b(scope.get());
    b.Instance(accountManager);
    const core::TypeResolver types;
    using Json = core::JsonAbstractionSerializer;
    // The repository was put into the parent scope while still empty and is filled here, before
    // the screens are injected. The packaged file must exist, as the text is dereferenced
    // unchecked.
    layoutPresets.InitializeFrom(Json(types, Json::Form::DesignData));
    layoutPresets.Load(*engine::ReadText(engine::PackagedFolder(), "Repositories/layout_presets.json"));
    services = b.Build();
    InjectScreen(*services, uiManager.Object());
  }

  // The screen has to know whether it belongs to a session before it is shown. The tab is an index
  // in the order in which the tab selectors are found.
  void Open(bool showLeaveButton, bool isSession, size_t tab) {
    settings.InitializeFrom(showLeaveButton, isSession);
    settings.SetVisible(true);
    settings.Object().FindAllBelow<TabSelectorController>()[tab]->Object().FindBelow<ButtonController>()->Click();
    Pass();
  }
  // A frame counts as 0.02 seconds here, so the default is about five frames and Pass(1) about
  // fifty. The event manager needs its own update after each frame, as stepping the app is a
  // separate call.
  void Pass(double seconds = 0.1) {
    for (double time = 0; time < seconds; time += 0.02) {
      app.Step();
      events.Update();
    }
  }
  // The row with this name; null if there is none.
  template <class T>
  T* Row(std::string_view key, std::string_view table = "Settings") const {
    // Rows are recognised by the text they show: the key is translated first and then compared
    // with the first localized text of each row of type T. Hidden rows are found too, which the
    // slider test relies on.
    const std::string name = engine::LocalizedString(std::string(table), std::string(key)).Text();
    for (T* row : settings.Object().FindAllBelow<T>())
      if (row->Object().template FindBelow<engine::LocalizedText>()->GetString().Text() == name) return row;
    return nullptr;
  }
  // The row must exist. The index chooses among its buttons, which for a group of toggles means
  // the option.
  template <class T>
  void Click(std::string_view rowKey, size_t button = 0) const {
    Row<T>(rowKey)->Object().template FindAllBelow<ButtonController>()[button]->Click();
  }
  void Close() const { settings.Object().FindChild("Close")->Find<ButtonController>()->Click(); }
  // Gives an empty text when no message box is open, so a test can also check that none is left.
  static std::string ShownMessage() {
    const auto* box = engine::FindInScenes<MessageBox>();
    return box ? box->Object().FindBelow<engine::Label>()->Text() : std::string();
  }
  // A message box must be open. The long wait lets it close before the next message is looked for.
  void Confirm() {
    engine::FindInScenes<MessageBox>()->ConfirmButton().Click();
    Pass(1);
  }
  // Looks for the file alone. What it holds is checked by loading it into new preferences.
  static bool IsSaved() {
    return engine::ReadText(engine::PersistentFolder(), core::GamePreferences::kDefaultFileName).has_value();
  }

  const engine::TemporaryFolder folder;
  net::ScriptedSender<meta::IMetaServiceSender> sender;
  net::ScriptedAuthSender auth;
  net::AccountManager accountManager{meta::TestDesignData::Get().Equipments, sender, auth, events, [] {}};
  meta::Account account;
  // Built from the fixture's app before the constructor's body runs. The settings below are
  // searched within this object, so the order of the two must stay.
  UiManager& uiManager = Show<UiManager>("UI/UIBaseSystems");
  GamePreferencesController& settings = *uiManager.Object().FindBelow<GamePreferencesController>();
  std::unique_ptr<engine::Scope> services;
};

}  // namespace

// Covers two ways out: the close button without a change, and hiding the screen with a change
// pending.
TEST_F(SettingsTest, EveryWayOutSavesButOnlyChanges) {
  bool isHeard = false;
  events.Subscribe<battle::AutoShootToggleEventArgs>([&](const auto& e) { isHeard = e.AutoShootActivated; }, this);
  Open(false, false, 0);
  Close();
  EXPECT_FALSE(settings.IsVisible());
  EXPECT_FALSE(IsSaved()) << "settings without changes aren't saved";

  // Shown again without being initialised anew. The toggle takes effect at once, but the file must
  // not exist until the player leaves.
  settings.SetVisible(true);
  Click<ToggleSettingsController>("auto-shoot");
  Pass();
  EXPECT_TRUE(isHeard) << "the change is published at once";
  EXPECT_FALSE(IsSaved());
  // The change must survive that the screen is set up for a session, and reach the file although
  // the close button isn't used.
  settings.InitializeFrom(false, true);
  settings.SetVisible(false);
  core::GamePreferences loaded;
  core::GamePreferences::Load({}, loaded);
  EXPECT_TRUE(loaded.GameplaySettings.AutoShoot.Value);
}

// The fourth option of the sharpness, index 3, is the one with a free value. The slider's row
// exists all the time and is shown only with that option.
TEST_F(SettingsTest, CustomSharpnessHasASliderAtOnce) {
  Open(false, false, 1);
  const auto* slider = Row<SliderSettingsController>("render-scale");
  EXPECT_FALSE(slider->IsVisible());
  Click<ToggleGroupSettingsController>("sharpness", 3);
  EXPECT_TRUE(slider->IsVisible());
  Click<ToggleGroupSettingsController>("sharpness", 3);
  EXPECT_TRUE(slider->IsVisible()) << "a second click doesn't switch the option off";

  // The row's button opens a dialog with the real slider. The value starts at 1 and goes to the
  // preferences when the dialog is confirmed.
  Click<SliderSettingsController>("render-scale");
  Pass();
  auto& dialog = *engine::FindInScenes<engine::Slider>();
  EXPECT_EQ(dialog.Value(), 1);
  // 0.77 lies between the steps 0.75 and 0.80 and goes to the nearer one.
  dialog.SetValue(0.77f);
  EXPECT_FLOAT_EQ(dialog.Value(), 0.75f) << "the setting has steps of 5 %";
  engine::FindInScenes<ChangeValueController>()->Object().FindChild("Confirm")->Find<ButtonController>()->Click();
  Pass();
  EXPECT_EQ(preferences.GraphicsQualitySettings.RenderScale.Value(), 0.75f);
  EXPECT_EQ(slider->Object().FindBelow<ButtonController>()->Object().FindBelow<engine::Label>()->Text(), "75%");

  // Another option hides the row again.
  Click<ToggleGroupSettingsController>("sharpness", 1);
  EXPECT_FALSE(slider->IsVisible());
}

// Each case sends the same name and gets a different answer. A refusal the player can act on, such
// as a wrong length or a taken name, opens the field again after the message; a general failure or
// a success doesn't.
TEST_F(SettingsTest, ARefusedNicknameSaysWhyAndCanBeTriedAgain) {
  using enum meta::SetAccountNicknameStatus;
  using Request = meta::SetAccountNicknameRequest;
  const struct {
    meta::SetAccountNicknameResult answer;
    std::string message;
    // The message depends on the limits in the answer: with a maximum it names the 16, with the
    // minimum alone the 3. The name is escaped, so its tags are shown as text instead of making it
    // bold.
    bool reopensField;
  } cases[] = {{{.Status = LengthLimitsViolated, .MinNicknameLength = 3, .MaxNicknameLength = 16}, "at most 16", true},
               {{.Status = LengthLimitsViolated, .MinNicknameLength = 3}, "at least 3", true},
               {{.Status = AlreadyTaken}, engine::EscapeMarkup("<b>Bo</b>"), true},
               {{.Status = Failed}, "Try again later", false},
               {{.Status = Success}, "From now on", false}};
  Open(false, false, 4);
  auto& row = *Row<InputTextSettingsController>("nickname");
  auto& field = *row.Object().FindBelow<engine::TextField>();
  EXPECT_EQ(field.Text(), "Ann");
  for (const auto& c : cases) {
    SCOPED_TRACE(c.message);
    // Longer than the short time after typing in which a click on the row is ignored, so that the
    // previous round can't swallow this one's click.
    Pass(0.3);
    row.FocusInputField();
    ASSERT_TRUE(field.IsActive());
    field.SetText("<b>Bo</b>");
    field.Press(engine::TextKey::Enter);
    row.FocusInputField();
    EXPECT_FALSE(field.IsActive()) << "the click that ends the typing doesn't focus the field again";
    // The player is asked first. The request is sent after the confirmation, so answering it any
    // earlier would find nothing to answer.
    Pass();
    Confirm();
    Request::Response response;
    response.Result = c.answer;
    EXPECT_EQ(sender.Answer<Request>(response).Nickname, "<b>Bo</b>");
    Pass(1);
    EXPECT_NE(ShownMessage().find(c.message), std::string::npos) << ShownMessage();
    // After a refusal the field goes back to the old name, and after the success, the last case,
    // it shows the new one. Comparing with the account covers both.
    EXPECT_EQ(field.Text(), account.GetNickname());
    // Closes the answer's message. The field is opened again only then, not while the message
    // covers it.
    Confirm();
    EXPECT_EQ(field.IsActive(), c.reopensField);
    // The next round has to start with an inactive field, or its check for the focus would prove
    // nothing.
    field.Deactivate();
  }
  EXPECT_EQ(account.GetNickname(), "<b>Bo</b>");
  EXPECT_EQ(ShownMessage(), "") << "all messages are closed";

  // The switch is read at the time of the click, so it works on a screen that is already open.
  configVars.Get("game.can_change_nickname")->SetValue("false");
  Pass(0.3);
  row.FocusInputField();
  Pass();
  EXPECT_NE(ShownMessage().find("can't be changed yet"), std::string::npos);
  EXPECT_FALSE(field.IsActive());
  Confirm();
  // This way goes past the row's check, so the field can be typed in. The refusal then comes at
  // the end of the typing, and the old name returns.
  field.Activate();  // by a click on the name itself
  field.SetText("Cy");
  field.Press(engine::TextKey::Enter);
  Pass();
  EXPECT_NE(ShownMessage().find("can't be changed yet"), std::string::npos);
  EXPECT_EQ(field.Text(), "<b>Bo</b>");
}

// In a session the account's rows are missing, not just hidden: Row finds hidden ones too and
// gives null here. The event that ends the session is published after the confirmation.
TEST_F(SettingsTest, RaidsHaveOnlyAWayOutWhichAsksFirst) {
  int left = 0;
  events.Subscribe<battle::LeaveSessionClickedEventArgs>([&](const auto&) { ++left; }, this);
  Open(true, true, 4);
  EXPECT_EQ(Row<InputTextSettingsController>("nickname"), nullptr);
  EXPECT_EQ(Row<ButtonSettingsController>("terms"), nullptr);
  Click<ButtonSettingsController>("leave-raid");
  Pass();
  EXPECT_EQ(left, 0);
  Confirm();
  EXPECT_EQ(left, 1);
}

TEST_F(SettingsTest, TheAccountHasAnAlertUntilItsLoginIsLinked) {
  const engine::Phone phone;
  // Shared by the whole process, so the login type is set at the start and put back at the end for
  // the tests that follow.
  auto& accountPreferences = core::AccountPreferences::Shared();
  // Shows the screen anew for each check, so that the tab's state is worked out from the current
  // login type. The account's tab is the last one.
  const auto hasAlert = [&] {
    settings.SetVisible(true);
    const bool result = settings.Object().FindAllBelow<TabSelectorController>().back()->GetState() ==
                        TabSelectorController::State::Alert;
    settings.SetVisible(false);
    return result;
  };
  accountPreferences.SetLoginType(core::ExternalLoginProvider::None);
  Open(false, false, 0);
  settings.SetVisible(false);
  EXPECT_TRUE(hasAlert());
  const auto* otherLogin = Row<ButtonSettingsController>("google-play-connect", "Constants");
  // The screen itself is hidden at this moment, so this tells whether the row would be shown, not
  // whether it can be seen.
  EXPECT_TRUE(otherLogin->IsVisible());
  accountPreferences.SetLoginType(core::ExternalLoginProvider::Facebook);
  EXPECT_FALSE(hasAlert());
  EXPECT_FALSE(otherLogin->IsVisible());
  accountPreferences.SetLoginType(core::ExternalLoginProvider::None);
}

// --- The layout of the HUD

namespace {

// Ids by which Find picks an element, both in the HUD and in the editor's copy of it.
constexpr int32_t kFireButton = 1;
constexpr int32_t kJumpButton = 3;
constexpr int32_t kFireModeButton = 8;
constexpr int32_t kReloadButton = 9;

// Tests the editor of the HUD, opened from the settings of a raid.
class LayoutEditorTest : public SettingsTest {
 protected:
  static constexpr size_t kEditorTab = 3;

  // The HUD has to exist before the settings are initialised with it, which holds because members
  // are built before this body. The editor is opened for a device with a touch screen.
  LayoutEditorTest() : SettingsTest(true) {
    settings.InitializeFrom(true, true, &hud);
    OpenEditor();
  }

  // Each call puts one more HUD below the base canvas, so a test can compare the current one with
  // that of a later raid.
  CustomLayoutController& ShowHud() {
    return *engine::Instantiate(app.LoadTemplate("UI/Hud/Hud"), &uiManager.BaseCanvas().Object())
                ->FindBelow<CustomLayoutController>();
  }
  // Unlike Open it doesn't initialise the settings again, so they keep the HUD they were given.
  void OpenEditor() {
    settings.SetVisible(true);
    settings.Object()
        .FindAllBelow<TabSelectorController>()[kEditorTab]
        ->Object()
        .FindBelow<ButtonController>()
        ->Click();
    Pass();
  }
  // Throws instead of giving null, so a wrong id fails with a clear reason. Ids are unique within
  // one layout, not across the HUD and its copy.
  static CustomizableElement& Find(const CustomLayoutController& layout, int32_t id) {
    for (CustomizableElement* element : layout.Object().FindAllBelow<CustomizableElement>())
      if (element->Id() == id) return *element;
    throw std::out_of_range("no such element");
  }
  // Finds the element in the editor's copy. The HUD's own element changes only when the player
  // saves.
  CustomizableElement& Edited(int32_t id) const {
    return Find(*editor.Object().FindBelow<CustomLayoutController>(), id);
  }
  // Presses the element at its centre and moves it to an absolute place on the screen, so that its
  // centre ends at x, y. The finger is lifted at the end, which makes the next drag independent.
  void Drag(int32_t id, float x, float y) {
    const engine::Vec3 place = Edited(id).GetTransform().Position();
    engine::ScriptedTouch& finger = app.Touch(0);
    finger.Down(place.x, place.y);
    Pass();
    finger.Move(x, y);
    Pass();
    finger.Up();
    Pass();
  }
  void ClickInEditor(std::string_view name) {
    editor.Object().FindChild(name)->Find<ButtonController>()->Click();
    Pass();
  }
  // The element's centre in pixels, and its size and opacity in percent.
  static std::string StateOf(const CustomizableElement& element) {
    std::string text;
    const engine::Vec3 place = element.GetTransform().Position();
    for (const float value : {place.x, place.y, element.GetSizeInPercent(), element.GetOpacityInPercent()})
      text += std::to_string(std::lround(value)) + ' ';
    return text;
  }

  CustomLayoutController& hud = ShowHud();
  CustomLayoutEditorController& editor = *settings.Object().FindBelow<CustomLayoutEditorController>();
};

}  // namespace

// Follows one change all the way: from the copy to the HUD, into the file and onto the HUD of the
// next raid.
TEST_F(LayoutEditorTest, TheFireButtonStaysWhereThePlayerPutsIt) {
  EXPECT_EQ(StateOf(Edited(kFireButton)), "1560 250 100 100 ");
  Drag(kFireButton, 1000, 400);
  // The sliders work on the element touched last. The first sets its size and the second its
  // opacity, both in percent.
  const auto sliders = editor.Object().FindAllBelow<engine::Slider>();
  sliders[0]->SetValue(150);
  sliders[1]->SetValue(50);
  // Moves the selected element up by 10 pixels, from 400 to the 410 expected below.
  ClickInEditor("Up");
  ClickInEditor("Save");
  Confirm();
  const std::string state = "1000 410 150 50 ";
  EXPECT_EQ(StateOf(Find(hud, kFireButton)), state);
  EXPECT_EQ(StateOf(Find(hud, kJumpButton)), "1790 390 100 100 ");

  core::GamePreferences loaded;
  ASSERT_TRUE(core::GamePreferences::Load({}, loaded));
  const CustomLayoutController& nextRaid = ShowHud();
  nextRaid.Apply(loaded.LayoutSettings);
  EXPECT_EQ(StateOf(Find(nextRaid, kFireButton)), state);
  // The animator scales a pressed button. Its resting state has to be the size from the layout,
  // 150 percent, and not the template's.
  Find(nextRaid, kFireButton).Object().FindBelow<SelectableScalableAnimator>()->ResetState();
  EXPECT_EQ(StateOf(Find(nextRaid, kFireButton)), state) << "a pressed button keeps its place and size";

  // Resetting changes the copy alone and has to be saved like any other change. What is saved is
  // then no layout at all, which stands for the default.
  ClickInEditor("Reset");
  Confirm();
  ClickInEditor("Save");
  Confirm();
  EXPECT_EQ(StateOf(Find(hud, kFireButton)), "1560 250 100 100 ");
  ASSERT_TRUE(core::GamePreferences::Load({}, loaded));
  EXPECT_FALSE(loaded.LayoutSettings.IsValid());
}

// Closing with a change asks first: cancelling drops the change, confirming saves it, and both
// close the editor.
TEST_F(LayoutEditorTest, ChangesAreOnlyLostWhenThePlayerSaysSo) {
  ClickInEditor("Save");
  EXPECT_NE(ShownMessage().find("nothing to save"), std::string::npos);
  Confirm();
  Drag(kJumpButton, 900, 500);
  editor.Close();
  Pass();
  EXPECT_NE(ShownMessage().find("save your changes"), std::string::npos);
  EXPECT_TRUE(editor.IsVisible());
  engine::FindInScenes<MessageBox>()->CancelButton().Click();
  Pass(1);
  EXPECT_FALSE(editor.IsVisible());
  EXPECT_FALSE(IsSaved());

  // The copy is made from the HUD again, so the dropped change is gone from it too.
  OpenEditor();
  EXPECT_EQ(StateOf(Edited(kJumpButton)), "1790 390 100 100 ");
  Drag(kJumpButton, 900, 500);
  editor.Close();
  Pass();
  Confirm();
  EXPECT_FALSE(editor.IsVisible());
  EXPECT_EQ(StateOf(Find(hud, kJumpButton)), "900 500 100 100 ");
  // No frames pass here: without changes the editor closes within the call.
  OpenEditor();
  editor.Close();
  EXPECT_FALSE(editor.IsVisible()) << "without changes the player isn't asked";
}

// Quests mark the elements of the HUD, and touches in the editor must not steer the character.
TEST_F(LayoutEditorTest, TheCopyIsOnlyAPicture) {
  // The element has a twin in the editor, so the search by its id has to find the one in the HUD.
  const auto* fireButton = uiManager.Find<UiElementsStateManager>()->FindVisible(510);
  ASSERT_NE(fireButton, nullptr);
  EXPECT_TRUE(fireButton->Object().IsBelow(hud.Object()));
  const engine::Vec3 place = Edited(kFireButton).GetTransform().Position();
  // The finger is still down when the input is read, as a lifted one would give 0 in any case.
  app.Touch(0).Down(place.x, place.y);
  Pass();
  EXPECT_EQ(services->Get<battle::InputManager>().InputActions().Gameplay.Fire1.Value(), 0);
  app.Touch(0).Up();
}

// Size is kept between 50 and 200 percent and opacity between 20 and 100, so that a button can't
// get lost. Positions count from the middle of 1920 x 1080: 100 to the right of 960 is 1060.
TEST_F(LayoutEditorTest, ElementsKeepTheirLimits) {
  const CustomizableElement& element = Find(hud, kFireButton);
  const auto apply = [&](float x, float scale, float opacity) {
    element.Apply({.Id = kFireButton,
                   .PositionType = core::LayoutSettings::ElementSettings::PositionTypes::LocalToLayoutController,
                   .PositionX = x,
                   .Scale = scale,
                   .Opacity = opacity});
    return StateOf(element);
  };
  EXPECT_EQ(apply(100, 500, 300), "1060 540 200 100 ");
  EXPECT_EQ(apply(100, 0, 0), "1060 540 50 20 ");
}

TEST_F(LayoutEditorTest, ALayoutFromAWiderWindowStaysInSight) {
  using enum core::LayoutSettings::ElementSettings::PositionTypes;
  core::LayoutSettings layout = hud.CreateLayoutSettings(LocalToLayoutController);
  // Pushes elements outwards as a wider window would. The jump button, 830 from the middle, would
  // go to 1037.5 and so beyond the edge at 960.
  for (auto& element : layout.Elements) element.PositionX *= 1.25f;
  hud.Apply(layout);
  // The gap from the right side of one button to the left side of the other. Moving each one back
  // to the edge alone could put them on top of each other.
  const float distance = Find(hud, kReloadButton).AreaInLayout().x - Find(hud, kFireModeButton).AreaInLayout().Max().x;
  EXPECT_GE(distance, 0) << "the buttons don't cover each other";
  for (const CustomizableElement* element : hud.Object().FindAllBelow<CustomizableElement>()) {
    // Areas count from the middle of the layout, so the edges are at -960 and 960, with 0.1 for
    // rounding.
    const engine::Rect area = element->AreaInLayout();
    EXPECT_TRUE(area.x > -960.1f && area.Max().x < 960.1f) << element->Object().Name();
  }
}

// An empty layout doesn't change the HUD. Elsewhere it means the default preset.
TEST_F(LayoutEditorTest, TheDefaultPresetIsTheHudItself) {
  EXPECT_TRUE(hud.Validation());
  using enum core::LayoutSettings::ElementSettings::PositionTypes;
  // The packaged preset must match the HUD's template exactly. Whoever moves an element in the
  // template has to change the preset as well, or this comparison of their JSON fails.
  core::LayoutSettings authored = hud.CreateLayoutSettings(Anchored);
  const core::LayoutSettings& preset = *layoutPresets.TryGetData(core::LayoutPresetRepository::DefaultPresetId);
  const auto text = [](const core::LayoutSettings& layout) {
    return engine::ToJson(layout.Elements, engine::JsonOptions::Plain());
  };
  EXPECT_EQ(text(preset), text(authored));
}

}  // namespace ui
