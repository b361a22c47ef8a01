/*
 * Checks how style presets reach widgets: through a view that maps states to presets, a panel's
 * style controller and the button prefab, and also how a palette maps numbers to colors. The
 * fixture registers the view type and adds small preset assets before a test loads its layout,
 * because the layouts refer to them by name.
 */
#include "ScreenFixture.h"
#include "engine/testing/LogCapture.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/framework/style/ValueMappedColorPalette.h"

namespace ui {

struct StyledView final : BaseView {
  ENGINE_TYPE(StyledView)
  UiStyleGroupConfig<UiStyle> Base, Override;
  UiColorPresetGroupConfig<int32_t> Text;
};
// The layout JSON sets the fields by these names, so they must match its keys.
void StyledView::Describe(engine::TypeBuilder<StyledView>& t) {
  t.Base<BaseView>();
  t.Field("Base", &StyledView::Base);
  t.Field("Override", &StyledView::Override);
  t.Field("Text", &StyledView::Text);
}

struct StyleTest : ScreenTest {
  StyleTest() {
    engine::TypeRegistry::Shared().Add<StyledView>();
    for (const auto& [name, color] :
         {std::pair("Grey", "#808080FF"), {"Green", "#00FF00FF"}, {"Blue", "#0000FFFF"}, {"White", "#FFFFFFFF"}})
      app.Assets().AddFile(name,
                           R"({"format": 1, "type": "ColorPresetAsset", "_color": ")" + std::string(color) + "\"}");
    // Has a border color but no background. It is the proper preset for a panel and one of the
    // wrong kind for an image.
    app.Assets().AddFile("Panel",
                         R"({"format": 1, "type": "PanelStylePresetAsset", "_borderColor": {"asset": "Green"}})");
  }
};

TEST_F(StyleTest, StatesChooseThePreset) {
  // The second Override entry names no controller and the second Text entry is empty; SetValue has
  // to get past both.
  app.Assets().AddFile("Styled", R"({"format": 1, "objects": [{"name": "Styled", "rect": {}, "components": [
      {"type": "Image", "id": "image"}, {"type": "Label", "id": "label"},
      {"type": "GraphicStyleController", "id": "style", "TargetGraphic": {"ref": "image"}, "_preset": {"asset": "Grey"}},
      {"type": "StyledView",
       "Base": {"_configurations": [{"_uiStyleController": {"ref": "style"}, "_defaultValue": {"asset": "Blue"}, "_settings": [
         {"Key": "Green", "Value": {"asset": "Green"}}, {"Key": "Yellow"}, {"Key": "Yellow", "Value": {"asset": "White"}},
         {"Key": "Red", "Value": {"asset": "Panel"}}]}]},
       "Override": {"_configurations": [{"_uiStyleController": {"ref": "style"}, "_setAsOverride": true,
         "_defaultValue": {"asset": "White"}}, {"_defaultValue": {"asset": "White"}}]},
       "Text": {"_configurations": [{"_targetGraphic": {"ref": "label"}, "_defaultValue": {"asset": "Blue"},
         "_settings": [{"Key": 1}, {"Key": 2, "Value": {"asset": "Green"}}]}, {}]}}]}]})");
  const auto& view = Show<StyledView>("Styled");
  const auto color = [&] { return view.Find<engine::Image>()->GetColor().ToString(); };
  // No state is set yet, so the controller's own preset shows and not the default Blue of Base.
  EXPECT_EQ(color(), "#808080FF");
  view.Base.SetValue(UiStyle::Green);
  EXPECT_EQ(color(), "#00FF00FF");
  view.Base.SetValue(UiStyle::Yellow);  // the first setting of this style counts, and has no preset
  view.Base.SetValue(UiStyle::Red);     // this preset is for another kind of widget
  EXPECT_EQ(color(), "#00FF00FF");
  // The override shows its default White and keeps it while Base changes. Base has no setting for
  // White and picks its default Blue, which appears once the override is cleared.
  view.Override.SetValue(UiStyle::Default);
  view.Base.SetValue(UiStyle::White);
  EXPECT_EQ(color(), "#FFFFFFFF");
  view.Override.ClearOverride();
  EXPECT_EQ(color(), "#0000FFFF");

  std::string texts;
  // Key 0 has no setting and gets the default Blue. Key 1 has one without a preset, which makes
  // the text transparent, whereas in Base a missing preset keeps the old color.
  for (const int32_t key : {0, 1, 2}) {
    view.Text.SetValue(key);
    texts += view.Find<engine::Label>()->GetColor().ToString() + " ";
  }
  EXPECT_EQ(texts, "#0000FFFF #00000000 #00FF00FF ");
}

TEST_F(StyleTest, UnchangedColorsAreNotSetAgain) {
  app.Assets().AddFile("Panels", R"({"format": 1, "objects": [{"name": "Panels", "rect": {}, "components": [
      {"type": "Image", "id": "background"}, {"type": "Label", "id": "border"},
      {"type": "PanelStyleController", "_background": {"ref": "background"}, "_borders": [{"ref": "border"}, null],
       "_gradient": null, "_preset": {"asset": "Panel"}}]}]})");
  auto& style = Show<PanelStyleController>("Panels");
  auto& border = *style.Find<engine::Label>();
  EXPECT_EQ(style.Find<engine::Image>()->Alpha(), 0);
  EXPECT_EQ(border.GetColor().ToString(), "#00FF00FF");
  // A difference of 1e-6 counts as unchanged, so UpdateStyle leaves the color alone; 1e-4 is large
  // enough to be reset to 0.
  border.SetColor({1e-6f, 1, 0, 1});
  style.UpdateStyle();
  EXPECT_EQ(border.GetColor().r, 1e-6f);
  border.SetColor({1e-4f, 1, 0, 1});
  style.UpdateStyle();
  EXPECT_EQ(border.GetColor().r, 0);
}

// Tests the buttons of all screens with the game's own presets.
TEST_F(StyleTest, ButtonsGlowOnlyInStylesThatHaveAGlow) {
  auto& button = Show<ButtonController>("UI/NamedButton");
  const auto& glow = *button.Object().FindChild("Glow");
  const auto& background = *button.Find<engine::Image>();
  const engine::Color usual = background.GetColor();
  EXPECT_FALSE(glow.IsActiveSelf());
  button.SetStyle(UiStyle::Red);
  EXPECT_TRUE(glow.IsActiveSelf());
  EXPECT_NE(background.GetColor(), usual);
  button.SetStyle(UiStyle::Default);
  EXPECT_FALSE(glow.IsActiveSelf());
  EXPECT_EQ(background.GetColor(), usual);
}

TEST(ValueMappedColorPalette, TheFirstRangeWins) {
  const engine::Color red(1, 0, 0, 1), green(0, 1, 0, 1);
  const ValueMappedColorPalette palette{{{0, 0.5f, red}, {0.5f, 1, green}}};
  engine::LogCapture log;
  // 0.5 lies in both ranges and takes red from the first, and 1 still belongs to the second. 1.5
  // and NaN lie in neither, so each gives the default color and one warning, 2 in all.
  EXPECT_EQ(palette.FindColor(0.5f), red);
  EXPECT_EQ(palette.FindColor(1), green);
  EXPECT_EQ(log.Events().size(), 0u);
  EXPECT_EQ(palette.FindColor(1.5f), engine::Color());
  EXPECT_EQ(palette.FindColor(NAN), engine::Color());
  EXPECT_EQ(log.Count(engine::LogLevel::Warn, "No color mapping for value"), 2);
}

}  // namespace ui
