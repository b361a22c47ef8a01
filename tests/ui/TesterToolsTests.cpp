/*
 * Tests the tools for testers: the cheat hub in the settings and the debug overlay. The cheat
 * tests load the packaged catalogue, item templates and presets, open the hub through its
 * interface and catch the resulting operations in a processor that answers only on request. This
 * makes the time between sending and answering testable, for example when the list is closed
 * meanwhile. The overlay tests switch it through its static methods and feed round trip times to
 * the performance panel, whose colours and blinking they compare.
 */
#include "ScreenFixture.h"
#include "battle/client/services/PerformanceManager.h"
#include "cheats/AccountCheatOperations.h"
#include "cheats/Register.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "core/serial/TypeResolver.h"
#include "engine/files/Files.h"
#include "engine/tween/SequencePlayer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "items/Register.h"
#include "items/components/DescriptiveComponents.h"
#include "items/model/ItemTemplatesRepository.h"
#include "items/spawn/ItemPresets.h"
#include "meta/Register.h"
#include "tests/items/operations/IdleProcessor.h"
#include "tests/net/ScriptedSender.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/CheatHubController.h"
#include "ui/settings/DebugOverlay.h"
#include "ui/settings/GamePreferencesController.h"
#include "ui/settings/PerformancePanelController.h"
#include "ui/settings/SendItemToMailboxCheatSettingsView.h"
#include "ui/settings/SettingsButtons.h"

namespace ui {

namespace {

// Keeps operations until the test answers them.
struct ScriptedProcessor final : items::IdleProcessor {
  std::vector<std::pair<items::ItemOperationPtr, ResultCallback>> operations;
  bool Execute(const items::ItemOperationPtr& operation, ResultCallback callback,
               const core::ConnectionIdPtr&) override {
    // Answered entries stay in the list, so its size counts all operations that the test has sent.
    operations.emplace_back(operation, std::move(callback));
    return true;
  }
  // Answers the latest operation. At least one must have been sent.
  void Answer(bool success) const { operations.back().second({.Success = success}); }
};

// Tests the cheats in the settings at home, with the game's own cheats and items.
class CheatHubTest : public ScreenTest {
 protected:
  // The types are registered before the data that names them is loaded, and the repositories are
  // filled before the settings get their cheats. The settings object is activated only after the
  // injection, when its services are in place.
  CheatHubTest() {
    items::RegisterTypes(engine::TypeRegistry::Shared());
    meta::RegisterTypes(engine::TypeRegistry::Shared());
    cheats::RegisterTypes(engine::TypeRegistry::Shared());
    Load(catalogue);
    Load(templates);
    Load(presets);
    engine::ScopeBuilder b(scope.get());
    b.Instance(templates).As<items::IItemTemplatesRepository>();
    b.Instance(presets).As<items::IItemPresetDataRepository>();
    services = b.Build();
    InjectScreen(*services, uiManager.Object());
    settings.InitializeCheats(manager);
    settings.SetEnabled(false);  // the screen's other parts lack their services here
    settings.Object().SetActive(true);
    configVars.Get("cheating.enabled")->SetValue("true");
  }
  // A separate function because ASSERT_TRUE returns from the function around it, which a
  // constructor doesn't allow. A failure therefore ends only this load, and the constructor goes
  // on.
  void Load(core::DataRepository& repository) const {
    const core::TypeResolver types;
    repository.InitializeFrom(
        core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
    const auto text = engine::ReadText(engine::PackagedFolder(), "Repositories/" + std::string(repository.FilePath()));
    ASSERT_TRUE(text && repository.Load(*text)) << repository.FilePath();
  }
  // Adding 0.1 repeatedly isn't exact, so there can be one step more than expected. Ten additions
  // give slightly less than 1, so Pass(1) makes eleven steps. Tests of a time limit should keep
  // some distance from it.
  void Pass(double seconds = 0.1) {
    for (double time = 0; time < seconds; time += 0.1) app.Step(0.1);
  }
  void HoldSecretButton(double seconds) {
    app.Touch(0).Down(100, 100);
    Pass(seconds);
    app.Touch(0).Up();
    // The release needs a frame of its own to be handled before the next touch begins.
    Pass();
  }
  // The buttons on the page, in their order.
  std::vector<CheatButtonController*> Buttons() const {
    std::vector<CheatButtonController*> buttons;
    // The search can also meet buttons that aren't on the page at present, so inactive ones are
    // left out.
    for (auto* button : hub.Object().FindAllBelow<CheatButtonController>())
      if (button->Object().IsActiveInHierarchy()) buttons.push_back(button);
    return buttons;
  }
  static void Click(const engine::Component& part) { part.Object().FindBelow<ButtonController>()->Click(); }
  // Returns the text of the open message box and confirms it, or returns an empty string if there
  // is none. The waits give the box time to appear and to go away, so that the next call doesn't
  // find the same box.
  std::string TakeMessage() {
    Pass(0.5);
    auto* box = engine::FindInScenes<MessageBox>();
    if (!box) return {};
    const std::string text = box->Object().FindBelow<engine::Label>()->Text();
    box->ConfirmButton().Click();
    Pass(1);
    return text;
  }

  // The processor, the sender and the catalogue are declared before the manager, because its
  // initializer takes them. The settings and the hub are looked up below the UI manager and so
  // have to follow it.
  ScriptedProcessor processor;
  net::ScriptedAuthSender auth;
  cheats::CheatOperationDataRepository catalogue;
  items::ItemTemplatesRepository templates;
  items::ItemPresetDataRepository presets;
  cheats::CheatingManager manager{catalogue, processor, auth};
  UiManager& uiManager = Show<UiManager>("UI/UIBaseSystems");
  GamePreferencesController& settings = *uiManager.Object().FindBelow<GamePreferencesController>();
  CheatHubController& hub = *settings.Object().FindBelow<CheatHubController>();
  std::unique_ptr<engine::Scope> services;
};

}  // namespace

TEST_F(CheatHubTest, OpensWhenTheHiddenButtonIsHeldForFiveSeconds) {
  // Just under five seconds, with enough room for an additional step of 0.1 s.
  HoldSecretButton(4.8);
  EXPECT_FALSE(hub.IsVisible());
  configVars.Get("cheating.enabled")->SetValue("false");
  // Six seconds would be long enough, so only the config variable can keep the hub closed here.
  HoldSecretButton(6);
  EXPECT_FALSE(hub.IsVisible());
  configVars.Get("cheating.enabled")->SetValue("true");
  // The second round checks that reopening neither loses buttons nor adds duplicates: the number
  // must equal the catalogue's size again.
  for (int i = 0; i < 2; ++i) {
    HoldSecretButton(5.2);
    ASSERT_TRUE(hub.IsVisible());
    ASSERT_EQ(Buttons().size(), catalogue.GetAllData().size());
    // The highest order comes first. The comparison is strict, so two cheats with the same order
    // would fail too.
    for (size_t at = 1; at < Buttons().size(); ++at)
      EXPECT_GT(Buttons()[at - 1]->GetOperationData()->Order, Buttons()[at]->GetOperationData()->Order);
    hub.HideCurrentView();
    EXPECT_FALSE(hub.IsVisible());
  }
}

TEST_F(CheatHubTest, TellsTheResultEvenIfTheButtonHasAnotherCheatNow) {
  hub.ShowCheatView();
  // This cheat sends its operation at once, unlike the first in the list, which opens a form.
  CheatButtonController& button = *Buttons()[2];
  const auto isBusy = [&] { return !button.Object().FindBelow<ButtonController>()->IsInteractable(); };
  Click(button);
  ASSERT_EQ(processor.operations.size(), 1u);
  EXPECT_TRUE(isBusy());
  processor.Answer(false);
  EXPECT_FALSE(isBusy());
  EXPECT_EQ(TakeMessage(), "Status: False");

  // Closing and reopening the list frees the button although the operation is still open. The late
  // answer must still be told and must not depend on the button's present cheat.
  Click(button);
  hub.HideCurrentView();
  hub.ShowCheatView();
  EXPECT_FALSE(isBusy());
  processor.Answer(true);
  EXPECT_EQ(TakeMessage(), "Status: True");
}

TEST_F(CheatHubTest, SendsTheItemThatTheTesterMeans) {
  hub.ShowCheatView();
  Click(*Buttons()[0]);
  auto& form = *hub.Object().FindBelow<SendItemToMailboxCheatSettingsView>();
  ASSERT_TRUE(form.IsVisible());
  const auto send = [&](const std::string& item, const std::string& count) {
    const auto rows = form.Object().FindAllBelow<InputTextSettingsController>();
    // The first row takes the item's name and the second the count. Enter commits each text before
    // Send is clicked.
    for (const auto& [row, text] : {std::pair(rows[0], item), {rows[1], count}}) {
      Pass(0.5);
      row->FocusInputField();
      auto& field = *row->Object().FindBelow<engine::TextField>();
      field.SetText(text);
      field.Press(engine::TextKey::Enter);
    }
    form.Object().FindChild("Send")->Find<ButtonController>()->Click();
  };
  // Counts that are zero, negative or not a number, an unknown name and a blank one. All give the
  // same message, even if only the count is wrong.
  const std::pair<std::string, std::string> mistakes[] = {
      {"rif", "0"}, {"rif", "-1"}, {"rif", "two"}, {"unknown thing", "1"}, {" ", "1"}};
  for (const auto& [item, count] : mistakes) {
    send(item, count);
    EXPECT_NE(TakeMessage().find("no such item"), std::string::npos) << item << count;
  }
  EXPECT_TRUE(processor.operations.empty());

  // Part of a name is enough: "rif" leads to the patrol rifle.
  send("rif", "2");
  ASSERT_EQ(processor.operations.size(), 1u);
  // The cast is to a reference, so an operation of another type throws and fails the test instead
  // of yielding null.
  const auto& request =
      dynamic_cast<cheats::SendItemToMailboxCheatOperationRequest&>(*processor.operations.back().first);
  EXPECT_EQ(templates.TryGetData(request.ItemTemplateId)->GetComponent<items::EditorDataComponent>()->Name,
            "Patrol rifle");
  EXPECT_EQ(request.Count, 2);
  processor.Answer(true);
  EXPECT_EQ(TakeMessage(), "Status: True");
  EXPECT_FALSE(form.IsVisible());
  EXPECT_TRUE(hub.IsVisible());

  Click(*Buttons()[0]);
  // The form was closed after the successful send. If it still held "rif" and "2", this click
  // would send a second operation.
  form.Object().FindChild("Send")->Find<ButtonController>()->Click();
  EXPECT_EQ(processor.operations.size(), 1u) << "a reopened form is empty";
  // Takes the refusal of the empty form off the screen before the step back is tested.
  TakeMessage();
  hub.HideCurrentView();
  EXPECT_FALSE(form.IsVisible());
  EXPECT_TRUE(hub.IsVisible()) << "the first step back leads to the list";
}

// --- The debug overlay

namespace {

struct DebugOverlayTest : ScreenTest {
  // The overlay can be hidden through its object or through its canvas, so both have to be on.
  bool IsShown() const { return canvas.Object().IsActiveInHierarchy() && canvas.IsEnabled(); }

  DebugOverlay& overlay = Show<DebugOverlay>("UI/DebugOverlay");
  engine::Canvas& canvas = *overlay.Object().FindBelow<engine::Canvas>();
};

}  // namespace

TEST_F(DebugOverlayTest, TestersAndSettingsShowIt) {
  EXPECT_FALSE(IsShown());
  DebugOverlay::SetDebugOverlayVisibleFromGamePreferences(true);
  EXPECT_TRUE(IsShown());
  DebugOverlay::ToggleDebugOverlay();
  EXPECT_FALSE(IsShown());
  DebugOverlay::ToggleDebugOverlay();
  EXPECT_TRUE(IsShown());

  // From here on the preferences have no effect, so the next call must leave the overlay visible.
  // The direct setter still works.
  DebugOverlay::AllowChangeVisibilityFromGamePreference(false);
  DebugOverlay::SetDebugOverlayVisibleFromGamePreferences(false);
  EXPECT_TRUE(IsShown());
  DebugOverlay::SetDebugOverlayVisible(false);
  EXPECT_FALSE(IsShown());

  // A second overlay has to give way to the first. It gets a frame to disappear before the
  // overlays are counted.
  Show<DebugOverlay>("UI/DebugOverlay");
  app.Step();
  EXPECT_EQ(engine::FindAllInScenes<DebugOverlay>().size(), 1u);
  EXPECT_EQ(DebugOverlay::Instance(), &overlay);
  engine::DestroyNow(&overlay.Object());
  EXPECT_EQ(DebugOverlay::Instance(), nullptr);
  // There is no overlay any more, so this call must simply do nothing. The test passes if it
  // returns.
  DebugOverlay::SetDebugOverlayVisible(true);
}

TEST_F(DebugOverlayTest, SlowConnectionsAreConspicuous) {
  battle::PerformanceManager::RegisterConfigVars(configVars);
  battle::PerformanceManager performance;
  PerformancePanelController panel(performance);
  const auto& text = *overlay.Object().FindBelow<engine::SequencePlayer>()->Find<engine::Label>();
  // Records one round trip time, ticks the panel and lets 1.1 s pass, so the returned colour
  // reflects the value given.
  const auto measure = [&](float roundTrip) {
    performance.RttCounter.RecordValue(roundTrip, 0.1f);
    panel.Tick();
    app.Step(1.1);
    return text.GetColor();
  };
  measure(500);
  EXPECT_EQ(text.Text(), "") << "a hidden panel isn't updated";

  DebugOverlay::SetDebugOverlayVisible(true);
  // The initializers run from left to right, so 300 is measured last. The values lie on both sides
  // of the limits: 99 is good, 100 and 199 are ok, 299 is bad, and 300 also starts the blinking.
  const engine::Color ok = measure(100), good = measure(99), bad = measure(299);
  const auto& blinking = *overlay.Object().FindBelow<engine::SequencePlayer>();
  EXPECT_FALSE(blinking.IsPlaying());
  const engine::Color alarming = measure(300);
  EXPECT_TRUE(blinking.IsPlaying());
  EXPECT_EQ(text.Text(), "RTT: 300\nPL: 0 PH: 0");
  EXPECT_EQ(measure(199), ok);
  EXPECT_FALSE(blinking.IsPlaying());
  // Blinking may stop at any point of its sequence, so the opacity has to be set back or the text
  // could stay faint.
  EXPECT_EQ(blinking.Find<engine::CanvasGroup>()->Alpha(), 1);
  // Ordered from good to alarming. Only neighbours are compared, so each step to the next level
  // must change the colour.
  const engine::Color colors[] = {good, ok, bad, alarming};
  for (size_t i = 1; i < std::size(colors); ++i) EXPECT_NE(colors[i - 1], colors[i]) << i;
}

}  // namespace ui
